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

// The panel at the left edge of the screen with the loop tasks of a scene. Below them stand fixed hints: tasks that
// only say what else the player can do in the scene.
template <class Layout> class SceneTasks : public Layout {
public:
    SceneTasks(int32_t scene, std::initializer_list<int32_t> hints) {
        // Makes the list show loop tasks as well, which the list on the main screen leaves out.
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
    // Adds or updates the row of each loop task, and removes the rows of tasks that the player doesn't have now.
    void updateLoops() {
        auto& tasks = session<TaskDataManager>();
        for (int32_t npc : npcs_) {
            const LoopVo* loop = findIn(tasks.loopDic, npc);
            if (!loop) continue;
            const Task* task = tasks.getLoopItemVo(npc);
            list.NodeChenge(task ? *task : Task{.tID = loop->taskid, .exeType = Task::U_DEL});
        }
    }
    std::vector<int32_t> npcs_;  // the NPCs that give loop tasks in this scene
    std::vector<Task> hints_;
};

struct BirNalTask : SceneTasks<renwuyindao_birnaldaoUI> {
    BirNalTask() : SceneTasks(Map_BIRNAL, {900000131, 900000132, 900000133, 900000134}) {}
};
struct PelMarTask : SceneTasks<renwuyindao_pelmarshanzhuangUI> {
    PelMarTask() : SceneTasks(MAP_PELMAR, {900000200, 900000201, 900000202, 900000203}) {}
};

// The tasks in the dragon city. The leader of the city can also publish a granary task, on which all members work
// together.
class LongChengTask : public SceneTasks<renwuyindao_birnaldaoUI> {
public:
    LongChengTask() : SceneTasks(MAP_LONGCHENG, {900000302}) {
        titleLabel.text("荣耀龙城");
        panel.height(goHomeButton.y() - panel.y());
        goHomeButton.visible(true);
        click(goHomeButton, &LongChengTask::goHome);
        addEvent(Events::longchengliangcang, &LongChengTask::updateGranary);
        updateGranary();
    }

private:
    // Shows the progress of the granary task, and removes its row when the task is over.
    void updateGranary() {
        const auto& city = session<LongChengControl>();
        int32_t published = city.showTaskTime() > 0 ? city.fabuTaskID() : 0;
        if (granaryTask_ != published) list.NodeChenge({.tID = granaryTask_, .exeType = Task::U_DEL});
        granaryTask_ = published;
        if (!published) return;
        int32_t kills = city.liangcang.jishanum, needed = city.maxnum();
        int32_t state = kills < needed ? Task::ACCEPTED : Task::DELIVER;
        list.NodeChenge({.tID = published, .tState = state, .value = kills, .total = needed});
    }
    // Leads the player back to the gate of his own side.
    void goHome() {
        int32_t ownSide = myself().getLongChengIndex() - 1;
        const Value& gate = table("battle")[Map_LCZC]["enter_pos"][ownSide];
        if (gate.isNull()) return;
        session<PlayerRoute>().leaveFor({.sceneId = MAP_LONGCHENG, .cell = Cell{gate[0].i(), gate[1].i()}});
    }
    int32_t granaryTask_ = 0;  // the granary task that has a row in the list, or 0
};

const Registered<BirNalTask, PelMarTask, LongChengTask> birNalTask;

}  // namespace
