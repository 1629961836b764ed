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

// From this level on the game no longer leads an idle player, nor one who has just died.
constexpr int32_t unguidedLevel = 70;

// Whether the player is going to a place of his own choice, or is walking beside his cart.
bool isOnOwnWay() {
    const auto& route = session<PlayerRoute>();
    bool isForMainTask = route.goal() && Task{.tID = route.goal()->task}.typeindex() == Task::T_truck;
    return route.isDartMove || (route.goal() && !isForMainTask);
}

// Whether the player is in a fight that the game may not interrupt: with a boss or another player, or any fight by
// hand. Between two blows by hand the player has no target. So such a fight is over after five seconds without a blow.
bool isEngaged() {
    constexpr double pauseBetweenBlows = 5000;  // in milliseconds
    const auto& autoFight = session<HookDataControl>();
    if (!autoFight.hooking) return CacheTimer::time - avatar().attack.startedAt < pauseBetweenBlows;
    const Animal* foe = session<FightConfig>().foe();
    bool isCommonMonster = foe && foe->data().kind == AnKind::MONSTER && !AnKind::isBoss(foe->data().cid);
    if (foe && !isCommonMonster) return true;
    // The player has no target yet, but he may be looking for a boss.
    return autoFight.seeksPrey() && AnKind::isBoss(autoFight.mountsCid);
}

bool isWalkingByFinger() { return avatar().isMoving() && !fight().isHook() && !session<PlayerRoute>().isGoing(); }

// Whether the game never leads an idle player out of the present scene.
bool isWhereNobodyIsLedOn() {
    bool isOnIsland = MapUtil::isXianYou() && !session<TaskDataManager>().leadsOn();
    return isTimed() || isOnIsland || MapUtil::here() == MAP_WAKUANG || MapUtil::isGuoZhan();
}

// A reason why the game doesn't lead the player on now. Each of them has to end by itself, otherwise the player would
// wait for ever. The first two are checked first, because the other checks need the player's figure in the scene.
struct Reason {
    int ways;         // the Leading::Ways that have to wait
    const char* why;  // follows the words "the player"
    bool (*isTrue)();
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
    {IdleTimer, "has reached level 70", [] { return myself().lvl >= unguidedLevel; }},
};

// Leads the player on when his tasks change: to the next goal of the main task, or to the NPC who takes a finished one.
// It also marks the NPCs for whom the player has a task.
struct TaskFollow : Owner {
    TaskDataManager& tasks = session<TaskDataManager>();
    int32_t main = 0;              // the id of the latest main task
    Here<bool> hasAsked;           // the player was asked whether he wants to leave this scene for the main task
    Here<int32_t> asked;           // the finished task about which the player is asked now, or 0
    bool lacksRoom = false;        // the main task is done, but its reward doesn't fit into the bag
    std::deque<int32_t> finished;  // other tasks that are done, but not handed in yet
    int idleSeconds = 0;           // for how long the player has neither done nor touched anything
    // The task for which an idle player has last seen a window with help, and its state and progress at that time.
    Today<std::tuple<int32_t, int32_t, int32_t>> helpedWith;

    // Listens to everything after which the player may be led to the goal of a task, and watches whether he is idle.
    TaskFollow() {
        addEvent(Events::taskupdate, &TaskFollow::follow);
        addEvent(Events::settasktrckdata, [this] { main = tasks.getTaskid(); });
        // The player has entered a scene. The main task may go on there.
        addEvent(Events::changemapmoster, &TaskFollow::talk);
        addEvent(Events::changemapmoster, [this] {
            if (tasks.leadsOn()) lead();
        });
        // Windows that the player touches stay open.
        UIMouseMgr::stage.add(UIEvent::mouseDown, then([this] { clearTimer(&TaskFollow::closeWhatItOpened); }));
        doLoop(markInterval, &TaskFollow::showMarks);
        doLoop(1000, &TaskFollow::watchIdle);
        addEvent(Events::minmapChangeid, [this](int32_t) { idleSeconds = 0; });
        // A player who gains experience beside a bonfire isn't idle.
        addEvent(Events::addgouhuoexp, [this](int64_t) { idleSeconds = 0; });
        // When the player has made room for the reward of his task, he is led back to the NPC.
        ::follow(*this, [this] { return tasks.lacksRoom(); }).tell([this](bool isFull) {
            bool wasFull = lacksRoom;
            lacksRoom = isFull;
            if (wasFull) lead();
        });
        // A player who dies loses his route. So the main task leads him on when he lives again.
        ::follow(*this, [] { return myself().hp <= 0; }).tell([this](bool isDead) {
            const Task* task = isDead ? tasks.getTaskByID(main) : nullptr;
            if (task && task->tState == Task::DELIVER) lead();
        });
    }

    // Called whenever a task has changed.
    void follow(const Task& task) {
        hunt(task);
        if (task.typeindex() != Task::T_truck) followOther(task);
        else if (task.exeType == Task::U_DEL) endMainTask(task);
        else followMainTask(task);
    }
    // Called when the server has removed a main task. Shows the text for its end, unless the next main task has come
    // already.
    void endMainTask(const Task& task) {
        if (main != task.tID) return;
        main = 0;
        Prompts::taskInfo(task.showinfo());
    }
    // Opens the window in which the player learns how to hide parts of the main screen. It has another page for a
    // player who has hidden them already.
    static void teachHiding() {
        enum Page { AlreadyHidden, AllVisible };
        bool isHidden = session<HudModes>().mode().isJingJian;
        Offering offering;  // the game opens this window, not the player
        UIopenManager::Open({"YinDaoPure", isHidden ? AlreadyHidden : AllVisible, MenuParams::OPEN});
    }
    // Leads the player to the goal of a new main task, or to the NPC who takes the finished one.
    void followMainTask(const Task& task) {
        constexpr int timeToSeeResult = 2500;  // in milliseconds
        main = task.tID;
        bool isNew = task.exeType == Task::U_ADD, hasRoute = task.autoRoute().has_value();
        bool teachesHiding = task.tID == table("zaxiang")["chunjing"].i("value");
        if (isNew && teachesHiding) teachHiding();
        if (isNew && MapUtil::here() == HeroMapId) talk();
        if (isNew && !hasRoute) fight().stophook();  // the task needs no fight
        if (task.tState == Task::DELIVER) doOnce(timeToSeeResult, &TaskFollow::closeWhatItOpened);
        // The player is led on when he gets the task and when it is done, but not for each step of its progress.
        bool isDue = isNew ? task.tState >= Task::ACCEPTED : task.tState == Task::DELIVER;
        if (isDue && hasRoute) lead();
        else gatherNext(task);
    }

    // Closes the panel to which a finished task had sent the player, so that he sees where he is led now. A touch of
    // the screen cancels this, because the player then still uses the panel. A treasure that he has dug up also stays.
    void closeWhatItOpened() {
        const Task* task = tasks.getTaskByID(main);
        if (!task || task->tState != Task::DELIVER || task->isSuperTask("wabao")) return;
        for (const auto& panel : TaskUtil::getOpenVo(task->row()["track"].s("exec")))
            UIopenManager::closeDialog(panel.key);
    }

    // Whether the player should be led along the route of the main task, as soon as nothing prevents it.
    bool needsLead(const std::optional<AutoRouteVO>& route) const {
        if (!route || route == session<PlayerRoute>().goal()) return false;  // he is on this way already
        // From level 70 on a dead player has to tap the task himself when he lives again.
        if (myself().hp <= 0 && myself().lvl >= unguidedLevel) return false;
        // A player on his own way isn't led elsewhere, unless the main task goes on inside the dungeon or other closed
        // place where he is.
        return !isOnOwnWay() || tasks.leadsOn();
    }
    // Leads the player to the goal of the main task. While a window is open or something else prevents it, this
    // function waits in the queue of takeTurn(). If the game may not lead him out of this scene, he is asked once.
    void lead() {
        const Task* task = tasks.getTaskByID(main);
        auto route = task && task->tState >= Task::ACCEPTED ? task->autoRoute() : std::nullopt;
        if (!needsLead(route)) return;
        bool canLead = mayBeLedTo(route->sceneId), canAsk = wasSentHere(*task) && !*hasAsked;
        bool mayGo = !Leading::whyNot(MainLine) && (canLead || canAsk);
        // The player can't come back for the loot, so he picks it up before he is asked whether he wants to leave.
        if (mayGo && !canLead && hasSpoils()) {
            mayGo = false;
            if (avatar().isAtRest()) SendEvent(Events::s_pickallthing);
        }
        if (!takeTurn(Turn::Story, then(&TaskFollow::lead), nullptr, mayGo)) return;
        if (canLead) return SendEvent(Events::player_automove, *route);
        *hasAsked = true;
        MobileTaskItem::cheakAuto(*route);  // asks the player whether he wants to leave
        lead();                             // waits in the queue again, until he is in another scene
    }
    // Whether a finished task had led the player into the present scene. Then he may be asked to leave it.
    static bool wasSentHere(const Task& task) {
        auto route = getAutoVobyTaskStr(task.row()["track"].s("exec"));
        return task.tState == Task::DELIVER && route && route->sceneId == MapUtil::here();
    }

    // While the player fights automatically, he looks for the monster of the latest task until the task is done.
    static void hunt(Task task) {
        bool isDone = task.tState == Task::DELIVER;
        if (isDone) task.tState = Task::ACCEPTED;  // otherwise animalId() wouldn't name the monster any more
        int32_t monster = task.exeType == Task::U_UPD ? task.animalId() : 0;
        bool isInScene = monster > 0 && !MapUtil::getScene()["monster"][monster].isNull();
        int32_t& huntedMonster = session<HookDataControl>().mountsCid;
        if (isDone && monster == huntedMonster) huntedMonster = 0;
        else if (!isDone && isInScene) huntedMonster = monster;
    }

    // Follows bounties, daily tasks, loop tasks and side tasks.
    void followOther(const Task& task) {
        constexpr Task::Type types[] = {Task::T_fuben, Task::T_routine, Task::T_loop, Task::T_zhixian};
        bool isDone = task.exeType == Task::U_UPD && task.tState == Task::DELIVER;
        if (!isDone || !has(types, task.typeindex())) return gatherNext(task);
        if (!has(finished, task.tID)) finished.push_back(task.tID);
        askToHandIn();
    }
    // Asks the player whether he wants to hand in the finished tasks, one after the other. While he fights
    // automatically, the question answers itself with yes after a moment. The main task comes first.
    void askToHandIn() {
        constexpr int32_t secondsToAnswer = 2;
        forgetAnswered();
        if (finished.empty()) return;
        // If the main task already waits for its turn, it queues again in front of this question.
        bool isMainTaskWaiting = leaveTurn(then(&TaskFollow::lead));
        if (isMainTaskWaiting) lead();
        const Task* task = tasks.getTaskByID(finished.front());
        if (!task || task->tState != Task::DELIVER) {
            finished.pop_front();
            return askToHandIn();
        }
        auto route = task->autoRoute();
        bool canLeave = route ? mayBeLedTo(route->sceneId) : !isTimed();
        bool mayAsk = !Leading::whyNot(OtherTask) && !*asked && canLeave;
        if (!takeTurn(Turn::Story, then(&TaskFollow::askToHandIn), nullptr, mayAsk)) return;
        bool answersItself = fight().isHook() && myself().lvl <= unguidedLevel;
        Offering offering;  // the game opens this question, not the player
        MessageAlert({handingIn, task->tID}, {.seconds = answersItself ? secondsToAnswer : 0});
        *asked = task->tID;
        askToHandIn();  // waits in the queue until the question is closed
    }
    // When the question is closed, its task is removed from the list. If the player has died meanwhile, he hasn't
    // answered, and the task stays.
    void forgetAnswered() {
        if (!*asked || shownMessageAlert()) return;
        if (myself().hp > 0) std::erase(finished, *asked);
        *asked = 0;
    }
    static Asking handingIn(int32_t task) {
        constexpr int32_t askToGoNow = 100251;
        return myself().hp > 0 ? Asking{language(askToGoNow), {goToHandIn, task}} : Asking();
    }
    static void goToHandIn(int32_t id) {
        std::erase(session<TaskFollow>().finished, id);
        const Task* task = session<TaskDataManager>().getTaskByID(id);
        if (task && session<MapData>().sceneReady) TaskUtil::exeStr(task->trackText());
    }

    // Leads a player on who has done and touched nothing for 25 seconds. Called once a second.
    void watchIdle() {
        constexpr int patience = 25;
        // The player gets more time to read while a window is open.
        constexpr double second = 1000, timeToRead = 25 * second;
        bool isReading = UIMouseMgr::untouchedFor() < (seesWorld() ? second : timeToRead);
        bool isTalking = UIopenManager::isOpen("renwu");
        bool isIdle = !Leading::whyNot(IdleTimer) && !isReading && !isTalking && !Application::inBackground;
        idleSeconds = isIdle ? idleSeconds + 1 : 0;
        if (idleSeconds >= patience) leadIdle();
    }
    // Leads an idle player to the goal of the main task, or of the daily task if he can't do the main task yet. If the
    // task has no place to which the game may lead him, the panel that helps him opens instead.
    void leadIdle() {
        // A task of this kind has a place to which the player walks, but no panel that helps him.
        constexpr int32_t walkingTask = 3;
        const Task* mainTask = tasks.getTruckTask();
        bool onlyWalks = mainTask && mainTask->autofly() == walkingTask && mainTask->tState < Task::DELIVER;
        bool canDoMainTask = mainTask && (onlyWalks || mainTask->tState >= Task::ACCEPT);
        const Task* task = canDoMainTask ? mainTask : nullptr;
        bool hasDailyTask = tasks.richangVo && tasks.richangVo->havenum() > 0;
        if (mainTask && !canDoMainTask && hasDailyTask) task = tasks.getRichangVo();
        auto route = task ? task->autoRoute() : std::nullopt;
        if (route && !mayBeLedTo(route->sceneId)) route.reset();
        // A player with less than nine tenths of his life recovers first.
        bool isHurt = myself().hp * 10 < myself().maxhp * 9;
        if (route && isHurt && !isInFight()) return;
        idleSeconds = 0;
        bool hasPanel = canDoMainTask && !onlyWalks;
        if (route || hasPanel) leadOrHelp(*task, route);
    }
    // Leads the player along the route. Without a route the panel of the task opens.
    void leadOrHelp(const Task& task, const std::optional<AutoRouteVO>& route) {
        // With a full bag he can't hand in the task. Then the NPC at the end of the route only tells him to make room.
        bool onlyHelps = !route || tasks.lacksRoom();
        std::tuple progress{task.tID, task.tState, task.value};
        // The player has seen this help already, and has made no progress since: he can't do the task now.
        if (onlyHelps && *helpedWith == progress) return;
        closeUncalled();           // closes the windows that the game has opened by itself
        if (!seesWorld()) return;  // the player has opened a window himself
        if (onlyHelps) *helpedWith = progress;
        if (route) return SendEvent(Events::player_automove, *route);
        Offering offering;  // the game opens this panel, not the player
        TaskUtil::exeOpenParams(task.trackText());
    }

    // Leads a player who gathers plants for a task to the next plant.
    static void gatherNext(const Task& task) {
        bool isInProgress = task.exeType == Task::U_UPD && task.tState == Task::ACCEPTED;
        auto route = isInProgress ? task.autoRoute() : std::nullopt;
        bool isPlant = route && ItemConst::isProduce(route->thingId);
        if (isPlant && mayBeLedTo(route->sceneId)) SendEvent(Events::player_automove, *route);
    }

    // Shows the conversation with which some places greet a player who comes there for his main task.
    void talk() {
        const Value& conversation = table("fb_duibai")[MapUtil::here()];
        const Value& place = table("loop_boss")[tasks.getTaskid()];
        if (conversation.isNull() || place.isNull()) return;
        bool isThere = std::abs(place.i("enter_id") - MapUtil::here()) <= 1;
        if (!isThere || !takeTurn(Turn::Story, then(&TaskFollow::talk))) return;
        greeting.shared().dataSource(conversation);
    }

    static constexpr int markInterval = 250;  // in milliseconds
    // Shows a mark above each NPC to whom the player has to hand in a task.
    void showMarks() {
        session<ThingSprite>().eachThing([this](Thing& thing) {
            if (thing.data().kind == AnKind::NPC) static_cast<Animal&>(thing).updateTask(markOf(thing.data()));
        });
    }
    // Whether the player can hand in a task of the defence (塔防) to this NPC.
    bool canHandInDefence(int32_t npc) const {
        const Task* task = tasks.getTaskByNpcID(npc);
        return task && task->isSuperTask("tafang");
    }
    // The mark above an NPC shows the state of the task that the player has to hand in to this NPC. If there are
    // several, it is the most advanced one. Task::Gone stands for no mark. The guard of the seal shows the state of
    // today's defence instead, unless the player can hand in a task of the defence to him.
    int32_t markOf(const ThingData& thing) const {
        constexpr int32_t sealGuard = 214, dailyTaskGiver = 6;
        auto npc = static_cast<int32_t>(thing.id);
        int32_t type = table("robot")[thing.cid].i("type");
        bool hasNoDailyTask = tasks.richangVo && tasks.richangVo->havenum() <= 0;
        if (type == dailyTaskGiver && hasNoDailyTask) return Task::Gone;
        if (type == sealGuard && !canHandInDefence(npc)) {
            const Task* defence = tasks.getTaskByID(TaskDataManager::Task_TaFang);
            return defence ? defence->tState : int32_t{Task::Gone};
        }
        int32_t state = Task::Gone;
        for (const auto& [type, tasksOfType] : tasks.all())
            for (const Task& task : tasksOfType)
                if (task.completeid() == npc) state = std::max(state, task.tState);
        return state;
    }
};

const Controller<TaskFollow> taskFollow;

}  // namespace

const char* Leading::whyNot(Way way) {
    for (const Reason& reason : reasons)
        if (reason.ways & way && reason.isTrue()) return reason.why;
    return nullptr;
}
