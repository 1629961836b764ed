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

struct TowerPlayed : Play {
    demo::Role* role = nullptr;

    void open(int tab) {
        Play::open("TongTianTa", tab);
        waitFor("tongtianta_di");
    }
    void climb() {
        role = &enterGrown(20);
        open(2);
        waitFor("tongtianta");
        seconds(1);
        picture("tower");
        tap("tongtianta/but_yjsd");
        EXPECT_FALSE(isShown("xinxitishi")) << "there is nothing to sweep, whatever he may buy";
        tap("tongtianta/but_start");
        waitForScene(MAP_TONGTIAN);
        seconds(1);
    }
    void winFloor(const char* dialog = "tongtianta_guoguan") {
        killAll(*role);
        waitFor(dialog);
    }
};

TEST_F(TowerPlayed, FloorByFloor) {
    climb();
    picture("tower_floor");
    EXPECT_EQ(text("renwuyindao_tongtianta/dqcengshu"), "1");
    EXPECT_TRUE(text("renwuyindao_tongtianta/lab_num").ends_with("/4"));  // he fights already
    winFloor();
    picture("tower_cleared");
    tap("tongtianta_guoguan/but_1");
    until("the second floor begins", [&] { return text("renwuyindao_tongtianta/dqcengshu") == "2"; });
    seconds(1);
    EXPECT_TRUE(text("renwuyindao_tongtianta/lab_num").ends_with("/6"));
    winFloor();
    tap("tongtianta_guoguan/but_2");
    waitForScene(MAP_VILLAGE);
    EXPECT_EQ(session<Tower>().maxGuan, 2);

    role->get<demo::Bag>().give(4, 1'000'000, Came::Reward);
    open(2);
    waitFor("tongtianta");
    seconds(1);
    tap("tongtianta/but_yjsd");
    until("it is swept", [] { return session<Tower>().saodang == 1; });
    seconds(.3);
    picture("tower_swept");
}

TEST_F(TowerPlayed, WhatABossHasLeftIsPickedUpBeforeTheNextFloor) {
    role = &enterGrown(60);
    ConnectionManager::getConnection().Send(enterMineTower);
    waitForScene(Map_WKTTT);
    seconds(1);
    auto& player = role->get<demo::Player>();
    auto left = [&] { return player.scene->near<demo::Drop>(player.cell(), 30).size(); };
    auto untilNextFloor = [&](const std::string& floor) {
        until(
            "he reads that it is cleared", [&] { return isShown("tongtianta_guoguan"); }, 30);
        seconds(.2);
        EXPECT_EQ(left(), 0);
        until(
            "the next floor begins", [&] { return text("renwuyindao_tttwk/dqcengshu") != floor; }, 10);
    };
    killAll(*role);
    seconds(1);
    EXPECT_GT(left(), 10) << "more than he can pick up in the seconds that he has to read";
    untilNextFloor("废弃矿道");

    fight().stophook();
    killAll(*role);
    server->held = {digOut};
    waitFor("kewajue");
    tap("kewajue");
    until("he digs", [] { return fight().gathers(); });
    seconds(3);
    EXPECT_TRUE(fight().gathers()) << "what lies there can wait";
    untilNextFloor("冰封矿洞");
}

TEST_F(TowerPlayed, WhoFightsByHimselfFindsTheLastOneOutOfSight) {
    climb();
    fight().stophook();
    seconds(1);
    auto& player = role->get<demo::Player>();
    demo::Scene& scene = *player.scene;
    auto all = scene.near<demo::Monster>(player.cell(), 30);
    auto& last = scene.spawn(500910001, scene.openNear({player.px + 11, player.py - 10}));
    for (demo::Monster* one : all) demo::hurt(*one, one->maxhp, demo::Hurt::Plain, player);
    fight().startHook();
    until(
        "he has found it", [&] { return last.hp <= 0; }, 12);
}

TEST_F(TowerPlayed, WhoDiesThereIsLedOut) {
    climb();
    auto& player = role->get<demo::Player>();
    auto& bag = role->get<demo::Bag>();
    for (int32_t potion : {210200001, 210200002}) bag.spend(potion, bag.count(potion));
    ASSERT_GT(bag.count(ItemConst::CHUANSONG_CID), 0);
    seconds(1);
    demo::hurt(player, player.hp * 9 / 10, demo::Hurt::Plain, player);
    seconds(2);
    EXPECT_EQ(MapUtil::here(), MAP_TONGTIAN) << "nobody takes him home, who would lose his floor";

    auto* monster = player.scene->near<demo::Monster>(player.cell(), 30).front();
    demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, *monster);
    waitFor("tongtianta_shibai");
    seconds(1);
    picture("tower_failed");
    server->refused = {{Events::s_tongtiantuichu, -1406}};
    tap("tongtianta_shibai/but_tuichu");
    until("he reads why", [] { return isToldOf(language(-1406)); });
    server->refused.clear();
    waitFor("tongtianta_shibai");
    seconds(1);
    tap("tongtianta_shibai/but_tuichu");
    waitForScene(MAP_VILLAGE);
    EXPECT_GT(myself().hp, 0);
}

TEST_F(TowerPlayed, WhoFallsBehindTheLastOneHasStillWon) {
    climb();
    winFloor();
    auto& player = role->get<demo::Player>();
    demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, player);
    waitForEnd("tongtianta_guoguan/but_1");
    EXPECT_TRUE(isShown("tongtianta_guoguan"));
    EXPECT_FALSE(isShown("tongtianta_shibai"));
    waitForScene(MAP_VILLAGE);
    EXPECT_GT(myself().hp, 0);
}

TEST_F(TowerPlayed, AMinerDigsAndGetsBetterByTheTowerOfTheMines) {
    role = &enterGrown(20);
    auto& bag = role->get<demo::Bag>();
    bag.give(4, 50000, Came::Reward);
    open(0);
    picture("mine_hire");
    tap("npc_kuanggong_ms/but_paiming");
    waitFor("meiriguaji_kg/btn_pq");
    tap("meiriguaji_kg/btn_pq");
    waitForEnd("meiriguaji_kg/btn_pq");
    DialogManager::current().closeAll();
    EXPECT_FALSE(RedDot::isOn("TongTianTa"));
    seconds(130);
    EXPECT_TRUE(RedDot::isOn("TongTianTa")) << "he has found something";
    open(0);
    picture("mine_goods");
    tap("meiriguaji_kg/btn_pq");
    until("the ore is his", [&] { return bag.count(210200130) == 2; });
    int32_t from = MapUtil::here();  // his tasks have led him on meanwhile
    tap("meiriguaji_kg/btn_gm");
    waitForScene(Map_WKTTT);
    seconds(1);
    EXPECT_TRUE(isShown("PKdaojishi"));
    picture("mine_tower");
    winFloor();
    seconds(1);
    picture("mine_cleared");
    tap("tongtianta_guoguan/but_1");
    seconds(2);
    DialogManager::current().closeAll();  // he is a VIP by now
    until("the second floor begins", [&] { return text("renwuyindao_tttwk/dqcengshu") == "冰封矿洞"; });
    EXPECT_EQ(text("xiaoditu/mapname_lab"), "冰封矿洞");

    // A lost line takes along that this one is cleared; then that the next one has begun.
    expectLog("连接错误");
    server->held = {mineTowerCleared, climbMineTower};
    killAll(*role);
    seconds(1);
    role->gate->drop();
    until("he sees the third floor", [&] { return text("renwuyindao_tttwk/dqcengshu") == "硫磺裂隙"; });
    server->held = {climbMineTower};
    winFloor();
    tap("tongtianta_guoguan/but_1");
    seconds(1);
    role->gate->drop();
    server->held.clear();
    until("he sees the fourth floor", [&] { return text("renwuyindao_tttwk/dqcengshu") == "熔岩矿坑"; });

    tap("renwuyindao_tttwk/but_tuichu");
    waitForScene(from);
    open(0);
    EXPECT_EQ(text("meiriguaji_kg/lab_lvl"), "4级");
    tap("tongtianta_di/btn_liangong");
    seconds(1);
    picture("tower_training");
}

TEST_F(TowerPlayed, AcrossServersOneIsRankedByHisFloor) {
    role = &enterGrown(30);
    open(3);
    picture("abroad");
    auto climbTwoFloors = [&](const char* brought) {
        session<MapData>().dangguan = 20;
        seconds(.5);  // the top of the first tower leads here
        tap("kuafutongtianta/but_start");
        waitForScene(MAP_KFTONGTIAN);
        seconds(1);
        picture("abroad_floor");
        winFloor("kuafuttt_guoguan");
        tap("kuafuttt_guoguan/but_1");
        seconds(2);
        winFloor("kuafuttt_guoguan");
        EXPECT_TRUE(isSaid(the("kuafuttt_guoguan"), brought));
        tap("kuafuttt_guoguan/but_2");
        waitForScene(MAP_VILLAGE);
        seconds(1);
        EXPECT_FALSE(isShown("PKdaojishi")) << "the floor's clock has ended with it";
        open(3);
    };
    climbTwoFloors("40000");
    passDays(1);
    climbTwoFloors("18000");  // not for the first time
    EXPECT_EQ(text("kuafutongtianta/clip_cs1"), "第3层");
    tap("kuafutongtianta/btn_ttt");
    seconds(1);
    picture("abroad_ranking");
    EXPECT_EQ(text("kuafutttpaiming/wodepaiming1"), "1");

    stop();
    passDays(1);
    enterGame();
    role->get<demo::Bag>().give(1, 1000, Came::Reward);
    int64_t coins = role->get<demo::Bag>().count(4);
    open(3);
    session<MapData>().dangguan = 20;
    seconds(.5);
    tap("kuafutongtianta/but_yjsd");
    tap("querenyjtg/but_huodong");
    until("what he has cleared is swept", [&] { return role->get<demo::Bag>().count(4) > coins; });
}

}  // namespace
