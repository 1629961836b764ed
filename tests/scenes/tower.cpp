#include "gamedata/Tower.h"
#include "Bag.h"
#include "combat/messages.h"
#include "Drop.h"
#include "features/dungeons/messages.h"
#include "Fighter.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemConst.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "log.h"
#include "net/ConnectionManager.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "velm/DialogManager.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"

namespace {

// Towers that the player climbs floor by floor: the usual one, the miners' tower, and the tower of all worlds, which
// has a ranking. Floors that he has cleared before can be swept: he gets their rewards without a fight.
struct TowerPlayed : Play {
    // Components of the windows that the tests use
    static constexpr auto towersWindow = "TongTianTa";
    static constexpr auto towerWindow = "tongtianta_di";
    static constexpr auto climbingPage = "tongtianta";
    static constexpr auto climbButton = "tongtianta/but_start";
    static constexpr auto sweepButton = "tongtianta/but_yjsd";
    static constexpr auto floorClearedWindow = "tongtianta_guoguan";
    static constexpr auto nextFloorButton = "tongtianta_guoguan/but_1";
    static constexpr auto leaveTowerButton = "tongtianta_guoguan/but_2";
    static constexpr auto defeatWindow = "tongtianta_shibai";
    static constexpr auto leaveAfterDefeatButton = "tongtianta_shibai/but_tuichu";
    static constexpr auto floorLabel = "renwuyindao_tongtianta/dqcengshu";
    static constexpr auto killsLabel = "renwuyindao_tongtianta/lab_num";
    static constexpr auto mineFloorLabel = "renwuyindao_tttwk/dqcengshu";
    static constexpr auto leaveMineTowerButton = "renwuyindao_tttwk/but_tuichu";
    static constexpr auto searchCorpseButton = "kewajue";
    static constexpr auto hireMinerButton = "npc_kuanggong_ms/but_paiming";
    static constexpr auto minerButton = "meiriguaji_kg/btn_pq";
    static constexpr auto enterMineTowerButton = "meiriguaji_kg/btn_gm";
    static constexpr auto minerLevelLabel = "meiriguaji_kg/lab_lvl";
    static constexpr auto trainingTab = "tongtianta_di/btn_liangong";
    static constexpr auto countdown = "PKdaojishi";
    static constexpr auto mapNameLabel = "xiaoditu/mapname_lab";
    static constexpr auto worldTowerButton = "kuafutongtianta/but_start";
    static constexpr auto sweepWorldTowerButton = "kuafutongtianta/but_yjsd";
    static constexpr auto highestFloorLabel = "kuafutongtianta/clip_cs1";
    static constexpr auto worldRankingButton = "kuafutongtianta/btn_ttt";
    static constexpr auto ownRankLabel = "kuafutttpaiming/wodepaiming1";
    static constexpr auto worldFloorCleared = "kuafuttt_guoguan";
    static constexpr auto nextWorldFloorButton = "kuafuttt_guoguan/but_1";
    static constexpr auto leaveWorldTowerButton = "kuafuttt_guoguan/but_2";
    static constexpr auto confirmSweepButton = "querenyjtg/but_huodong";

    static constexpr int minerTab = 0, towerTab = 2, worldTowerTab = 3;
    demo::Role* role = nullptr;

    void open(int tab) {
        Play::open(towersWindow, tab);
        waitFor(towerWindow);
    }
    // Enters the first floor of the usual tower.
    void climb() {
        role = &enterGrown(20);
        open(towerTab);
        waitFor(climbingPage);
        seconds(1);
        picture("tower");
        tap(sweepButton);
        EXPECT_FALSE(isShown(messageWindow)) << "the player has cleared no floor that could be swept";
        tap(climbButton);
        waitForScene(MAP_TONGTIAN);
        seconds(1);
    }
    void winFloor(const char* dialog = floorClearedWindow) {
        killAll(*role);
        waitFor(dialog);
    }
};

TEST_F(TowerPlayed, ThePlayerClimbsTwoFloorsAndSweepsThemLater) {
    climb();
    picture("tower_floor");
    EXPECT_EQ(text(floorLabel), "1");
    EXPECT_TRUE(text(killsLabel).ends_with("/4"));  // of four monsters
    winFloor();
    picture("tower_cleared");
    tap(nextFloorButton);
    until("the second floor begins", [&] { return text(floorLabel) == "2"; });
    seconds(1);
    EXPECT_TRUE(text(killsLabel).ends_with("/6"));
    winFloor();
    tap(leaveTowerButton);
    waitForScene(MAP_VILLAGE);
    EXPECT_EQ(session<Tower>().maxGuan, 2);

    // The player pays coins to sweep the floors: he gets their rewards again without a fight.
    role->get<demo::Bag>().give(coin, 1'000'000, Came::Reward);
    open(towerTab);
    waitFor(climbingPage);
    seconds(1);
    tap(sweepButton);
    until("the floors are swept", [] { return session<Tower>().saodang == 1; });
    seconds(.3);
    picture("tower_swept");
}

TEST_F(TowerPlayed, TheNextFloorBeginsWhenTheLootIsPickedUpAndTheCorpseIsSearched) {
    constexpr auto firstFloor = "废弃矿道", secondFloor = "冰封矿洞";
    role = &enterGrown(60);
    ConnectionManager::getConnection().Send(enterMineTower);
    waitForScene(Map_WKTTT);
    seconds(1);
    auto& player = role->get<demo::Player>();
    auto itemsOnGround = [&] { return player.scene->near<demo::Drop>(player.cell(), 30).size(); };
    // Waits until this floor is cleared, which must not be before the loot is picked up, and until the next one begins.
    auto untilNextFloor = [&](const std::string& floor) {
        until(
            "the floor is cleared", [&] { return isShown(floorClearedWindow); }, 30);
        seconds(.2);
        EXPECT_EQ(itemsOnGround(), 0);
        until(
            "the next floor begins", [&] { return text(mineFloorLabel) != floor; }, 10);
    };
    killAll(*role);
    seconds(1);
    EXPECT_GT(itemsOnGround(), 10) << "there is more than the player can pick up before the next floor usually begins";
    untilNextFloor(firstFloor);

    // On the second floor the player searches the boss's corpse, but the server never answers. After some seconds the
    // client gives the search up and picks up the loot. Only then the next floor begins.
    stopAutoFight();
    killAll(*role);
    server->held = {digOut};
    waitFor(searchCorpseButton);
    tap(searchCorpseButton);
    until("the player searches the corpse", [] { return fight().gathers(); });
    seconds(3);
    EXPECT_TRUE(fight().gathers()) << "the player searches the corpse before he picks up the loot";
    untilNextFloor(secondFloor);
}

TEST_F(TowerPlayed, TheClientFindsTheLastMonsterAlsoOutOfSight) {
    climb();
    stopAutoFight();
    seconds(1);
    auto& player = role->get<demo::Player>();
    demo::Scene& scene = *player.scene;
    auto monsters = scene.near<demo::Monster>(player.cell(), 30);
    auto& lastMonster = scene.spawn(goblin, scene.openNear({player.px + 11, player.py - 10}));
    for (demo::Monster* monster : monsters) demo::hurt(*monster, monster->maxhp, demo::Hurt::Plain, player);
    startAutoFight();
    until(
        "the client has found and killed the monster", [&] { return lastMonster.hp <= 0; }, 12);
}

TEST_F(TowerPlayed, APlayerWhoDiesInTheTowerIsLedOut) {
    climb();
    auto& player = role->get<demo::Player>();
    auto& bag = role->get<demo::Bag>();

    // With little life and no potions the client usually reads a scroll to flee. In the tower the player would lose his
    // floor.
    constexpr int32_t manaPotion = 210200002;
    for (int32_t drink : {potion, manaPotion}) bag.spend(drink, bag.count(drink));
    ASSERT_GT(bag.count(ItemConst::CHUANSONG_CID), 0);
    seconds(1);
    demo::hurt(player, player.hp * 9 / 10, demo::Hurt::Plain, player);
    seconds(2);
    EXPECT_EQ(MapUtil::here(), MAP_TONGTIAN);

    auto* monster = player.scene->near<demo::Monster>(player.cell(), 30).front();
    demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, *monster);  // the player dies
    waitFor(defeatWindow);
    seconds(1);
    picture("tower_failed");

    // The server refuses to let the player out. He reads why, and tries it again.
    constexpr int32_t notNow = -1406;
    server->refused = {{Events::s_tongtiantuichu, notNow}};
    tap(leaveAfterDefeatButton);
    until("the player is told why", [] { return isToldOf(language(notNow)); });
    server->refused.clear();
    waitFor(defeatWindow);
    seconds(1);
    tap(leaveAfterDefeatButton);
    waitForScene(MAP_VILLAGE);
    EXPECT_GT(myself().hp, 0);
}

TEST_F(TowerPlayed, AClearedFloorStaysClearedWhenThePlayerDiesAfterwards) {
    climb();
    winFloor();
    auto& player = role->get<demo::Player>();
    demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, player);  // the player dies
    waitForEnd(nextFloorButton);
    EXPECT_TRUE(isShown(floorClearedWindow));
    EXPECT_FALSE(isShown(defeatWindow));
    waitForScene(MAP_VILLAGE);
    EXPECT_GT(myself().hp, 0);
}

TEST_F(TowerPlayed, AMinerWorksForThePlayerAndGetsBetterByTheMinersTower) {
    constexpr int32_t ore = 210200130;
    role = &enterGrown(20);
    auto& bag = role->get<demo::Bag>();
    bag.give(coin, 50000, Came::Reward);
    open(minerTab);
    picture("mine_hire");
    tap(hireMinerButton);
    waitFor(minerButton);
    tap(minerButton);
    waitForEnd(minerButton);
    DialogManager::current().closeAll();
    EXPECT_FALSE(RedDot::isOn(towersWindow));
    seconds(130);
    EXPECT_TRUE(RedDot::isOn(towersWindow)) << "the miner has found something";
    open(minerTab);
    picture("mine_goods");
    tap(minerButton);
    until("the player has the ore", [&] { return bag.count(ore) == 2; });

    // The player enters the miners' tower by a button of the same page.
    int32_t sceneBefore = MapUtil::here();  // not always the village, because the client may have led him to his task
    tap(enterMineTowerButton);
    waitForScene(Map_WKTTT);
    seconds(1);
    EXPECT_TRUE(isShown(countdown));
    picture("mine_tower");
    winFloor();
    seconds(1);
    picture("mine_cleared");
    tap(nextFloorButton);
    seconds(2);
    DialogManager::current().closeAll();  // closes the notice of a VIP level
    until("the second floor begins", [&] { return text(mineFloorLabel) == "冰封矿洞"; });
    EXPECT_EQ(text(mapNameLabel), "冰封矿洞");

    // The connection is lost before the client knows that the second floor is cleared, and again before it knows that
    // the fourth one has begun.
    expectLog(connectionError);
    server->held = {mineTowerCleared, climbMineTower};
    killAll(*role);
    seconds(1);
    role->gate->drop();
    until("the client shows the third floor", [&] { return text(mineFloorLabel) == "硫磺裂隙"; });
    server->held = {climbMineTower};  // this answer doesn't arrive
    winFloor();
    tap(nextFloorButton);
    seconds(1);
    role->gate->drop();
    server->held.clear();
    until("the client shows the fourth floor", [&] { return text(mineFloorLabel) == "熔岩矿坑"; });

    tap(leaveMineTowerButton);
    waitForScene(sceneBefore);
    open(minerTab);
    EXPECT_EQ(text(minerLevelLabel), "4级");  // "level 4"
    tap(trainingTab);
    seconds(1);
    picture("tower_training");
}

TEST_F(TowerPlayed, InTheTowerOfAllWorldsPlayersAreRankedByTheirFloors) {
    constexpr int32_t floorsForEntry = 20;  // of the usual tower
    role = &enterGrown(30);
    open(worldTowerTab);
    picture("abroad");
    // Enters the tower, clears two floors, and expects this reward for the second one.
    auto climbTwoFloors = [&](const char* reward) {
        session<MapData>().dangguan = floorsForEntry;  // as if the player had climbed so far in the usual tower
        seconds(.5);
        tap(worldTowerButton);
        waitForScene(MAP_KFTONGTIAN);
        seconds(1);
        picture("abroad_floor");
        winFloor(worldFloorCleared);
        tap(nextWorldFloorButton);
        seconds(2);
        winFloor(worldFloorCleared);
        EXPECT_TRUE(isSaid(the(worldFloorCleared), reward));
        tap(leaveWorldTowerButton);
        waitForScene(MAP_VILLAGE);
        seconds(1);
        EXPECT_FALSE(isShown(countdown));
        open(worldTowerTab);
    };
    climbTwoFloors("40000");
    passDays(1);
    climbTwoFloors("18000");                      // a floor brings less when it isn't cleared for the first time
    EXPECT_EQ(text(highestFloorLabel), "第3层");  // "floor 3"
    tap(worldRankingButton);
    seconds(1);
    picture("abroad_ranking");
    EXPECT_EQ(text(ownRankLabel), "1");

    // On the next day the player sweeps the floors that he has cleared.
    stop();
    passDays(1);
    enterGame();
    role->get<demo::Bag>().give(ingot, 1000, Came::Reward);
    int64_t coins = role->get<demo::Bag>().count(coin);
    open(worldTowerTab);
    session<MapData>().dangguan = floorsForEntry;
    seconds(.5);
    tap(sweepWorldTowerButton);
    tap(confirmSweepButton);
    until("the floors are swept", [&] { return role->get<demo::Bag>().count(coin) > coins; });
}

}  // namespace
