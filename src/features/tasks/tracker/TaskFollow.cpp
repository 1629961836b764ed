#include "gamedata/events.h"
#include "gamedata/Prompts.h"
#include "screens/events.h"
#include "screens/TaskDataManager.h"
#include "script/Screen.h"
#include "velm/UIBase3D.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingSprite.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

const Screen<UIBase3D> greeting("TaskdescView");

using Task = TaskTrackItemVO;

// What a change of a task brings about in the world: the player goes where the main line leads, and marks over the
// heads tell who waits for him.
struct TaskFollow : Owner {
    TaskDataManager& tasks = session<TaskDataManager>();
    int32_t main = 0;  // the latest task of the main line

    TaskFollow() {
        addEvent(Events::taskupdate, &TaskFollow::follow);
        addEvent(Events::settasktrckdata, [this] { main = tasks.getTaskid(), markNpcs(); });
        addEvent(Events::minmapChangeid, [this](int32_t) { doFrameOnce(1, &TaskFollow::markNpcs); });
        addEvent(Events::changemapmoster, &TaskFollow::talk);
    }

    void follow(const Task& task) {
        markNpcs();
        if (task.typeindex() != Task::T_truck) return;
        if (task.exeType == Task::U_DEL) {
            if (std::exchange(main, 0) == task.tID) Prompts::taskInfo(task.showinfo());
            return;
        }
        bool isNew = std::exchange(main, task.tID) != task.tID;
        if (isNew ? task.tState >= Task::ACCEPTED : task.tState == Task::DELIVER)
            if (auto route = task.autoRoute()) SendEvent(Events::player_automove, *route, true);
    }

    // Some places greet whoever comes there for the main line.
    void talk() {
        const Value& talk = table("fb_duibai")[MapUtil::here()];
        const Value& led = table("loop_boss")[tasks.getTaskid()];
        if (talk.isNull() || led.isNull() || std::abs(led.i("enter_id") - MapUtil::here()) > 1) return;
        greeting.shared().dataSource(talk);
    }

    void markNpcs() {
        session<ThingSprite>().eachThing([this](Thing& thing) {
            if (thing.data().kind == AnKind::NPC)
                static_cast<Animal&>(thing).updateTask(markOf(static_cast<int32_t>(thing.data().id)));
        });
    }
    int32_t markOf(int32_t npc) const {
        int32_t state = Task::Gone;
        for (const auto& [type, all] : tasks.all())
            for (const Task& task : all)
                if (task.completeid() == npc) state = std::max(state, task.tState);
        return state;
    }
};

const Controller<TaskFollow> follow;

}  // namespace
