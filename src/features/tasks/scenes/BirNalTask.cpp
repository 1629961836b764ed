#include "base/maps.h"
#include "features/guild/city/events.h"
#include "features/guild/city/LongChengControl.h"
#include "features/tasks/tracker/TasktrckList.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "renwuyindao_birnaldaoUI.h"
#include "renwuyindao_pelmarshanzhuangUI.h"
#include "screens/events.h"
#include "screens/TaskDataManager.h"
#include "world/player/PlayerRoute.h"

namespace {

using Task = TaskTrackItemVO;

// The tasks that come again and again in a scene, and what else there is to do.
template <class Layout> class SceneTasks : public Layout {
public:
    SceneTasks(int32_t scene, std::initializer_list<int32_t> hints) {
        list.isTask = false;
        for (const Value::Field& row : table("loop_award").fields())
            if (row.value.i("scene_id") == scene) npcs_.push_back(row.key.i());
        for (int32_t hint : hints) hints_.push_back({.tID = hint, .tState = Task::ACCEPTED});
        this->addEvent(Events::updateloopview, &SceneTasks::updateLoops);
    }
    void dataSource(const Value&) override {
        updateLoops();
        list.setTaskvo(Task::T_OTHER, hints_);
    }

protected:
    TasktrckList& list = this->panel.template addChild<TasktrckList>();

private:
    void updateLoops() {
        auto& tasks = session<TaskDataManager>();
        for (int32_t npc : npcs_) {
            const LoopVo* loop = findIn(tasks.loopDic, npc);
            if (!loop) continue;
            const Task* task = tasks.getLoopItemVo(npc);
            list.NodeChenge(task ? *task : Task{.tID = loop->taskid, .exeType = Task::U_DEL});
        }
    }
    std::vector<int32_t> npcs_;
    std::vector<Task> hints_;
};

struct BirNalTask : SceneTasks<renwuyindao_birnaldaoUI> {
    BirNalTask() : SceneTasks(Map_BIRNAL, {900000131, 900000132, 900000133, 900000134}) {}
};
struct PelMarTask : SceneTasks<renwuyindao_pelmarshanzhuangUI> {
    PelMarTask() : SceneTasks(MAP_PELMAR, {900000200, 900000201, 900000202, 900000203}) {}
};

// The guild city, where a task for all may be published besides.
class LongChengTask : public SceneTasks<renwuyindao_birnaldaoUI> {
public:
    LongChengTask() : SceneTasks(MAP_LONGCHENG, {900000302}) {
        lab_bt.text("荣耀龙城");
        panel.height(btn_lingdi.y() - panel.y());
        btn_lingdi.visible(true);
        click(btn_lingdi, &LongChengTask::overLingdi);
        addEvent(Events::longchengliangcang, &LongChengTask::updateGranary);
        updateGranary();
    }

private:
    void updateGranary() {
        const auto& city = session<LongChengControl>();
        int32_t now = city.showTaskTime() > 0 ? city.fabuTaskID() : 0, before = std::exchange(granary_, now);
        if (before != now) list.NodeChenge({.tID = before, .exeType = Task::U_DEL});
        if (!now) return;
        int32_t done = city.liangcang.jishanum, all = city.maxnum();
        list.NodeChenge(
            {.tID = granary_, .tState = done < all ? Task::ACCEPTED : Task::DELIVER, .value = done, .total = all});
    }
    void overLingdi() {
        const Value& gate = table("battle")[Map_LCZC]["enter_pos"][myself().getLongChengIndex() - 1];
        if (gate.isNull()) return;
        session<PlayerRoute>().leaveFor({.sceneId = MAP_LONGCHENG, .cell = Cell{gate[0].i(), gate[1].i()}});
    }
    int32_t granary_ = 0;  // the task that is shown for it
};

const Registered<BirNalTask, PelMarTask, LongChengTask> birNalTask;

}  // namespace
