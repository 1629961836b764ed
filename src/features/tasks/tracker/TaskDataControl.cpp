#include "base/HtmlUtil.h"
#include "base/lists.h"
#include "base/Log.h"
#include "base/number.h"
#include "config/Bug.h"
#include "features/dungeons/daily/events.h"
#include "features/tasks/daily/events.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/messages.h"
#include "features/tasks/npc/events.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/events.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "platform/Analytics.h"
#include "screens/events.h"
#include "screens/TaskDataManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "session/events.h"
#include "session/messages.h"
#include "world/entities/ClinetAnimal.h"
#include "world/map/MapData.h"
#include "world/player/events.h"

namespace {

const Refusal taskLists(Silent, {listTasks});
const Refusal taskListsAlways(Never, {tasksChanged});

using Task = TaskTrackItemVO;

bool hasLevelFor(const Value& row) { return myself().lvl >= row.i("level"); }
int32_t typeOf(int32_t task) { return Task{.tID = task}.typeindex(); }

// Receives the messages of the server about tasks, and keeps the TaskDataManager up to date.
struct TaskDataControl : BaseControl {
    TaskDataManager& tasks = session<TaskDataManager>();
    SpecialRings rings;
    // Counts the seconds until the player can use the skill of his special rings again.
    Countdown ringCooldown{
        then([](int64_t left) { SendEvent(Events::updateSpecialRingCD, static_cast<int32_t>(left)); })};

    TaskDataControl() {
        addEvent(Events::s_task_complete, [this](int32_t task, std::optional<int32_t> part) {
            con.Send(handInTask, task, part.value_or(0));
            if (myself().lvl < 10) Bug::sendBug(Bug::lvlten, "s_complete_" + std::to_string(task));
        });
        addEvent(Events::s_richang, [this] { con.Send(askDailyTasks, 1); });

        reply(listTasks, *this, &TaskDataControl::listCame);
        refused(listTasks, [](int32_t) { Log::log("获取任务追踪列表失败…"); });
        reply(tasksChanged, *this, &TaskDataControl::taskCame);
        reply(Events::s_accpet, *this, &TaskDataControl::taskAccepted);
        // The answer is the id of the finished task. With 0 it is the task that the client has handed in, which the
        // second function gets as `requested`.
        reply(handInTask, [this](int32_t task) {
            if (task) taskHandedIn(task);
        });
        reply(handInTask, [this](int32_t task, Asked<int32_t> requested, Asked<int32_t>) {
            if (!task) taskHandedIn(requested);
        });
        failed(handInTask, [] { SendEvent(Events::r_track_complete); });
        reply(Events::S_set_Loop, *this, &TaskDataControl::loopsCame);
        reply(Events::S_get_Loop, [this](const LoopDone& loop) {
            tasks.addLoopVo({loop.npc, loop.task, loop.state, loop.done, loop.most});
        });
        reply(askDailyTasks, [this](const DailyState& daily) {
            if (!daily.task) tasks.returnrcVo({TaskDataManager::noRichang, Task::Gone, daily.done, daily.bought});
            else tasks.returnrcVo({daily.task, daily.state, daily.done, daily.bought});
        });
        reply(specialRingsChanged, [this](const SpecialRings& newRings) {
            rings = newRings;
            if (rings.seconds || ringCooldown.left()) ringCooldown.start(rings.seconds);
            SendEvent(Events::isShowSpecialRingReceive);
            SendEvent(Events::settasktrckdata);
        });
        addEvent(Events::tejie_coolcd, [this](int32_t skill) {
            constexpr int32_t second = 1000;
            rings.skill = skill;
            rings.seconds = table("skill")[skill]["limit"].i("cool") / second;
            ringCooldown.start(rings.seconds);
        });
        follow(*this, [this] { return tasks.wornPieces(); }).tell([this](const auto&) { tasks.updateTaskOther(); });
    }
    void start() override {
        doFrameOnce(1, &TaskDataControl::listCame);  // the server sent the list before this object was created
        SendEvent(Events::s_xuanshang);
        if (myself().lvl >= table("loop_award").i("open_level")) SendEvent(Events::S_set_Loop);
    }

    // Called when the server has sent the list of all tasks. Asks for the daily task, which isn't in this list.
    void listCame() {
        tasks.updateTaskOther();
        SendEvent(Events::settasktrckdata);
        const Value& dailyRules = table("entrust");
        if (dailyRules.size() && hasLevelFor(dailyRules)) con.Send(askDailyTasks, 0);
        SendEvent(Events::up_cailiaofubens);  // asks for the records of the daily dungeons
    }

    void taskCame(const TaskPush& push) {
        tasks.updateTask(
            {.tID = push.id, .tState = push.state, .value = push.value, .total = push.total, .exeType = push.change});
        const Task* task = tasks.getTaskByID(push.id);
        if (task && task->typeindex() == Task::T_truck) tasks.updateTaskOther();
        SendEvent(Events::taskZhuxianupdate, task ? *task : Task{.tID = push.id, .tState = Task::Gone});
    }

    // Leads the player to the goal of the task that he has accepted. With some tasks he travels there at once, with the
    // others he walks. He doesn't walk away for bounties and loop tasks, because he may want to accept more of them,
    // nor for a daily task, unless the scene is still loading.
    void taskAccepted(Asked<int32_t> accepted) {
        constexpr int32_t travelsAtOnce = 1;
        const Task* task = tasks.getTaskByID(accepted);
        int32_t type = typeOf(accepted);
        auto route = task ? task->autoRoute() : std::nullopt;
        bool isBounty = type == Task::T_fuben, isLoopTask = type == Task::T_loop;
        bool isDailyInScene = type == Task::T_routine && session<MapData>().sceneReady;
        bool staysHere = isBounty || isLoopTask || isDailyInScene;
        if (route && task->autofly() == travelsAtOnce) {
            if (task->tState == Task::ACCEPTED) TaskUtil::flyByauto(route);
        } else if (route && !staysHere) {
            SendEvent(Events::player_automove, *route);
        }
        if (isBounty) SendEvent(Events::s_xuanshang);  // asks for the new state of the bounties
    }

    // Called when the server has accepted a finished task. Asks for the next task of the same kind.
    void taskHandedIn(int32_t task) {
        int32_t type = typeOf(task);
        const Value& row = Definitions::getTask(task);
        Analytics::tell("mission", Value::object({{"id", std::to_string(task)}}));
        if (int32_t companion = row.i("client_monster")) session<ClientPets>().addClientAnimal(companion);
        // Behind the last main task a panel shows the player what he can do next.
        bool isLastMainTask = type == Task::T_truck && !row["postcondition"].size();
        if (isLastMainTask) TaskUtil::exeOpenParams(row["track"].s("comp"));
        // Asks the server for the bounties after a bounty, and for the loop tasks after a loop task.
        if (type == Task::T_fuben) SendEvent(Events::s_xuanshang);
        if (type == Task::T_loop) SendEvent(Events::S_set_Loop);
        if (type != Task::T_routine) return;
        tellExperience(row["award"]["goods"]);
        con.Send(askDailyTasks, 1);
    }
    // Reports the experience that the player gets for a daily task. Each rebirth adds a tenth, up to twice as much.
    static void tellExperience(const Value& goods) {
        constexpr int32_t experience = 5;
        int index = indexOf(goods["award_item"].items(), experience, [](const Value& item) { return item.i(); });
        double factor = std::min(2., 1 + .1 * myself().trangeLvl);
        if (index >= 0) SendEvent(Events::r_getrichang_award, toInt(goods["award_num"][index].d() * factor));
    }

    // Replaces the loop tasks by the list from the server. NPCs that aren't in the list have no task now.
    void loopsCame(const std::vector<LoopState>& loops) {
        std::erase_if(tasks.loopDic, [&](const auto& entry) {
            const auto& [npc, known] = entry;
            if (findIn(loops, npc, &LoopState::npc)) return false;
            tasks.updateTask({.tID = known.taskid, .exeType = Task::U_DEL});
            return true;
        });
        for (const LoopState& loop : loops) tasks.addLoopVo({loop.npc, loop.task, loop.state, loop.done});
    }
};

const Controller<TaskDataControl> trackerControl;

// The special rings for scripts. In the list "arr" the ring with the id 1 stands at the index 0, and so on. Where the
// player lacks a ring, the entry is null.
Value SpecialRingData() {
    constexpr int32_t mostRings = 1000;
    const auto& control = session<TaskDataControl>();
    const SpecialRings& rings = control.rings;
    std::vector<Value> byId;
    for (int32_t ring : rings.rings) {
        auto place = static_cast<size_t>(std::clamp(ring, 1, mostRings));
        byId.resize(std::max(byId.size(), place));
        byId[place - 1] = Value::object({{"id", ring}});
    }
    int64_t secondsLeft = control.ringCooldown.left();
    return Value::object({{"num", rings.count}, {"arr", byId}, {"skillID", rings.skill}, {"time", secondsLeft}});
}
const OfferAs talk[] = {
    {"TaskDataControl.SpecialRingData", Told{SpecialRingData}},
    {"TaskDataControl.isChuanSongSpecialRing", Told{[] { return true; }}},
    {"TaskDataControl.S_Task_trckAll", [] { session<TaskDataControl>().con.Send(listTasks); }},
    {"TaskDataControl.sendChargeDart", [] { SendEvent(Events::renwuChargeDartData); }},
    {"TaskDataControl.s_getLoop", [](int32_t npc) { SendEvent(Events::S_get_Loop, npc); }},
};

// Turns the text of a task into HTML, for scripts. With `flies` each line gets a link with which the player travels at
// once. The window that shows the text reacts to the names of the links: "fly", or "fly1" and "fly2" for two lines.
std::string genTrackHtml(std::string text, bool flies, int32_t value, int32_t total) {
    constexpr std::string_view lineBreak = "<br>", beforeSecondGoal = "<br><two>";
    auto link = [](const char* name) { return " " + hrefAndU("[传]", name, "#e19f21").markup; };
    if (flies && !text.empty()) {
        size_t secondGoal = text.find(beforeSecondGoal);
        if (secondGoal != text.npos) {
            text.replace(secondGoal, beforeSecondGoal.size(), link("fly2") + std::string(lineBreak));
            text.insert(text.find(lineBreak), link("fly1"));
        } else {
            size_t lineEnd = std::min(text.find(lineBreak), text.size());
            text.insert(lineEnd, link("fly"));
        }
    }
    return TaskUtil::genTrackHtml(text, value, total);
}
const OfferAs trackText("TaskUtil.genTrackHtml", genTrackHtml, false, 0, 0);

}  // namespace
