#include "base/clock.h"
#include "base/lists.h"
#include "combat/FightConfig.h"
#include "combat/Gathering.h"
#include "combat/HookDataControl.h"
#include "features/character/levels/events.h"
#include "features/tasks/escort/OwnDart.h"
#include "features/tasks/tracker/Leading.h"
#include "features/tasks/tracker/MobileTaskItem.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemConst.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/Today.h"
#include "gamedata/UserData.h"
#include "platform/Application.h"
#include "screens/alerts/alerts.h"
#include "screens/events.h"
#include "screens/panels/Here.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Screen.h"
#include "session/hud/HudModes.h"
#include "velm/Offering.h"
#include "velm/UIBase3D.h"
#include "velm/UIMouseMgr.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingSprite.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"
#include "world/player/events.h"
#include "world/player/Fight.h"
#include "world/player/PlayerRoute.h"

#include <deque>

namespace {

const Screen<UIBase3D> greeting("TaskdescView");

using Task = TaskTrackItemVO;
using enum Leading::Way;

constexpr int32_t grownUp = 70;  // from this level on the player isn't led on because he rests, nor after his death

// The player goes to a place of his own choice, or beside his cart.
bool isOnOwnWay() {
    const auto& route = session<PlayerRoute>();
    return route.isDartMove || (route.goal() && Task{.tID = route.goal()->task}.typeindex() != Task::T_truck);
}

// The player hunts or fights a boss or another player, or he fights anybody by hand. Between two blows by hand he has
// no target, so that fight counts as over after five seconds without a blow.
bool isEngaged() {
    constexpr double toStrikeAgain = 5000;
    const auto& hook = session<HookDataControl>();
    if (!hook.hooking) return CacheTimer::time - avatar().attack.startedAt < toStrikeAgain;
    const Animal* foe = session<FightConfig>().foe();
    bool isCommon = !foe || (foe->data().kind == AnKind::MONSTER && !AnKind::isBoss(foe->data().cid));
    return !isCommon || (hook.seeksPrey() && AnKind::isBoss(hook.mountsCid));
}

bool isWalkingByFinger() { return avatar().isMoving() && !fight().isHook() && !session<PlayerRoute>().isGoing(); }

bool isWhereNobodyIsLedOn() {
    bool isIsland = MapUtil::isXianYou() && !session<TaskDataManager>().leadsOn();
    return isTimed() || isIsland || MapUtil::here() == MAP_WAKUANG || MapUtil::isGuoZhan();
}

// What keeps the game from leading the player on. Each reason ends by itself, or the player would stand there for good.
// The first two also guard the others, which use the player's figure.
struct Reason {
    int holdsUp;      // of Leading::Way
    const char* why;  // the player ...
    bool (*isSo)();
};
constexpr int bothTasks = MainLine | OtherTask, allThree = bothTasks | IdleTimer;
constexpr Reason reasons[] = {
    {allThree, "is between two scenes",
     [] { return !session<MapData>().sceneReady || !session<ThingSprite>().player(); }},
    {allThree, "has fallen", [] { return myself().hp <= 0; }},
    {bothTasks, "may dig up a boss that has fallen", [] { return mayDig(); }},
    {bothTasks, "fights a boss, another player, or by hand", isEngaged},
    {bothTasks, "is on a way of his own", isOnOwnWay},
    {bothTasks, "walks by a finger", isWalkingByFinger},
    {OtherTask, "is led somewhere", [] { return isOnHisWay(); }},
    {OtherTask, "picks up loot while he fights by himself", [] { return fight().isHook() && hasSpoils(); }},
    {IdleTimer, "walks, fights or gathers", [] { return !avatar().isAtRest(); }},
    {IdleTimer, "escorts a cart", [] { return session<OwnDart>().isRunning; }},
    {IdleTimer, "is in a team", [] { return session<TeamDataManager>().values().size() > 1; }},
    {IdleTimer, "is where nobody is led on", isWhereNobodyIsLedOn},
    {IdleTimer, "has reached level 70", [] { return myself().lvl >= grownUp; }},
};

// What a change of a task brings about in the world: the player goes where the main line leads, and marks over the
// heads tell who waits for him.
struct TaskFollow : Owner {
    TaskDataManager& tasks = session<TaskDataManager>();
    int32_t main = 0;              // the latest task of the main line
    Here<bool> hasAsked;           // whether he wants to leave
    Here<int32_t> asked;           // about which of those that are finished
    bool lacksRoom = false;        // for the reward of what is done
    std::deque<int32_t> finished;  // beside the main line, and not handed in yet
    int idle = 0;                  // seconds for which the player has neither done nor touched anything
    Today<std::tuple<int32_t, int32_t, int32_t>> told;  // for which task a window has helped him, and how far it was

    TaskFollow() {
        addEvent(Events::taskupdate, &TaskFollow::follow);
        addEvent(Events::settasktrckdata, [this] { main = tasks.getTaskid(); });
        addEvent(Events::changemapmoster, &TaskFollow::talk);
        addEvent(Events::changemapmoster, [this] {
            if (tasks.leadsOn()) lead();
        });
        UIMouseMgr::stage.add(UIEvent::mouseDown, then([this] { clearTimer(&TaskFollow::closeWhatItOpened); }));
        doLoop(glance, &TaskFollow::showMarks);
        doLoop(1000, &TaskFollow::watchIdle);
        addEvent(Events::minmapChangeid, [this](int32_t) { idle = 0; });
        addEvent(Events::addgouhuoexp, [this](int64_t) { idle = 0; });  // he gains experience beside a bonfire
        // Where he has made some he may be far away.
        ::follow(*this, [this] { return tasks.lacksRoom(); }).tell([this](bool now) {
            if (std::exchange(lacksRoom, now)) lead();
        });
        // A player who dies forgets where he was going to, so the main line leads him on when he lives again.
        ::follow(*this, [] { return myself().hp <= 0; }).tell([this](bool hasFallen) {
            const Task* task = hasFallen ? tasks.getTaskByID(main) : nullptr;
            if (task && task->tState == Task::DELIVER) lead();
        });
    }

    void follow(const Task& task) {
        hunt(task);
        if (task.typeindex() != Task::T_truck) return followOther(task);
        if (task.exeType == Task::U_DEL) {  // the next one may be there already
            if (main == task.tID) {
                main = 0;
                Prompts::taskInfo(task.showinfo());
            }
            return;
        }
        main = task.tID;
        bool isNew = task.exeType == Task::U_ADD;
        if (isNew && task.tID == table("zaxiang")["chunjing"].i("value")) {  // where one learns of the clear screen
            Offering offering;
            UIopenManager::Open({"YinDaoPure", session<HudModes>().mode().isJingJian ? 0 : 1, MenuParams::OPEN});
        }
        if (isNew && MapUtil::here() == HeroMapId) talk();
        if (isNew && !task.autoRoute()) fight().stophook();  // there is nobody to fight for it
        constexpr int toSee = 2500;                          // what has come of it
        if (task.tState == Task::DELIVER) doOnce(toSee, &TaskFollow::closeWhatItOpened);
        bool isDue = isNew ? task.tState >= Task::ACCEPTED : task.tState == Task::DELIVER;
        if (!isDue || !task.autoRoute()) return gatherNext(task);
        lead();
    }

    // He goes on, and mustn't do it behind the window that he was sent to. What he has dug up waits there for him, and
    // what he has touched since stays open as long as he wants.
    void closeWhatItOpened() {
        const Task* task = tasks.getTaskByID(main);
        if (!task || task->tState != Task::DELIVER || task->isSuperTask("wabao")) return;
        for (const auto& panel : TaskUtil::getOpenVo(task->row()["track"].s("exec")))
            UIopenManager::closeDialog(panel.key);
    }

    // Nothing goes on behind a window: he reads or answers it first. Who is on a way of his own wants something else,
    // unless the main line goes on farther inside: then he has come for the one behind the door.
    void lead() {
        // From level 70 on a player who has died taps the task himself, so nothing waits until he lives again.
        if (myself().hp <= 0 && myself().lvl >= grownUp) return;
        const Task* task = tasks.getTaskByID(main);
        auto route = task && task->tState >= Task::ACCEPTED ? task->autoRoute() : std::nullopt;
        if (!route || route == session<PlayerRoute>().goal() || (isOnOwnWay() && !tasks.leadsOn())) return;
        bool hasRoad = mayBeLedTo(route->sceneId), mayAsk = wasSentHere(*task) && !*hasAsked;
        bool mayGo = !Leading::whyNot(MainLine) && (hasRoad || mayAsk);
        // The player can't come back for the loot, so he picks it up before he is asked whether he wants to leave.
        if (mayGo && !hasRoad && hasSpoils()) {
            mayGo = false;
            if (avatar().isAtRest()) SendEvent(Events::s_pickallthing);
        }
        if (!takeTurn(Turn::Story, then(&TaskFollow::lead), nullptr, mayGo)) return;
        if (hasRoad) return SendEvent(Events::player_automove, *route);
        *hasAsked = true;
        MobileTaskItem::cheakAuto(*route);  // asks whether he wants to leave
        lead();
    }
    // To a place that he hasn't chosen himself, and what he was to do there is done.
    static bool wasSentHere(const Task& task) {
        auto route = getAutoVobyTaskStr(task.row()["track"].s("exec"));
        return task.tState == Task::DELIVER && route && route->sceneId == MapUtil::here();
    }

    // He who fights by himself looks for what the latest task asks for, until it is done.
    static void hunt(Task task) {
        bool isDone = task.tState == Task::DELIVER;
        if (isDone) task.tState = Task::ACCEPTED;
        int32_t monster = task.exeType == Task::U_UPD ? task.animalId() : 0;
        int32_t& hunted = session<HookDataControl>().mountsCid;
        if (isDone && monster == hunted) hunted = 0;
        else if (!isDone && monster > 0 && !MapUtil::getScene()["monster"][monster].isNull()) hunted = monster;
    }

    void followOther(const Task& task) {
        constexpr Task::Type types[] = {Task::T_fuben, Task::T_routine, Task::T_loop, Task::T_zhixian};
        bool isDone = task.exeType == Task::U_UPD && task.tState == Task::DELIVER;
        if (!isDone || !has(types, task.typeindex())) return gatherNext(task);
        if (!has(finished, task.tID)) finished.push_back(task.tID);
        askToHandIn();
    }
    // What is done beside the main line is handed in far from where one fights: one after the other. Whoever doesn't
    // fight by himself wants something else, and goes only if he says so. The main line comes first.
    void askToHandIn() {
        constexpr int32_t patience = 2;  // the question waits a second more
        bool isOver = *asked && !shownMessageAlert();
        if (isOver && myself().hp > 0) std::erase(finished, *asked);  // else he hasn't answered
        if (isOver) *asked = 0;
        if (finished.empty()) return;
        if (leaveTurn(then(&TaskFollow::lead))) lead();
        const Task* task = tasks.getTaskByID(finished.front());
        if (!task || task->tState != Task::DELIVER) {
            finished.pop_front();
            return askToHandIn();
        }
        auto route = task->autoRoute();
        bool mayGo = !Leading::whyNot(OtherTask) && !*asked && (route ? mayBeLedTo(route->sceneId) : !isTimed());
        if (!takeTurn(Turn::Story, then(&TaskFollow::askToHandIn), nullptr, mayGo)) return;
        bool isLed = fight().isHook() && myself().lvl <= grownUp;
        Offering offering;
        MessageAlert({handingIn, task->tID}, {.seconds = isLed ? patience : 0});
        *asked = task->tID;
        askToHandIn();
    }
    static Asking handingIn(int32_t id) {
        constexpr int32_t handInText = 100251;
        auto go = [](int32_t id) {
            std::erase(session<TaskFollow>().finished, id);
            const Task* done = session<TaskDataManager>().getTaskByID(id);
            if (done && session<MapData>().sceneReady) TaskUtil::exeStr(done->trackText());
        };
        return myself().hp > 0 ? Asking{language(handInText), {go, id}} : Asking();
    }

    // Once a second. A player below level 70 who has done and touched nothing for 25 seconds is led on. If he has been
    // hurt he recovers first, as long as nobody strikes him, and an open window gives him more time to read.
    void watchIdle() {
        constexpr int patience = 25;  // seconds
        constexpr double second = 1000, toRead = 25 * second;
        bool isLooking = UIopenManager::isOpen("renwu") || UIMouseMgr::untouchedFor() < (seesWorld() ? second : toRead);
        bool isIdle = !Leading::whyNot(IdleTimer) && !isLooking && !Application::inBackground;
        idle = isIdle ? idle + 1 : 0;
        if (idle < patience) return;
        const Task* task = tasks.getTruckTask();
        bool onlyWalks = task && task->autofly() == 3 && task->tState < Task::DELIVER;
        bool canGoOn = task && (onlyWalks || task->tState >= Task::ACCEPT);
        if (task && !canGoOn) task = tasks.richangVo && tasks.richangVo->havenum() > 0 ? tasks.getRichangVo() : nullptr;
        auto route = task ? task->autoRoute() : std::nullopt;
        bool isLed = route && mayBeLedTo(route->sceneId);
        bool recovers = myself().hp * 10 < myself().maxhp * 9 && !isInFight();
        if (isLed && recovers) return;
        idle = 0;
        if (!isLed && (!canGoOn || onlyWalks)) return;
        bool onlyTells = !isLed || tasks.lacksRoom();
        std::tuple now{task->tID, task->tState, task->value};
        if (onlyTells && *told == now) return;  // he has closed the window that helps: he can't do the task now
        closeUncalled();
        if (!seesWorld()) return;  // what he has opened himself stays
        if (onlyTells) *told = now;
        if (isLed) return SendEvent(Events::player_automove, *route);
        Offering offering;
        TaskUtil::exeOpenParams(task->trackText());
    }

    // Whoever gathers goes from one plant to the next.
    static void gatherNext(const Task& task) {
        auto route = task.exeType == Task::U_UPD && task.tState == Task::ACCEPTED ? task.autoRoute() : std::nullopt;
        if (route && ItemConst::isProduce(route->thingId) && mayBeLedTo(route->sceneId))
            SendEvent(Events::player_automove, *route);
    }

    // Some places greet whoever comes there for the main line.
    void talk() {
        const Value& talk = table("fb_duibai")[MapUtil::here()];
        const Value& led = table("loop_boss")[tasks.getTaskid()];
        if (talk.isNull() || led.isNull() || std::abs(led.i("enter_id") - MapUtil::here()) > 1) return;
        if (!takeTurn(Turn::Story, then(&TaskFollow::talk))) return;
        greeting.shared().dataSource(talk);
    }

    static constexpr int glance = 250;  // milliseconds
    void showMarks() {
        session<ThingSprite>().eachThing([this](Thing& thing) {
            if (thing.data().kind == AnKind::NPC) static_cast<Animal&>(thing).updateTask(markOf(thing.data()));
        });
    }
    int32_t markOf(const ThingData& thing) const {
        constexpr int32_t sealGuard = 214, ofDailyTasks = 6;
        auto npc = static_cast<int32_t>(thing.id);
        int32_t type = table("robot")[thing.cid].i("type");
        if (type == ofDailyTasks && tasks.richangVo && tasks.richangVo->havenum() <= 0) return Task::Gone;
        const Task* done = type == sealGuard ? tasks.getTaskByNpcID(npc) : nullptr;
        if (type == sealGuard && !(done && done->isSuperTask("tafang"))) {
            const Task* runs = tasks.getTaskByID(TaskDataManager::Task_TaFang);
            return runs ? runs->tState : int32_t{Task::Gone};
        }
        int32_t state = Task::Gone;
        for (const auto& [type, all] : tasks.all())
            for (const Task& task : all)
                if (task.completeid() == npc) state = std::max(state, task.tState);
        return state;
    }
};

const Controller<TaskFollow> taskFollow;

}  // namespace

const char* Leading::whyNot(Way way) {
    for (const Reason& reason : reasons)
        if (reason.holdsUp & way && reason.isSo()) return reason.why;
    return nullptr;
}
