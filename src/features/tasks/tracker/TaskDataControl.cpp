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

bool isOfLevel(const Value& row) { return myself().lvl >= row.i("level"); }

// The talk with the server about tasks. What comes of it stands in the TaskDataManager.
struct TaskDataControl : BaseControl {
    TaskDataManager& tasks = session<TaskDataManager>();
    SpecialRings rings;
    // Until the skill of the special ring can be used again.
    Countdown ring{then([](int64_t left) { SendEvent(Events::updateSpecialRingCD, static_cast<int32_t>(left)); })};

    TaskDataControl() {
        addEvent(Events::s_task_complete, [this](int32_t task, std::optional<int32_t> part) {
            con.Send(handInTask, task, part.value_or(0));
            if (myself().lvl < 10) Bug::sendBug(Bug::lvlten, "s_complete_" + std::to_string(task));
        });
        addEvent(Events::s_richang, [this] { con.Send(askDailyTasks, 1); });

        reply(listTasks, *this, &TaskDataControl::listCame);
        refused(listTasks, [](int32_t) { Log::log("获取任务追踪列表失败…"); });
        reply(tasksChanged, *this, &TaskDataControl::returnPush);
        reply(Events::s_accpet, *this, &TaskDataControl::returnAccepted);
        reply(handInTask, [this](int32_t told) {
            if (told) returnHandedIn(told);
        });
        reply(handInTask, [this](int32_t told, Asked<int32_t> asked, Asked<int32_t>) {
            if (!told) returnHandedIn(asked);
        });
        failed(handInTask, [] { SendEvent(Events::r_track_complete); });
        reply(Events::S_set_Loop, *this, &TaskDataControl::returnLoops);
        reply(Events::S_get_Loop, [this](const LoopDone& loop) {
            tasks.addLoopVo({loop.npc, loop.task, loop.state, loop.done, loop.most});
        });
        reply(askDailyTasks, [this](const DailyState& daily) {
            if (!daily.task) tasks.returnrcVo({TaskDataManager::noRichang, Task::Gone, daily.done, daily.bought});
            else tasks.returnrcVo({daily.task, daily.state, daily.done, daily.bought});
        });
        reply(specialRingsChanged, [this](const SpecialRings& now) {
            rings = now;
            if (rings.seconds || ring.left()) ring.start(rings.seconds);
            SendEvent(Events::isShowSpecialRingReceive);
            SendEvent(Events::settasktrckdata);
        });
        addEvent(Events::tejie_coolcd, [this](int32_t skill) {
            rings.skill = skill;
            rings.seconds = table("skill")[skill]["limit"].i("cool") / 1000;
            ring.start(rings.seconds);
        });
        follow(*this, [this] { return tasks.wornPieces(); }).tell([this](const auto&) { tasks.updateTaskOther(); });
    }
    void start() override {
        doFrameOnce(1, &TaskDataControl::listCame);  // one is there already
        SendEvent(Events::s_xuanshang);
        if (myself().lvl >= table("loop_award").i("open_level")) SendEvent(Events::S_set_Loop);
    }

    void listCame() {
        tasks.updateTaskOther();
        SendEvent(Events::settasktrckdata);
        if (table("entrust").size() && isOfLevel(table("entrust"))) con.Send(askDailyTasks, 0);
        SendEvent(Events::up_cailiaofubens);
    }

    void returnPush(const TaskPush& push) {
        tasks.updateTask(
            {.tID = push.id, .tState = push.state, .value = push.value, .total = push.total, .exeType = push.change});
        const Task* task = tasks.getTaskByID(push.id);
        if (task && task->typeindex() == Task::T_truck) tasks.updateTaskOther();
        SendEvent(Events::taskZhuxianupdate, task ? *task : Task{.tID = push.id, .tState = Task::Gone});
    }

    // He goes where it leads, unless he took it at a board where he may want to take more.
    void returnAccepted(Asked<int32_t> accepted) {
        const Task* task = tasks.getTaskByID(accepted);
        int32_t type = accepted / 100000000;
        auto route = task ? task->autoRoute() : std::nullopt;
        if (route && task->autofly() == 1) {
            if (task->tState == Task::ACCEPTED) TaskUtil::flyByauto(route);
        } else if (route && type != Task::T_fuben && type != Task::T_loop &&
                   (type != Task::T_routine || !session<MapData>().sceneReady)) {
            SendEvent(Events::player_automove, *route);
        }
        if (type == Task::T_fuben) SendEvent(Events::s_xuanshang);
    }

    void returnHandedIn(int32_t task) {
        int32_t type = task / 100000000;
        const Value& row = Definitions::getTask(task);
        Analytics::tell("mission", Value::object({{"id", std::to_string(task)}}));
        if (int32_t companion = row.i("client_monster")) session<ClientPets>().addClientAnimal(companion);
        bool isLast = type == Task::T_truck && !row["postcondition"].size();
        if (isLast) TaskUtil::exeOpenParams(row["track"].s("comp"));  // a panel leads on
        if (type == Task::T_fuben) SendEvent(Events::s_xuanshang);    // there is one less today
        if (type == Task::T_loop) SendEvent(Events::S_set_Loop);      // for the next one
        if (type != Task::T_routine) return;
        tellExperience(row["award"]["goods"]);
        con.Send(askDailyTasks, 1);  // for the next one
    }
    // Whoever was reborn gets more of it, up to twice as much.
    static void tellExperience(const Value& goods) {
        constexpr int32_t experience = 5;
        int at = indexOf(goods["award_item"].items(), experience, [](const Value& item) { return item.i(); });
        double rate = std::min(2., 1 + .1 * myself().trangeLvl);
        if (at >= 0) SendEvent(Events::r_getrichang_award, toInt(goods["award_num"][at].d() * rate));
    }

    // These are all that there are now.
    void returnLoops(const std::vector<LoopState>& loops) {
        std::erase_if(tasks.loopDic, [&](const auto& known) {
            if (any(loops, [&](const LoopState& loop) { return loop.npc == known.first; })) return false;
            tasks.updateTask({.tID = known.second.taskid, .exeType = Task::U_DEL});
            return true;
        });
        for (const LoopState& loop : loops) tasks.addLoopVo({loop.npc, loop.task, loop.state, loop.done});
    }
};

const Controller<TaskDataControl> trackerControl;

// For scripts.
Value SpecialRingData() {
    const auto& control = session<TaskDataControl>();
    const SpecialRings& now = control.rings;
    std::vector<Value> places;
    for (int32_t ring : now.rings) {
        auto place = static_cast<size_t>(std::clamp(ring, 1, 1000));
        places.resize(std::max(places.size(), place));
        places[place - 1] = Value::object({{"id", ring}});
    }
    return Value::object({{"num", now.count}, {"arr", places}, {"skillID", now.skill}, {"time", control.ring.left()}});
}
const OfferAs talk[] = {
    {"TaskDataControl.SpecialRingData", Told{SpecialRingData}},
    {"TaskDataControl.isChuanSongSpecialRing", Told{[] { return true; }}},
    {"TaskDataControl.S_Task_trckAll", [] { session<TaskDataControl>().con.Send(listTasks); }},
    {"TaskDataControl.sendChargeDart", [] { SendEvent(Events::renwuChargeDartData); }},
    {"TaskDataControl.s_getLoop", [](int32_t npc) { SendEvent(Events::S_get_Loop, npc); }},
};

// With links that travel, if he wants them. Whoever shows them gives them their meaning.
std::string genTrackHtml(std::string text, bool flies, int32_t value, int32_t total) {
    constexpr std::string_view end = "<br>", two = "<br><two>";
    auto link = [](const char* data) { return " " + hrefAndU("[传]", data, "#e19f21").markup; };
    if (flies && !text.empty()) {
        if (size_t at = text.find(two); at != text.npos) {
            text.replace(at, two.size(), link("fly2") + std::string(end));
            text.insert(text.find(end), link("fly1"));
        } else {
            size_t lineEnd = std::min(text.find(end), text.size());
            text.insert(lineEnd, link("fly"));
        }
    }
    return TaskUtil::genTrackHtml(text, value, total);
}
const OfferAs trackText("TaskUtil.genTrackHtml", genTrackHtml, false, 0, 0);

}  // namespace
