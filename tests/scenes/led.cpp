#include "Bag.h"
#include "combat/Gathering.h"
#include "Fighter.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "gamedata/TaskTrackItemVO.h"
#include "killAll.h"
#include "Play.h"
#include "screens/alerts/alerts.h"
#include "script/Script.h"
#include "Tasks.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"
#include "world/player/ThingPickControl.h"
#include "world/replication/FlyControl.h"

namespace {

// The client leads a player to the goal of his main task, unless he is busy with something else.
struct Led : Play {
    // Components of the windows that the tests use
    static constexpr auto strongerHintWindow = "bianqiang_tishi";
    static constexpr auto closeStrongerHintButton = "bianqiang_tishi/but_tuichu";

    static constexpr int32_t firstTask = 100000001, ghostTask = 100000026, templeTask = 100000128;  // main tasks
    static constexpr int32_t beltTask = 600000001;                                                  // a side task
    static constexpr int32_t plain = 10130, slope = 10120, temple = 12300;                          // scenes
    // The day of the server on which the tests with temples take place. Players can't enter them in its first days.
    static constexpr int32_t dayWithTemples = 8;
    static constexpr Cell insideThePlain{20, 20}, besideTheBoss{30, 8}, insideTheTemple{28, 10};
    demo::Role* role = nullptr;

    // Enters the game with a character of this level, whose only main task is `task`.
    void enter(int32_t lvl, int32_t task) {
        role = &enterGrown(lvl);
        role->get<demo::Tasks>().giveUp(firstTask);
        role->get<demo::Tasks>().take(task);
    }
    void go(int32_t scene, Cell cell) {
        take(*role, scene, cell);
        waitForScene(scene);
        seconds(1);
    }
    // A boss appears beside the player, and he kills it.
    void fellBoss() {
        constexpr int32_t boss = 500960005;
        auto& player = role->get<demo::Player>();
        player.scene->spawn(boss, player.scene->openNear({20, 18}));
        seconds(.5);
        ::killAll(player, isBoss);
    }
    // Whether the client is leading the player to the goal of this task.
    static bool isLedBy(int32_t task) {
        const auto& goal = session<PlayerRoute>().goal();
        return goal && goal->task == task;
    }
    // The player dies with a finished main task and revives in the village. With `waits` he has just killed a boss and
    // may search its corpse, so the client hasn't begun to lead him to the reward.
    void dieWithFinishedTask(bool waits) {
        auto& tasks = role->get<demo::Tasks>();
        auto& player = role->get<demo::Player>();
        tasks.giveUp(ghostTask);
        avatar().halt();
        go(plain, insideThePlain);
        if (waits) fellBoss();
        tasks.take(ghostTask);
        tasks.finish(ghostTask);
        seconds(1);
        EXPECT_EQ(isLedBy(ghostTask), !waits) << "before his death";
        demo::hurt(player, role->record.maxhp * 100, demo::Hurt::Plain, player);
        waitFor(reviveWindow);
        seconds(1);
        tap(reviveButton);
        waitForScene(MAP_VILLAGE);
        waitFor(strongerHintWindow);
        tap(closeStrongerHintButton);
        seconds(3);
    }
};

TEST_F(Led, TheMainTaskWaitsUntilThePlayerHasFinishedWhatHeDoes) {
    constexpr struct {
        const char* what;
        int32_t scene;
        Cell cell;
        void (*begin)();  // begins what the player is busy with
        bool isLed;       // whether the client interrupts that and leads him to the reward of the main task
    } rows[] = {
        {"the client fights common monsters for the player", plain, insideThePlain, [] { startAutoFight(); }, true},
        {"the player walks to the person of another task", plain, insideThePlain,
         [] {
             // The client leads the player to this place.
             SendEvent(Events::player_automove,
                       *TaskTrackItemVO{.tID = beltTask, .tState = TaskTrackItemVO::DELIVER}.autoRoute(), true);
         },
         false},
        {"the client fights a boss for the player", slope, besideTheBoss, [] { startAutoFight(); }, false},
    };
    enter(45, ghostTask);
    auto& tasks = role->get<demo::Tasks>();

    // In each situation the main task is finished, so that the client would lead the player to its reward.
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        avatar().halt();
        tasks.giveUp(ghostTask);
        tasks.take(ghostTask);
        go(row.scene, row.cell);
        row.begin();
        seconds(1.5);
        tasks.finish(ghostTask);
        seconds(3);
        EXPECT_EQ(isLedBy(ghostTask), row.isLed);
    }
    ::killAll(role->get<demo::Player>(), isBoss);
    until(
        "the boss is dead, and the player is led to the reward", [] { return isLedBy(ghostTask); }, 60);
}

TEST_F(Led, ThePlayerIsAskedOnlyAfterTheFightWhetherHeHandsInATask) {
    enter(45, ghostTask);
    auto& tasks = role->get<demo::Tasks>();
    tasks.take(beltTask);
    go(slope, besideTheBoss);
    press(Key::Space);  // attacks the boss
    seconds(3);
    stopAutoFight();
    tasks.finish(beltTask);
    seconds(3);
    EXPECT_FALSE(shownMessageAlert());
    ::killAll(role->get<demo::Player>(), isBoss);
    until(
        "the player is asked whether he hands the task in", [] { return shownMessageAlert(); }, 30);
}

TEST_F(Led, APlayerWhoDoesntWantToLeaveTheTempleFightsOn) {
    enter(80, templeTask);
    setDay(*role, dayWithTemples);
    go(temple, insideTheTemple);
    startAutoFight();

    // With the boss's death the task is finished. The client asks the player whether he leaves the temple.
    ::killAll(role->get<demo::Player>(), isBoss);
    waitFor(messageWindow, 60);
    EXPECT_TRUE(isAutoFighting()) << "the fight goes on while the question is shown";
    tap(noButton);
    seconds(20);
    EXPECT_TRUE(isAutoFighting());
    EXPECT_FALSE(shownMessageAlert()) << "the question isn't repeated";
}

TEST_F(Led, LootIsPickedUpBeforeThePlayerIsAskedWhetherHeLeavesTheTemple) {
    enter(70, templeTask);
    setDay(*role, dayWithTemples);
    go(temple, insideTheTemple);
    ::killAll(role->get<demo::Player>(), isBoss);
    until("the boss has dropped something", [] { return hasSpoils(); });
    waitFor(messageWindow, 60);
    EXPECT_FALSE(session<ThingPickControl>().leavesLoot());
}

TEST_F(Led, BelowLevel70TheMainLineLeadsOnAfterADeath) {
    enter(69, ghostTask);
    dieWithFinishedTask(false);
    EXPECT_TRUE(isLedBy(ghostTask)) << "the player died on his way to hand the task in";
    dieWithFinishedTask(true);
    EXPECT_TRUE(isLedBy(ghostTask)) << "the player died while the main task waited";
}

TEST_F(Led, FromLevel70OnThePlayerTapsTheMainTaskAfterADeath) {
    enter(70, ghostTask);
    dieWithFinishedTask(false);
    EXPECT_FALSE(isLedBy(ghostTask)) << "the player died on his way to hand the task in";
    dieWithFinishedTask(true);
    EXPECT_FALSE(isLedBy(ghostTask)) << "the player died while the main task waited";
}

TEST_F(Led, AfterEachBossThereIsTimeToSearchItsCorpse) {
    enter(45, ghostTask);
    go(plain, insideThePlain);

    // mayDig() is true while the client waits for the player to search a corpse. The second boss begins a new wait.
    fellBoss();
    seconds(8);
    EXPECT_TRUE(mayDig());
    fellBoss();
    seconds(8);
    EXPECT_TRUE(mayDig());
    seconds(4);
    EXPECT_FALSE(mayDig()) << "the client waits ten seconds, although the corpse stays longer";
}

TEST_F(Led, TheClientLeadsThePlayerThroughAllFloorsOfTheTempleToTheGoalOfHisTask) {
    constexpr int32_t token = 210281002, door = 35, firstFloor = 10901, lastFloor = 10904, taskOnLastFloor = 100000129;
    enter(80, taskOnLastFloor);
    setDay(*role, dayWithTemples);
    role->get<demo::Bag>().give(token, 1);
    seconds(.5);
    session<FlyControl>().chuansong(door);
    waitForScene(firstFloor);
    until(
        "the player is on the last floor", [] { return MapUtil::here() == lastFloor; }, 180);
}

TEST_F(Led, TheEndOfAnAttackDoesntStopAPlayerWhoHasBegunToWalk) {
    constexpr Cell goal{10, 12};
    enter(45, ghostTask);
    go(plain, insideThePlain);
    walkTo(plain, goal);
    until("the player walks", [] { return avatar().isMoving(); });
    Script::eval("FightControl.attover()");  // ends an attack
    until("the player has reached the goal", [&] { return avatar().pathPosition == goal; });
}

}  // namespace
