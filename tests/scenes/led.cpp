#include "Bag.h"
#include "combat/Gathering.h"
#include "Fighter.h"
#include "gamedata/events.h"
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

// Who leads the player when several want to: he himself, the main line, or something else that is done.
struct Led : Play {
    static constexpr int32_t ghosts = 100000026, belt = 600000001, plain = 10130, slope = 10120;
    static constexpr Cell besideTheBoss{30, 8};
    demo::Role* role = nullptr;

    void enter(int32_t lvl, int32_t task) {
        role = &enterGrown(lvl);
        role->get<demo::Tasks>().giveUp(100000001);
        role->get<demo::Tasks>().take(task);
    }
    void go(int32_t scene, Cell cell) {
        take(*role, scene, cell);
        waitForScene(scene);
        seconds(1);
    }
    void fellBoss() {
        constexpr int32_t boss = 500960005;
        auto& player = role->get<demo::Player>();
        player.scene->spawn(boss, player.scene->openNear({20, 18}));
        seconds(.5);
        ::killAll(player, isBoss);
    }
    static bool isLedBy(int32_t task) {
        const auto& goal = session<PlayerRoute>().goal();
        return goal && goal->task == task;
    }
    // The player dies with a finished main task and rises in the village. With `waits` he has just felled a boss that
    // he may dig up, so the main line hasn't led him on yet.
    void dieWithFinishedTask(bool waits) {
        auto& tasks = role->get<demo::Tasks>();
        auto& player = role->get<demo::Player>();
        tasks.giveUp(ghosts);
        avatar().halt();
        go(plain, {20, 20});
        if (waits) fellBoss();
        tasks.take(ghosts);
        tasks.finish(ghosts);
        seconds(1);
        EXPECT_EQ(isLedBy(ghosts), !waits) << "before his death";
        demo::hurt(player, role->record.maxhp * 100, demo::Hurt::Plain, player);
        waitFor("fuhuo");
        seconds(1);
        tap("fuhuo/but_1");
        waitForScene(MAP_VILLAGE);
        waitFor("bianqiang_tishi");
        tap("bianqiang_tishi/but_tuichu");
        seconds(3);
    }
};

TEST_F(Led, TheMainLineWaitsForWhatHeHasBegun) {
    constexpr struct {
        const char* what;
        int32_t scene;
        Cell cell;
        void (*begin)();
        bool isLed;
    } rows[] = {
        {"he fights common monsters by himself", plain, {20, 20}, [] { fight().startHook(); }, true},
        {"he is on his way to somebody else",
         plain,
         {20, 20},
         [] {
             SendEvent(Events::player_automove,
                       *TaskTrackItemVO{.tID = belt, .tState = TaskTrackItemVO::DELIVER}.autoRoute(), true);
         },
         false},
        {"he fights a boss by himself", slope, besideTheBoss, [] { fight().startHook(); }, false},
    };
    enter(45, ghosts);
    auto& tasks = role->get<demo::Tasks>();
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        avatar().halt();
        tasks.giveUp(ghosts);
        tasks.take(ghosts);
        go(row.scene, row.cell);
        row.begin();
        seconds(1.5);
        tasks.finish(ghosts);
        seconds(3);
        EXPECT_EQ(isLedBy(ghosts), row.isLed);
    }
    ::killAll(role->get<demo::Player>(), isBoss);
    until(
        "the boss has fallen, and he goes", [] { return isLedBy(ghosts); }, 60);
}

TEST_F(Led, NobodyAsksWhetherHeHandsInWhileHeFightsByHand) {
    enter(45, ghosts);
    auto& tasks = role->get<demo::Tasks>();
    tasks.take(belt);
    go(slope, besideTheBoss);
    press(Key::Space);
    seconds(3);
    fight().stophook();
    tasks.finish(belt);
    seconds(3);
    EXPECT_FALSE(shownMessageAlert());
    ::killAll(role->get<demo::Player>(), isBoss);
    until(
        "he is asked", [] { return shownMessageAlert(); }, 30);
}

TEST_F(Led, WhoDoesNotWantToLeaveFightsOn) {
    constexpr int32_t gate = 100000128, temple = 12300;
    enter(80, gate);
    setDay(*role, 8);
    go(temple, {28, 10});
    fight().startHook();
    ::killAll(role->get<demo::Player>(), isBoss);
    waitFor("xinxitishi", 60);
    EXPECT_TRUE(fight().isHook()) << "behind the question";
    tap("xinxitishi/but_2");
    seconds(20);
    EXPECT_TRUE(fight().isHook());
    EXPECT_FALSE(shownMessageAlert()) << "he is asked once";
}

TEST_F(Led, LootIsPickedUpBeforeTheQuestionWhetherHeLeaves) {
    constexpr int32_t gate = 100000128, temple = 12300;
    enter(70, gate);
    setDay(*role, 8);
    go(temple, {28, 10});
    ::killAll(role->get<demo::Player>(), isBoss);
    until("loot lies there", [] { return hasSpoils(); });
    waitFor("xinxitishi", 60);
    EXPECT_FALSE(session<ThingPickControl>().leavesLoot());
}

TEST_F(Led, BelowLevel70TheMainLineLeadsOnAfterADeath) {
    enter(69, ghosts);
    dieWithFinishedTask(false);
    EXPECT_TRUE(isLedBy(ghosts)) << "he died on his way to hand the task in";
    dieWithFinishedTask(true);
    EXPECT_TRUE(isLedBy(ghosts)) << "he died while the main line waited";
}

TEST_F(Led, FromLevel70OnThePlayerTapsTheMainTaskAfterADeath) {
    enter(70, ghosts);
    dieWithFinishedTask(false);
    EXPECT_FALSE(isLedBy(ghosts)) << "he died on his way to hand the task in";
    dieWithFinishedTask(true);
    EXPECT_FALSE(isLedBy(ghosts)) << "he died while the main line waited";
}

TEST_F(Led, EachFallenBossLeavesTimeToDig) {
    enter(45, ghosts);
    go(plain, {20, 20});
    fellBoss();
    seconds(8);
    EXPECT_TRUE(mayDig());
    fellBoss();
    seconds(8);
    EXPECT_TRUE(mayDig());
    seconds(4);
    EXPECT_FALSE(mayDig()) << "the game waits no longer, though the corpse lies there";
}

TEST_F(Led, BehindADoorHeGoesOnToTheOneWhomHisTaskNames) {
    constexpr int32_t token = 210281002, door = 35, lastFloor = 10904;
    enter(80, 100000129);
    setDay(*role, 8);
    role->get<demo::Bag>().give(token, 1);
    seconds(.5);
    session<FlyControl>().chuansong(door);
    waitForScene(10901);
    until(
        "he is on the last floor", [] { return MapUtil::here() == lastFloor; }, 180);
}

TEST_F(Led, TheEndOfABlowStopsNobodyWhoHasSetOut) {
    enter(45, ghosts);
    go(plain, {20, 20});
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = plain, .cell = Cell{10, 12}});
    until("he walks", [] { return avatar().isMoving(); });
    Script::eval("FightControl.attover()");
    until("he is there", [] { return avatar().pathPosition == Cell{10, 12}; });
}

}  // namespace
