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
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto leaveMazeButton = "renwuyindao_gumumizhen/but_tuichu";
    static constexpr auto mazeExitLabel = "renwuyindao_gumumizhen/lab_bosszt";
    static constexpr auto mazeFloorLabel = "renwuyindao_gumumizhen/lab_qu";
    static constexpr auto enterSceneButton = "npc_tongdi/btn_jinru";
    static constexpr auto heraldWindow = "npc_tongdi";

    demo::Role* role = nullptr;

    demo::Player& player() { return role->get<demo::Player>(); }
    // Puts the player in front of an NPC who leads to another scene, and lets the NPC take him there.
    void goThrough(int32_t herald, int32_t scene) {
        const Value& place = MapUtil::getScene()["npc"][herald];
        player().scene->place(player(), player().scene->openNear({place.i("posX"), place.i("posY") + 1}));
        seconds(1);
        Hooks::checkNpc(herald);
        waitFor(enterSceneButton);
        seconds(.5);
        picture("square_" + std::to_string(scene));
        tap(enterSceneButton);
        waitForScene(scene);
        waitForEnd(heraldWindow);
    }
    void enterSquare(int32_t level) {
        role = &enterGrown(level);
        player().travel(MAP_SQUARE, {29, 26});
        waitForScene(MAP_SQUARE);
    }
    // Expects that the player's latest letter has the name of this battle as its title, and contains items.
    void expectReward(const std::string& battle) {
        const auto& letters = role->get<demo::Mailbox>().letters;
        ASSERT_FALSE(letters.empty());
        EXPECT_EQ(letters.back().title, battle);
        EXPECT_FALSE(letters.back().items.empty());
    }
};

struct Battles : Square {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto resultWindow = "hd_jiesuan";
    static constexpr auto closeVictoryButton = "hd_jiesuan/shuiyu1/but_que";
    static constexpr auto closeDefeatButton = "hd_jiesuan/suiyu2/but_que";
    static constexpr auto activitiesWindow = "huoyuedu";
    static constexpr auto joinBattleButton = "meirihuodong_richang/btn_join";
    static constexpr auto battleNameLabel = "meirihuodong_richang/lab_name";
    static constexpr auto sixthBattle = "meirihuodong_richang/list/item5";
    static constexpr auto brawlSpotsButton = "renwuyindao_birnalluandou/but_tuichu1";
    static constexpr auto brawlPointsLabel = "renwuyindao_birnalluandou/lab_jf1";
    static constexpr auto secondBrawlSpot = "renwuyindao_birnalluandou/list1/item1";
    static constexpr auto treasureCarrierLabel = "renwuyindao_duobao/lab_name";
    static constexpr auto inspireButton = "renwuyindao_qunmolaixi/but_guwu";
    static constexpr auto demonLordLifeLabel = "renwuyindao_qunmolaixi/lab_shenshu";
    static constexpr auto nextSlaughterLevelButton = "renwuyindao_shaluzhanchang/but_jrxc";
    static constexpr auto leaveWorldBossButton = "renwuyindao_shijieBOSS/but_tuichu";
    static constexpr auto worldBossExpLabel = "renwuyindao_shijieBOSS/lab_jy";
    static constexpr auto worldBossDamageLabel = "renwuyindao_shijieBOSS/lab_sh";
    static constexpr auto worldBossTimeLabel = "renwuyindao_shijieBOSS/lab_time";
    static constexpr auto worldBossRankLabel = "renwuyindao_shijieBOSS/lab_zjpaiming";
    static constexpr auto campRankLabel = "renwuyindao_zhenying/lab_zjpaiming";
    static constexpr auto slaughterResultWindow = "shalu";
    static constexpr auto leaveSlaughterButton = "shalu/btn_likai";
    static constexpr auto buyInspirationButton = "xiaoxi_guwu/btn_qw";
    static constexpr auto messageLabel = "xinxitishi/zt1";
    static constexpr auto countdown = "zhenyin";

    // The NPCs who lead to the battles
    static constexpr int32_t campsHerald = 800500271, treasureHerald = 800500272, contestHerald = 800500273,
                             slaughterHerald = 800500274, demonsHerald = 800500275, worldBossHerald = 800500276,
                             brawlHerald = 800500277;

    // Enters a battle, and waits until the fight begins.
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
    int lettersFrom(const std::string& battle) {
        const auto& letters = role->get<demo::Mailbox>().letters;
        return static_cast<int>(std::ranges::count(letters, battle, &demo::Mailbox::Letter::title));
    }
    // Moves the server's clock to this number of seconds before the end of the battle.
    void goToEnd(int32_t secondsLeft) { server->advance((session<Battlefield>().left() - secondsLeft) * 1000); }
    void waitForFight() {
        until(
            "the fight begins", [] { return !session<Battlefield>().phase.type; }, 40);
        seconds(1);
    }
};

TEST_F(Battles, TheCampWithTheMostPointsWins) {
    join(campsHerald, MAP_BENZHEN);
    killAll(*role);
    seconds(1.5);
    EXPECT_EQ(text(campRankLabel), "1");
    goToEnd(307);  // seven seconds later the countdown of the last five minutes begins
    waitFor(countdown);
    seconds(.3);
    picture("battle_camps");
    server->advance(290 * 1000);  // to the last seconds of the battle
    waitFor(messageWindow);
    seconds(4);
    EXPECT_TRUE(isShown(messageWindow)) << "the player has time to read that the battle is over";
    EXPECT_NE(text(messageLabel).find("赢得了阵营大战"), std::string::npos);
    picture("battle_camps_over");
    waitForScene(MAP_CAMP);
    expectReward("阵营大战");
}

TEST_F(Battles, ThePlayerWhoKillsTheDragonCarriesItsTreasure) {
    join(treasureHerald, MAP_DUOBAO);
    killAll(*role);
    until("the guide names the player as the carrier",
          [&] { return text(treasureCarrierLabel).find(role->record.nickname) != std::string::npos; });
    seconds(.5);
    picture("battle_treasure");
    server->advance(300 * 1000);
    waitForScene(MAP_CAMP);
    expectReward("夺宝奇兵");
}

TEST_F(Battles, APlayerWhoDiesIsOutOfTheContest) {
    join(contestHerald, MAP_ZHENGFENG);
    picture("battle_contest");
    demo::hurt(player(), role->record.hp * 100, demo::Hurt::Plain, player());
    expectReward("水域争锋");  // at once, because the player may leave before the contest ends
    waitFor(closeDefeatButton);
    seconds(.5);
    picture("battle_contest_lost");
    tap(closeDefeatButton);
    waitForScene(MAP_CAMP);
    EXPECT_GT(role->record.hp, 0);
    EXPECT_EQ(lettersFrom("水域争锋"), 1);
}

TEST_F(Battles, APlayerWhoWasAloneInTheContestHasNeitherWonNorLost) {
    join(contestHerald, MAP_ZHENGFENG);
    server->advance(180 * 1000);
    waitFor(messageWindow);
    EXPECT_FALSE(isShown(resultWindow)) << "there is neither a victory nor a defeat";
    expectReward("水域争锋");
}

// One second before the end of each battle an item drops beside the player. He must still get it.
TEST_F(Battles, AtTheEndOfEachBattleItsLootIsPickedUpBeforeTheResultIsShown) {
    constexpr int32_t scroll = 210200102;  // an item that the client doesn't use automatically
    constexpr const char* results[] = {messageWindow, resultWindow, slaughterResultWindow};
    role = &enterGrown(60);
    auto isResultShown = [&] { return any(results, [&](const char* window) { return isShown(window); }); };
    for (const demo::Battle::Rules& rules : demo::OnBattle::all()) {
        SCOPED_TRACE(rules.scene);
        if (rules.isOpenAlways) continue;  // this battle doesn't end today
        askForBattle(rules.scene);
        waitForScene(rules.scene);
        until(
            "the fight begins", [] { return !session<Battlefield>().phase.type; }, 130);
        int64_t before = role->get<demo::Bag>().count(scroll);
        goToEnd(1);
        Cell own = player().cell();
        Cell beside = player().scene->openNear({own.x + 1, own.y});
        demo::dropItems(*player().scene, beside, {demo::dropped(scroll)}, role->record.id);
        until("the result is shown", isResultShown, 60);
        EXPECT_EQ(role->get<demo::Bag>().count(scroll), before + 1);
        waitForScene(MAP_CAMP);
    }
}

struct ContestOfTwo : Meeting {};

TEST_F(ContestOfTwo, APlayerWhoLosesHisConnectionLosesTheContest) {
    meet();
    second->hear({newBattleRanks, newBattlePhase});

    // Both players enter the contest, and the second one loses his connection during the fight.
    demo::Role& other = *server->accounts.findRole(id);
    for (demo::Role* each : {&other, &role()}) {
        each->record.lvl = 20;
        ASSERT_TRUE(take(*each, MAP_ZHENGFENG, {40, 23}));
    }
    ask(beReady);
    waitForScene(MAP_ZHENGFENG);
    until("the players see each other", [&] { return seen(); });
    until(
        "the fight begins", [] { return !session<Battlefield>().phase.type; }, 40);
    second->gate->close();
    waitFor(Battles::closeVictoryButton, 30);
    seconds(.5);
    picture("battle_contest_won");
}

// The battle of slaughter has several levels, each in a scene of its own. A player needs points to enter the next
// level.
TEST_F(Battles, PointsOpenTheNextLevelOfTheSlaughter) {
    join(slaughterHerald, MAP_SHALU_MIN);
    constexpr int32_t nextLevel = MAP_SHALU_MIN + 1;

    // Without points the player can enter the next level neither on foot nor with the button.
    walkTo(nextLevel);
    confirm();
    EXPECT_FALSE(session<PlayerRoute>().isGoing()) << "without points the player can't walk there";
    tap(nextSlaughterLevelButton);
    confirm();  // closes the message that the player has too few points
    EXPECT_EQ(role->record.sceneId, MAP_SHALU_MIN);

    // The killed monsters bring enough points, and the button takes the player to the next level.
    killAll(*role);
    seconds(1.5);
    picture("battle_slaughter");
    server->held = {Events::SHALUTRANSPORT};  // the server doesn't send this answer
    auto button = the(nextSlaughterLevelButton).self();
    tap(nextSlaughterLevelButton);
    waitForScene(nextLevel);
    seconds(1);
    EXPECT_FALSE(Taps::isHeld(static_cast<UIBase3D&>(*button)))
        << "the button can be used again in the new scene, although the server hasn't answered";
    server->advance(600 * 1000);  // to the end of the battle
    waitFor(slaughterResultWindow);
    seconds(.5);
    picture("battle_slaughter_over");
    EXPECT_TRUE(isSaid(the(slaughterResultWindow), "60000")) << "the reward for the first place is 60000 coins";
    tap(leaveSlaughterButton);
    waitForScene(MAP_CAMP);
    expectReward("杀戮战场");
}

TEST_F(Battles, WithoutPointsTheSlaughterBringsNoReward) {
    join(slaughterHerald, MAP_SHALU_MIN);
    server->advance(600 * 1000);  // to the end of the battle
    waitFor(slaughterResultWindow);
    seconds(.5);
    picture("battle_slaughter_without_points");
    EXPECT_FALSE(isSaid(the(slaughterResultWindow), "000")) << "each reward would be some thousand coins";
    EXPECT_EQ(lettersFrom("杀戮战场"), 0);
}

// The player buys an inspiration, which makes him stronger, and kills the demons' lord after the fifth wave.
TEST_F(Battles, DemonsComeInWavesUntilTheirLordFalls) {
    join(demonsHerald, Map_QUNMO);

    // The player buys the inspiration.
    role->record.yb = 100;
    role->get<demo::Bag>().give(ingot, 100);
    picture("battle_raid");
    constexpr size_t attack = 3;  // the index of the attribute
    double before = player().strength()[attack];
    tap(inspireButton);
    waitFor(buyInspirationButton);
    seconds(.5);
    picture("battle_inspire");
    tap(buyInspirationButton);
    until("the player is stronger", [&] { return player().strength()[attack] > before; });

    // The next waves come, and the lord with the last one.
    for (int wave = 2; wave <= 5; ++wave) {
        server->advance(40 * 1000);
        until("the next wave comes", [&] { return session<Battlefield>().waves.bo == wave; });
    }
    seconds(1);
    picture("battle_raid_lord");
    killAll(*role);
    waitFor(messageWindow);
    until("the lord has no life left", [&] { return text(demonLordLifeLabel) == "0/20000"; });
    waitForScene(MAP_CAMP);
    expectReward("群魔来袭");
}

TEST_F(Battles, DamageToTheWorldBossBringsExperience) {
    constexpr Cell lair{33, 28};
    arrive(worldBossHerald, MAP_SHIJIEBOSS);
    until(
        "the fight is about to begin", [] { return session<Battlefield>().left() < 3; }, 40);
    EXPECT_TRUE(isAutoFighting() && MapUtil::canReach(avatar().pathPosition, lair, 6))
        << "automatic fighting waits near the place where the boss will appear";
    stopAutoFight();  // only the damage below shall count
    waitForFight();
    for (const auto& thing : std::vector(player().scene->things))
        if (auto* boss = thing->as<demo::Monster>()) demo::hurt(*boss, 1001, demo::Hurt::Plain, player());
    until("the guide shows the damage", [&] { return text(worldBossDamageLabel) == "1001"; });
    EXPECT_EQ(text(worldBossExpLabel), "可得经验：500") << "each point of damage brings half a point of experience";
    until("the player has the first rank", [&] { return text(worldBossRankLabel) == "1"; });
    picture("battle_worldboss");
    tap(leaveWorldBossButton);
    waitForScene(MAP_CAMP);

    // When the player comes back, his damage still counts.
    askForBattle(MAP_SHIJIEBOSS);
    waitForScene(MAP_SHIJIEBOSS);
    until("the guide shows the damage from before", [&] { return text(worldBossDamageLabel) == "1001"; });
    killAll(*role);
    until("the guide says that the boss is dead", [&] { return text(worldBossTimeLabel) == "已结束"; });
    seconds(.5);
    picture("battle_worldboss_dead");
    waitFor(messageWindow);
    EXPECT_TRUE(player().scene->near<demo::Drop>(player().cell(), 30).empty())
        << "the loot is picked up before the player leaves";
    waitForScene(MAP_CAMP);
    expectReward("世界首领");
    const demo::Mailbox::Letter& forDamage = std::end(role->get<demo::Mailbox>().letters)[-2];
    ASSERT_EQ(forDamage.items.size(), 2U);
    EXPECT_EQ(forDamage.items[0].count, 30000);
}

TEST_F(Battles, SomeSpotsOfTheBrawlBringMorePoints) {
    join(brawlHerald, MAP_BRAWL);
    tap(brawlSpotsButton);
    seconds(.5);
    picture("battle_brawl_spots");
    killAll(*role);
    seconds(1.5);
    int pointsBefore = std::stoi(text(brawlPointsLabel));
    tap(secondBrawlSpot);
    until(
        "the player has walked to the spot that brings three times as many points",
        [&] {
            return player().cell() == Cell{12, 18};
        },
        40);
    constexpr int32_t guardian = 500930025;
    demo::Monster& enemy = player().scene->spawn(guardian, player().scene->openNear({12, 19}));
    demo::hurt(enemy, enemy.hp, demo::Hurt::Plain, player());
    int32_t usualPoints = table("robot")[guardian].i("lvl");
    until("the enemy has brought three times the usual points",
          [&] { return std::stoi(text(brawlPointsLabel)) == pointsBefore + 3 * usualPoints; });
    picture("battle_brawl");
    server->advance(600 * 1000);
    waitForScene(MAP_CAMP);
    expectReward("孤岛乱斗");
}

TEST_F(Battles, CanBeJoinedFromTheListOfActivities) {
    role = &enterGrown(40);
    open(activitiesWindow, 1);
    waitFor(joinBattleButton);
    picture("battle_list");
    tap(sixthBattle);
    EXPECT_EQ(text(battleNameLabel), "杀戮战场");
    tap(joinBattleButton);
    waitForScene(MAP_SHALU_MIN);
    EXPECT_FALSE(isShown(activitiesWindow));
}

struct Domains : Square {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto allBossesDeadWindow = "huodong_wancheng";
    static constexpr auto closeAllBossesDeadButton = "huodong_wancheng/but_que";
    static constexpr auto nextHallButton = "renwuyindao_jialan/btn_xiayiceng";
    static constexpr auto leaveJialanButton = "renwuyindao_jialan/but_tuichu";
    static constexpr auto leaveRingButton = "renwuyindao_ludrashendian/but_tuichu";
    static constexpr auto firstRingBossTime = "renwuyindao_ludrashendian/list_boss/item0/lab_time1";
    static constexpr auto nextFloorButton = "renwuyindao_shenweiyu/btn_xiayiceng";
    static constexpr auto domainBossLabel = "renwuyindao_shenweiyu/jisha";
    static constexpr auto leaveTombButton = "renwuyindao_shourengumu/but_tuichu";
    static constexpr auto tombBooksLabel = "renwuyindao_shourengumu/lab_num";
    static constexpr auto tombBossTime = "renwuyindao_shourengumu/time";
    static constexpr auto springsButton = "renwuyindao_xingchen/but_tuichu1";
    static constexpr auto springFactorLabel = "renwuyindao_xingchen/lab_dqexp";
    static constexpr auto gainedPrestigeLabel = "renwuyindao_xingchen/lab_kdsw";
    static constexpr auto thirdSpring = "renwuyindao_xingchen/list1/item2";
};

TEST_F(Domains, TheNextFloorOfTheDivineDomainCostsPasses) {
    constexpr int32_t pass = 210200161, herald = 800500261, gatekeeper = 800500281, secondFloor = MAP_SHENWEI + 1;
    enterSquare(40);
    goThrough(herald, MAP_SHENWEI);
    role->get<demo::Bag>().give(pass, 2);
    seconds(1);
    picture("domain_divine");
    role->get<demo::Bag>().give(pass);
    killAll(*role);

    // The guide beside the scene tells when the boss is dead, and when he has come back.
    auto isBossState = [&](const char* state) { return text(domainBossLabel).find(state) != std::string::npos; };
    until("the boss is dead", [&] { return isBossState("已被击杀"); });
    until(
        "the boss has come back", [&] { return isBossState("已经出现"); }, 70);
    seconds(1);  // the guide may know of the boss a moment before he appears
    killAll(*role);
    until("the boss is dead again", [&] { return isBossState("已被击杀"); });
    seconds(.5);
    picture("domain_divine_open");

    // The gatekeeper takes passes for the way to the next floor.
    startAutoFight();
    tap(nextFloorButton);
    seconds(.2);
    EXPECT_FALSE(session<HookDataControl>().hooking) << "the player picks up the loot before he leaves";
    int64_t passes = role->get<demo::Bag>().count(pass);
    goThrough(gatekeeper, secondFloor);
    EXPECT_LT(role->get<demo::Bag>().count(pass), passes);
}

TEST_F(Domains, TheGuideOfTheTombTellsWhenItsBossComesBack) {
    constexpr int32_t herald = 800500262, skillBook = 210200163;
    enterSquare(40);
    goThrough(herald, MAP_SHOUREN);
    role->get<demo::Bag>().give(skillBook, 4);
    killAll(*role);
    until("the guide shows the time until the boss comes back",
          [&] { return text(tombBossTime).starts_with("00:00:"); });
    seconds(.5);
    picture("domain_tomb");
    EXPECT_EQ(text(tombBooksLabel), "背包中的技能书：4");  // "skill books in the bag: 4"
    tap(leaveTombButton);
    waitForScene(MAP_SQUARE);
}

TEST_F(Domains, BathingInASpringOfTheSeaOfStarsBringsMorePrestige) {
    enterSquare(40);
    constexpr int32_t herald = 800500264;
    goThrough(herald, MAP_XINGCHEN);
    tap(springsButton);
    seconds(.5);
    picture("domain_sea_ways");
    tap(thirdSpring);
    until("the player is in the best spring", [&] { return text(springFactorLabel) == "当前位置 8倍"; });
    until("the spring brings eight times the usual prestige",
          [&] { return text(gainedPrestigeLabel) == "刚刚获得声望 8"; });
    seconds(.5);
    picture("domain_sea");
}

TEST_F(Domains, JialanAndTheRingOfBossesAreEnteredFromTheSquare) {
    constexpr int32_t jialanHerald = 800500265, ringHerald = 800500266, firstHall = MAP_JIALAN + 1;
    enterSquare(40);
    goThrough(jialanHerald, firstHall);
    seconds(1);
    picture("domain_jialan");
    tap(nextHallButton);
    waitForScene(MAP_JIALAN_MAX);
    seconds(1);
    tap(leaveJialanButton);
    waitForScene(MAP_CAMP);
    player().travel(MAP_SQUARE, {29, 26});
    waitForScene(MAP_SQUARE);

    // The bosses of the ring come back once more in the evening.
    goThrough(ringHerald, MAP_JIDOUBOSS);
    killAll(*role);
    seconds(1);
    EXPECT_FALSE(isShown(allBossesDeadWindow)) << "one of the bosses comes once more this evening";
    until("the guide shows when this boss comes", [&] { return text(firstRingBossTime).starts_with("2:"); });
    server->advance(6 * 3'600'000);
    seconds(1);
    killAll(*role);
    seconds(1);
    picture("domain_ring");
    waitFor(allBossesDeadWindow);  // after the player has picked up the loot
    tap(closeAllBossesDeadButton);
    seconds(.5);
    tap(leaveRingButton);
    waitForScene(MAP_CAMP);
}

TEST_F(Square, TheMazeLeadsToItsNextFloorByOneOfFourWays) {
    enterSquare(30);
    constexpr int32_t herald = 800500267, secondFloor = MAP_MOFANG + 1;

    goThrough(herald, MAP_MOFANG);
    seconds(1);
    // The player tries one way after the other. The wrong ways lead back to the entrance.
    for (int way = 0; MapUtil::here() == MAP_MOFANG; ++way) {
        killAll(*role);
        const Value& entry = table("battle")[MAP_MOFANG]["puzzle_entry"][way % 4];
        const Cell cell{entry[0].i(), entry[1].i()};
        walkTo(MAP_MOFANG, cell);
        until(
            "the way leads somewhere",
            [&] {
                bool isAtEntrance = MapUtil::getPathDistance(player().cell(), {29, 24}) < 3;
                return player().cell() != cell && !avatar().isMoving() && isAtEntrance;
            },
            30);
        waitForScene(MapUtil::here());
        seconds(1);
    }
    EXPECT_EQ(MapUtil::here(), secondFloor);
    EXPECT_EQ(text(mazeFloorLabel), "迷阵二层");  // "second floor of the maze"
    EXPECT_EQ(text(mazeExitLabel), "未知");       // "unknown"
    picture("tomb_maze");
    player().travel(MAP_MOFANG, {29, 24});
    waitForScene(MAP_MOFANG);
    EXPECT_NE(text(mazeExitLabel), "未知") << "the guide remembers the way that has led to the second floor";
    tap(leaveMazeButton);
    waitForScene(MAP_CAMP);
}

}  // namespace
