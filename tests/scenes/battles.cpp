#include "Bag.h"
#include "base/lists.h"
#include "Battle.h"
#include "combat/HookDataControl.h"
#include "Drop.h"
#include "Fighter.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/Battlefield.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "Mailbox.h"
#include "Meeting.h"
#include "Play.h"
#include "Scene.h"
#include "screens/hooks.h"
#include "script/session.h"
#include "velm/Taps.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"
#include "world/replication/events.h"
#include "world/replication/messages.h"

namespace {

struct Square : Play {
    demo::Role* role = nullptr;

    demo::Player& player() { return role->get<demo::Player>(); }
    // Walks up to somebody who leads to a far place, and goes there.
    void goThrough(int32_t herald, int32_t scene) {
        const Value& place = MapUtil::getScene()["npc"][herald];
        player().scene->place(player(), player().scene->openNear({place.i("posX"), place.i("posY") + 1}));
        seconds(1);
        Hooks::checkNpc(herald);
        waitFor("npc_tongdi/btn_jinru");
        seconds(.5);
        picture("square_" + std::to_string(scene));
        tap("npc_tongdi/btn_jinru");
        waitForScene(scene);
        waitForEnd("npc_tongdi");
    }
    void enterSquare(int32_t level) {
        role = &enterGrown(level);
        player().travel(MAP_SQUARE, {29, 26});
        waitForScene(MAP_SQUARE);
    }
    // The one letter of whom it is over for.
    void expectReward(const std::string& from) {
        const auto& letters = role->get<demo::Mailbox>().letters;
        ASSERT_FALSE(letters.empty());
        EXPECT_EQ(letters.back().title, from);
        EXPECT_FALSE(letters.back().items.empty());
    }
};

struct Battles : Square {
    void join(int32_t herald, int32_t scene) {
        arrive(herald, scene);
        waitForFight();
    }
    void arrive(int32_t herald, int32_t scene) {
        enterSquare(60);
        goThrough(herald, scene);
        seconds(1);
        picture("battle_early" + std::to_string(scene));
    }
    void waitForFight() {
        until(
            "the fight begins", [] { return !session<Battlefield>().phase.type; }, 40);
        seconds(1);
    }
};

TEST_F(Battles, CampsFightForPointsUntilTheLastCountdown) {
    join(800500271, MAP_BENZHEN);
    killAll(*role);
    seconds(1.5);
    EXPECT_EQ(text("renwuyindao_zhenying/lab_zjpaiming"), "1");
    server->advance((session<Battlefield>().left() - 307) * 1000);
    waitFor("zhenyin");
    seconds(.3);
    picture("battle_camps");
    server->advance(290 * 1000);  // and he hears what time it is before the end
    waitFor("xinxitishi");
    seconds(4);
    EXPECT_TRUE(isShown("xinxitishi")) << "he has time to read that it is over";
    EXPECT_NE(text("xinxitishi/zt1").find("赢得了阵营大战"), std::string::npos);
    picture("battle_camps_over");
    waitForScene(MAP_CAMP);
    expectReward("阵营大战");
}

TEST_F(Battles, WhoFellsTheDragonCarriesItsTreasure) {
    join(800500272, MAP_DUOBAO);
    killAll(*role);
    until("he carries it",
          [&] { return text("renwuyindao_duobao/lab_name").find(role->record.nickname) != std::string::npos; });
    seconds(.5);
    picture("battle_treasure");
    server->advance(300 * 1000);
    waitForScene(MAP_CAMP);
    expectReward("夺宝奇兵");
}

TEST_F(Battles, InTheContestWhoFallsIsOut) {
    join(800500273, MAP_ZHENGFENG);
    picture("battle_contest");
    demo::hurt(player(), role->record.hp * 100, demo::Hurt::Plain, player());
    expectReward("水域争锋");  // he is gone when the others have ended it
    waitFor("hd_jiesuan/suiyu2/but_que");
    seconds(.5);
    picture("battle_contest_lost");
    tap("hd_jiesuan/suiyu2/but_que");
    waitForScene(MAP_CAMP);
    EXPECT_GT(role->record.hp, 0);
    EXPECT_EQ(std::ranges::count(role->get<demo::Mailbox>().letters, "水域争锋", &demo::Mailbox::Letter::title), 1);
}

TEST_F(Battles, WhoWasAloneInTheContestHasBeatenNobody) {
    join(800500273, MAP_ZHENGFENG);
    server->advance(180 * 1000);
    waitFor("xinxitishi");
    EXPECT_FALSE(isShown("hd_jiesuan")) << "there is neither a victory nor a defeat";
    expectReward("水域争锋");
}

// Nobody loses at the end what he has fought for, whichever battle it is.
TEST_F(Battles, WhoeverHearsThatOneIsOverPicksUpFirstAndThenReadsHowItHasEnded) {
    constexpr int32_t scroll = 210200102;  // which he doesn't use by himself
    constexpr const char* results[] = {"xinxitishi", "hd_jiesuan", "shalu"};
    role = &enterGrown(60);
    auto reads = [&] { return any(results, [&](const char* window) { return isShown(window); }); };
    for (const demo::Battle::Rules& rules : demo::OnBattle::all()) {
        SCOPED_TRACE(rules.scene);
        if (rules.isOpenAlways) continue;  // it has its own days
        SendEvent(Events::zhenying_join, rules.scene);
        waitForScene(rules.scene);
        until(
            "the fight begins", [] { return !session<Battlefield>().phase.type; }, 130);
        int64_t before = role->get<demo::Bag>().count(scroll);
        server->advance((session<Battlefield>().left() - 1) * 1000);
        Cell near = player().cell();
        Cell beside = player().scene->openNear({near.x + 1, near.y});  // he may have risen anywhere
        demo::dropItems(*player().scene, beside, {demo::dropped(scroll)}, role->record.id);
        until("he reads how it has ended", reads, 60);
        EXPECT_EQ(role->get<demo::Bag>().count(scroll), before + 1);
        waitForScene(MAP_CAMP);
    }
}

struct ContestOfTwo : Meeting {};

TEST_F(ContestOfTwo, WhoStaysAwayHasntOutlastedTheOther) {
    meet();
    second->hear({newBattleRanks, newBattlePhase});
    demo::Role& other = *server->accounts.findRole(id);
    for (demo::Role* each : {&other, &role()}) {
        each->record.lvl = 20;
        ASSERT_TRUE(take(*each, MAP_ZHENGFENG, {40, 23}));
    }
    ask(beReady);
    waitForScene(MAP_ZHENGFENG);
    until("they meet there", [&] { return seen(); });
    until(
        "the fight begins", [] { return !session<Battlefield>().phase.type; }, 40);
    second->gate->close();
    waitFor("hd_jiesuan/shuiyu1/but_que", 30);
    seconds(.5);
    picture("battle_contest_won");
}

TEST_F(Battles, PointsOpenTheNextLevelOfTheSlaughter) {
    join(800500274, MAP_SHALU_MIN);
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = 30801});
    confirm();
    EXPECT_FALSE(session<PlayerRoute>().isGoing()) << "his way ends where he isn't let through";
    tap("renwuyindao_shaluzhanchang/but_jrxc");
    confirm();  // too few points
    EXPECT_EQ(role->record.sceneId, MAP_SHALU_MIN);
    killAll(*role);
    seconds(1.5);
    picture("battle_slaughter");
    server->held = {Events::SHALUTRANSPORT};
    auto door = the("renwuyindao_shaluzhanchang/but_jrxc").self();
    tap("renwuyindao_shaluzhanchang/but_jrxc");
    waitForScene(30801);
    seconds(1);
    EXPECT_FALSE(Taps::isHeld(static_cast<UIBase3D&>(*door))) << "the new place is the answer";
    server->advance(600 * 1000);
    waitFor("shalu");
    seconds(.5);
    picture("battle_slaughter_over");
    EXPECT_TRUE(isSaid(the("shalu"), "60000"));
    tap("shalu/btn_likai");
    waitForScene(MAP_CAMP);
    expectReward("杀戮战场");
}

TEST_F(Battles, WhoHasNoPointsIsPromisedNothingForTheSlaughter) {
    join(800500274, MAP_SHALU_MIN);
    server->advance(600 * 1000);
    waitFor("shalu");
    seconds(.5);
    picture("battle_slaughter_without_points");
    EXPECT_FALSE(isSaid(the("shalu"), "000"));
    EXPECT_EQ(std::ranges::count(role->get<demo::Mailbox>().letters, "杀戮战场", &demo::Mailbox::Letter::title), 0);
}

TEST_F(Battles, DemonsComeInWavesUntilTheirLordFalls) {
    join(800500275, Map_QUNMO);
    role->record.yb = 100;
    role->get<demo::Bag>().give(1, 100);
    picture("battle_raid");
    double before = player().strength()[3];
    tap("renwuyindao_qunmolaixi/but_guwu");
    waitFor("xiaoxi_guwu/btn_qw");
    seconds(.5);
    picture("battle_inspire");
    tap("xiaoxi_guwu/btn_qw");
    until("he is stronger", [&] { return player().strength()[3] > before; });
    for (int wave = 2; wave <= 5; ++wave) {
        server->advance(40 * 1000);
        until("the next wave comes", [&] { return session<Battlefield>().waves.bo == wave; });
    }
    seconds(1);
    picture("battle_raid_lord");
    killAll(*role);
    waitFor("xinxitishi");
    until("the lord has no life left", [&] { return text("renwuyindao_qunmolaixi/lab_shenshu") == "0/20000"; });
    waitForScene(MAP_CAMP);
    expectReward("群魔来袭");
}

TEST_F(Battles, EachWoundOfTheWorldBossIsWorthSomething) {
    constexpr Cell lair{33, 28};
    arrive(800500276, MAP_SHIJIEBOSS);
    until(
        "the fight is about to begin", [] { return session<Battlefield>().left() < 3; }, 40);
    EXPECT_TRUE(fight().isHook() && MapUtil::canReach(avatar().pathPosition, lair, 6)) << "he waits there for the boss";
    fight().stophook();  // only the blow below counts
    waitForFight();
    for (const auto& thing : std::vector(player().scene->things))
        if (auto* boss = thing->as<demo::Monster>()) demo::hurt(*boss, 1001, demo::Hurt::Plain, player());
    until("his wounds are counted", [&] { return text("renwuyindao_shijieBOSS/lab_sh") == "1001"; });
    EXPECT_EQ(text("renwuyindao_shijieBOSS/lab_jy"), "可得经验：500");
    until("he is the first", [&] { return text("renwuyindao_shijieBOSS/lab_zjpaiming") == "1"; });
    picture("battle_worldboss");
    tap("renwuyindao_shijieBOSS/but_tuichu");
    waitForScene(MAP_CAMP);
    SendEvent(Events::zhenying_join, MAP_SHIJIEBOSS);  // nobody has asked: what he has done still counts
    waitForScene(MAP_SHIJIEBOSS);
    until("his wounds are known", [&] { return text("renwuyindao_shijieBOSS/lab_sh") == "1001"; });
    killAll(*role);
    until("it is dead", [&] { return text("renwuyindao_shijieBOSS/lab_time") == "已结束"; });
    seconds(.5);
    picture("battle_worldboss_dead");
    waitFor("xinxitishi");
    EXPECT_TRUE(player().scene->near<demo::Drop>(player().cell(), 30).empty()) << "he has picked up first";
    waitForScene(MAP_CAMP);
    expectReward("世界首领");
    const demo::Mailbox::Letter& forWounds = std::end(role->get<demo::Mailbox>().letters)[-2];
    ASSERT_EQ(forWounds.items.size(), 2U);
    EXPECT_EQ(forWounds.items[0].count, 30000);
}

TEST_F(Battles, BehindMasksSomeSpotsBringMore) {
    join(800500277, MAP_BRAWL);
    tap("renwuyindao_birnalluandou/but_tuichu1");
    seconds(.5);
    picture("battle_brawl_spots");
    killAll(*role);
    seconds(1.5);
    int plain = std::stoi(text("renwuyindao_birnalluandou/lab_jf1"));
    tap("renwuyindao_birnalluandou/list1/item1");
    until(
        "he is on the spot that brings three times as much",
        [&] {
            return player().cell() == Cell{12, 18};
        },
        40);
    demo::Monster& enemy = player().scene->spawn(500930025, player().scene->openNear({12, 19}));
    demo::hurt(enemy, enemy.hp, demo::Hurt::Plain, player());
    int32_t usual = table("robot")[500930025].i("lvl");
    until("it has counted", [&] { return std::stoi(text("renwuyindao_birnalluandou/lab_jf1")) == plain + 3 * usual; });
    picture("battle_brawl");
    server->advance(600 * 1000);
    waitForScene(MAP_CAMP);
    expectReward("孤岛乱斗");
}

TEST_F(Battles, AreJoinedFromTheListOfToday) {
    role = &enterGrown(40);
    open("huoyuedu", 1);
    waitFor("meirihuodong_richang/btn_join");
    picture("battle_list");
    tap("meirihuodong_richang/list/item5");
    EXPECT_EQ(text("meirihuodong_richang/lab_name"), "杀戮战场");
    tap("meirihuodong_richang/btn_join");
    waitForScene(MAP_SHALU_MIN);
    EXPECT_FALSE(isShown("huoyuedu"));
}

struct Domains : Square {};

TEST_F(Domains, TheDivineOneTakesPassesForItsFloors) {
    enterSquare(40);
    goThrough(800500261, MAP_SHENWEI);
    role->get<demo::Bag>().give(210200161, 2);
    seconds(1);
    picture("domain_divine");
    role->get<demo::Bag>().give(210200161);
    killAll(*role);
    auto isTold = [&](const char* state) {
        return text("renwuyindao_shenweiyu/jisha").find(state) != std::string::npos;
    };
    until("its master is down", [&] { return isTold("已被击杀"); });
    until(
        "he is back", [&] { return isTold("已经出现"); }, 70);
    seconds(1);  // the news may be a moment ahead of him
    killAll(*role);
    until("he is down again", [&] { return isTold("已被击杀"); });
    seconds(.5);
    picture("domain_divine_open");
    session<HookDataControl>().startHook();
    tap("renwuyindao_shenweiyu/btn_xiayiceng");
    seconds(.2);
    EXPECT_FALSE(session<HookDataControl>().hooking) << "he gathers first what lies around";
    int64_t passes = role->get<demo::Bag>().count(210200161);
    goThrough(800500281, 11601);
    EXPECT_LT(role->get<demo::Bag>().count(210200161), passes);
}

TEST_F(Domains, TheMasterOfTheTombRisesAgain) {
    enterSquare(40);
    goThrough(800500262, MAP_SHOUREN);
    role->get<demo::Bag>().give(210200163, 4);
    killAll(*role);
    until("one waits for him", [&] { return text("renwuyindao_shourengumu/time").starts_with("00:00:"); });
    seconds(.5);
    picture("domain_tomb");
    EXPECT_EQ(text("renwuyindao_shourengumu/lab_num"), "背包中的技能书：4");
    tap("renwuyindao_shourengumu/but_tuichu");
    waitForScene(MAP_SQUARE);
}

TEST_F(Domains, TheSeaOfStarsBringsMoreInItsSprings) {
    enterSquare(40);
    goThrough(800500264, MAP_XINGCHEN);
    tap("renwuyindao_xingchen/but_tuichu1");
    seconds(.5);
    picture("domain_sea_ways");
    tap("renwuyindao_xingchen/list1/item2");
    until("he bathes in the best one", [&] { return text("renwuyindao_xingchen/lab_dqexp") == "当前位置 8倍"; });
    until("it brings most", [&] { return text("renwuyindao_xingchen/lab_kdsw") == "刚刚获得声望 8"; });
    seconds(.5);
    picture("domain_sea");
}

TEST_F(Domains, JialanAndTheRingLeadToTheirBosses) {
    enterSquare(40);
    goThrough(800500265, 17201);
    seconds(1);
    picture("domain_jialan");
    tap("renwuyindao_jialan/btn_xiayiceng");
    waitForScene(MAP_JIALAN_MAX);
    seconds(1);
    tap("renwuyindao_jialan/but_tuichu");
    waitForScene(MAP_CAMP);
    player().travel(MAP_SQUARE, {29, 26});
    waitForScene(MAP_SQUARE);
    goThrough(800500266, MAP_JIDOUBOSS);
    killAll(*role);
    seconds(1);
    EXPECT_FALSE(isShown("huodong_wancheng")) << "one of them comes once more this evening";
    until("its time is shown",
          [&] { return text("renwuyindao_ludrashendian/list_boss/item0/lab_time1").starts_with("2:"); });
    server->advance(6 * 3'600'000);
    seconds(1);
    killAll(*role);
    seconds(1);
    picture("domain_ring");
    waitFor("huodong_wancheng");  // he takes along first what lies there
    tap("huodong_wancheng/but_que");
    seconds(.5);
    tap("renwuyindao_ludrashendian/but_tuichu");
    waitForScene(MAP_CAMP);
}

TEST_F(Square, TheWayThroughTheMazeIsRemembered) {
    enterSquare(30);
    goThrough(800500267, MAP_MOFANG);
    seconds(1);
    // Some ways lead back; sooner or later he has tried the right one.
    for (int way = 0; MapUtil::here() == MAP_MOFANG; ++way) {
        killAll(*role);
        const Value& cell = table("battle")[MAP_MOFANG]["puzzle_entry"][way % 4];
        SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_MOFANG, .cell = Cell{cell[0].i(), cell[1].i()}});
        until(
            "the way leads somewhere",
            [&] {
                return player().cell() != Cell{cell[0].i(), cell[1].i()} && !avatar().isMoving() &&
                       MapUtil::getPathDistance(player().cell(), {29, 24}) < 3;
            },
            30);
        waitForScene(MapUtil::here());
        seconds(1);
    }
    EXPECT_EQ(MapUtil::here(), 30502);
    EXPECT_EQ(text("renwuyindao_gumumizhen/lab_qu"), "迷阵二层");
    EXPECT_EQ(text("renwuyindao_gumumizhen/lab_bosszt"), "未知");
    picture("tomb_maze");
    player().travel(MAP_MOFANG, {29, 24});
    waitForScene(MAP_MOFANG);
    EXPECT_NE(text("renwuyindao_gumumizhen/lab_bosszt"), "未知");
    tap("renwuyindao_gumumizhen/but_tuichu");
    waitForScene(MAP_CAMP);
}

}  // namespace
