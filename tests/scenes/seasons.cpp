#include "Bag.h"
#include "combat/StateMap.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/crossserver/season/messages.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "features/dungeons/team/messages.h"
#include "features/social/mail/messages.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/ShopVo.h"
#include "gamedata/Strength.h"
#include "gamedata/UserData.h"
#include "Mailbox.h"
#include "Meeting.h"
#include "net/ConnectionManager.h"
#include "OnOrder.h"
#include "screens/hooks.h"
#include "script/Script.h"
#include "velm/Button.h"
#include "world/player/Fight.h"
#include "world/replication/messages.h"

namespace {

// The season of a month (赛季): players sign up, fight for points, and the best ones meet in a knockout.
struct Season : Play {
    // Components of the windows that the tests use
    static constexpr auto siegeWindow = "sangshi";
    static constexpr auto seasonKey = "saiji";
    static constexpr auto signUpButton = "saiji_di/saiji/btn_bm";
    static constexpr auto secondDivision = "saiji_di/saiji/saijidi_2";
    static constexpr auto secondDivisionMark = "saiji_di/saiji/xuanzhong2";
    static constexpr auto seasonRewardsButton = "saiji_di/saiji/btn_jl";
    static constexpr auto enterCampButton = "saiji_di/saiji/btn_jr";
    static constexpr auto seasonWindow = "saiji_di";
    static constexpr auto rankingTab = "saiji_di/btn_paihang";
    static constexpr auto rulesTab = "saiji_di/btn_gz";
    static constexpr auto constellationWindow = "xingchen1";
    static constexpr auto closeConstellationsButton = "xingchen1/close";
    static constexpr auto campPanel = "renwuyindao_saiji";
    static constexpr auto findMatchButton = "renwuyindao_saiji/but_tuichu1";
    static constexpr auto leaveCampButton = "renwuyindao_saiji/but_tuichu";
    static constexpr auto campRanking = "renwuyindao_saiji_list";
    static constexpr auto findDuelButton = "kuafurongyao_1v1/btn_pp";
    static constexpr auto matchClock = "renwuyindao_rongyao/lab_time";
    static constexpr auto matchResult = "saiji_jiesuan";
    static constexpr auto winsLabel = "saiji_jiesuan/clip_cc2";
    static constexpr auto closeResultButton = "saiji_jiesuan/btn_zidong";
    static constexpr auto seasonMoneyLabel = "saiji_shangcheng/lab_paiming";
    static constexpr auto firstSeasonOffer = "saiji_shangcheng/list_shang/item0/btn_queren";
    static constexpr auto ownRankingButton = "saiji_paihang1/btn_pm";
    static constexpr auto championLabel = "saiji_paihang1/lab_name1";
    static constexpr auto semifinalistLabel = "saiji_duizhen/view3_1/lab_name";
    static constexpr auto firstFinalistLabel = "saiji_duizhenjuesai/var_1/lab_name";
    static constexpr auto secondFinalistLabel = "saiji_duizhenjuesai/var_2/lab_name";
    static constexpr auto flowerCountInput = "saiji_duizhenjuesai/var_1/text_money";
    static constexpr auto giveFlowersButton = "saiji_duizhenjuesai/var_1/but_qd";
    static constexpr auto moreFlowersButton = "saiji_duizhenjuesai/var_1/btn_jiahao1";
    static constexpr auto givenFlowersLabel = "saiji_duizhenjuesai/var_1/lab_gj1";
    static constexpr auto flowersTab = "saiji_duizhenjuesai/btn_jl";
    static constexpr auto betsTab = "saiji_duizhenjuesai/btn_bm";
    static constexpr auto betInput = "saiji_duizhenjuesai/var_1/text_number";
    static constexpr auto betButton = "saiji_duizhenjuesai/var_1/btn_xiazhu";
    static constexpr auto raiseBetButton = "saiji_duizhenjuesai/var_1/btn_jiahao";
    static constexpr auto challengeWindow = "saiji_queren";
    static constexpr auto challengeLabel = "saiji_queren/text";
    static constexpr auto laterButton = "saiji_queren/but_goumai";
    static constexpr auto acceptChallengeButton = "saiji_queren/but_shiyong";
    static constexpr auto challengeIcon = "btn_sj";
    static constexpr auto largestNumberButton = "goumai/btn_zuidashuliang";
    static constexpr auto numberInput = "goumai/text_num";

    static constexpr int64_t minute = 60'000, hour = 60 * minute, day = 24 * hour;  // in milliseconds
    static constexpr int64_t firstStart = 1800000000000;                  // the server's time when a test begins
    static constexpr int64_t firstKnockoutEvening = 10 * day + 4 * hour;  // after the first start
    static constexpr int32_t flower = 210200150;                          // players give flowers to finalists

    void open(int tab = 0) {
        Play::open(seasonKey, tab);
        waitFor(seasonWindow);
    }
    void signUp() {
        tap(signUpButton);
        confirm();
        until("the player has signed up", [&] { return the<Button>(signUpButton).label() == "已报名"; });
    }
    // The player reaches the next level, which updates the open window.
    void raiseLevel(demo::Role& role) {
        demo::OnOrder::all().at("level")(role, {role.record.lvl + 1});
        seconds(1);
    }
};

TEST_F(Season, APlayerWhoHasSignedUpFightsForPointsAndBuysWithSeasonMoney) {
    demo::Role& role = enterGrown(30);
    enterAt(20, 5);
    open();
    picture("season");
    tap(secondDivision);
    raiseLevel(role);
    EXPECT_TRUE(isShown(secondDivisionMark)) << "the chosen division stays chosen";
    signUp();
    tap(seasonRewardsButton);
    seconds(.5);
    picture("season_awards");
    tap(seasonRewardsButton);

    // The player goes to the camp of the season, in which he finds an opponent.
    tap(enterCampButton);
    waitForScene(MAP_SEASON_CAMP);
    waitFor(constellationWindow);  // the camp opens the window of the constellations
    tap(closeConstellationsButton);
    waitFor(campPanel);
    seconds(1);
    picture("season_camp");
    tap(findMatchButton);
    Play::open(siegeWindow, 1);
    EXPECT_EQ(the<Button>(findDuelButton).label(), "开始匹配")
        << "the player doesn't wait for a duel outside the season";
    waitForScene(Map_Saiji);
    seconds(12);
    picture("season_match");
    until("the time of the match is shown", [&] { return text(matchClock).starts_with("00:02:"); });
    role.record.hp = 1;
    killAll(role);
    waitFor(matchResult);
    EXPECT_EQ(role.record.hp, role.record.maxhp) << "the player has full life for the next match";
    seconds(.5);
    picture("season_won");
    EXPECT_EQ(text(winsLabel), "1");
    tap(closeResultButton);
    waitForScene(MAP_SEASON_CAMP);
    waitFor(campRanking);

    // Nobody wins the second match before its time is over.
    tap(findMatchButton);
    waitForScene(Map_Saiji);
    server->advance(200'000);  // in milliseconds
    waitFor(matchResult);
    tap(closeResultButton);
    waitForScene(MAP_SEASON_CAMP);
    until("the list of matches calls it a draw", [&] { return isSaid(the(campPanel), "平局"); });
    picture("season_results");
    tap(leaveCampButton);
    waitForScene(MAP_CAMP);

    // In the season's shop the player pays 200 of his 800 coins.
    open(3);
    picture("season_shop");
    EXPECT_EQ(text(seasonMoneyLabel), "800");
    tap(firstSeasonOffer);
    tap(buyButton);
    confirm();
    until("the player has paid", [&] { return text(seasonMoneyLabel) == "600"; });
    closeNotices();
    tap(rankingTab);
    seconds(.5);
    tap(ownRankingButton);
    seconds(.5);
    picture("season_ranking");
    tap(rulesTab);
    seconds(.5);
    picture("season_rules");
}

TEST_F(Season, PlayersGiveFlowersToTheFinalistsAndBetOnThem) {
    enterGrown(30);
    // Enters the game this number of days after the first start of the server, and opens the season's window.
    auto reopen = [&](int64_t days, int tab) {
        stop();
        server->advance(firstStart + days * day - server->now());
        enterGame();
        open(tab);
    };
    reopen(11, 1);

    // During the knockout the winner of a match moves to the next column.
    auto fighterAt = [&](const std::string& place) { return text("saiji_duizhen/" + place + "/lab_name"); };
    EXPECT_TRUE(fighterAt("view2_1") == fighterAt("view1_1") || fighterAt("view2_1") == fighterAt("view1_2"));
    EXPECT_EQ(text(semifinalistLabel), "4强");  // "one of the last four": not yet known
    picture("season_bracket");

    // Before the final the player gives a finalist his only flower.
    reopen(13, 1);
    demo::Role& role = Play::role();
    role.get<demo::Bag>().give(flower, 1);
    seconds(.5);
    picture("season_final");
    const std::string finalists[] = {text(firstFinalistLabel), text(secondFinalistLabel)};
    tap(flowerCountInput);
    tap(giveFlowersButton);  // the number is still 0, so nothing is given
    seconds(.5);
    EXPECT_EQ(role.get<demo::Bag>().count(flower), 1);
    tap(moreFlowersButton);
    tap(giveFlowersButton);
    until("the finalist has the flower", [&] { return text(givenFlowersLabel) == "x 1"; });
    tap(betsTab);
    tap(flowersTab);
    EXPECT_EQ(text(givenFlowersLabel), "x 1");
    EXPECT_EQ(role.get<demo::Bag>().count(flower), 0);

    // The player hasn't enough money for a bet.
    tap(betsTab);
    tap(betInput);
    tap(betButton);  // the bet is still 0, so the client doesn't ask the server
    seconds(2);
    EXPECT_FALSE(isToldOf("赛季币不足"));  // "not enough season money"
    tap(raiseBetButton);
    tap(betButton);
    until("the player is told that he has too little money", [] { return isToldOf("赛季币不足"); });

    // The typed number is kept when the window is updated.
    type(betInput, "1500");
    tap(raiseBetButton);
    std::string finalist = text(firstFinalistLabel);
    raiseLevel(role);
    EXPECT_EQ(text(firstFinalistLabel), finalist);
    EXPECT_EQ(text(betInput), "2500");

    // One of the finalists becomes the champion.
    reopen(14, 2);
    picture("season_champions");
    std::string champion = text(championLabel);
    EXPECT_TRUE(std::ranges::count(finalists, champion)) << champion;
}

TEST_F(Season, FlowersMakeAFinalistStrongerInTheFinal) {
    constexpr int32_t flowers = 99, bonusOfFlowers = 200, blessedState = 202;
    enterGrown(30);
    stop();

    // The player signs up for the season, and comes back on the day of the final.
    server->advance(firstStart - server->now());
    enterGame();
    open();
    signUp();
    stop();
    server->advance(firstStart + 13 * day - server->now());
    enterGame();
    demo::Role& role = Play::role();
    role.get<demo::Bag>().give(flower, flowers);
    ConnectionManager::getConnection().Send(giveSeasonFlowers, role.record.id, flowers);
    until("the player has given the flowers to himself", [&] { return !role.get<demo::Bag>().count(flower); });
    auto bonus = [&] { return role.get<demo::Player>().strength()[Strength::MoreDamage]; };
    auto isBlessed = [&] { return session<StateMap>().own().contains(blessedState); };
    double before = bonus();
    ASSERT_TRUE(take(role, Map_Saiji, {14, 22}));
    until("the player has the blessing of the flowers", isBlessed);
    EXPECT_EQ(bonus(), before + bonusOfFlowers);
    take(role, MAP_CAMP, {34, 31});
    until("the blessing has ended with the final", [&] { return !isBlessed(); });
    EXPECT_EQ(bonus(), before);
}

TEST_F(Season, APlayerWhoIsAwayAtTheEndOfTheSeasonGetsHisRewardByMail) {
    demo::Role& role = enterGrown(30);
    open();
    signUp();
    stop();
    passDays(30);
    enterGame();
    open();
    EXPECT_EQ(the<Button>(signUpButton).label(), "报名") << "the player can sign up for the next season";
    const auto& letters = role.get<demo::Mailbox>().letters;
    EXPECT_EQ(std::ranges::count(letters, "巅峰赛季奖励", &demo::Mailbox::Letter::title), 1);
}

TEST_F(Season, AChallengeThatThePlayerHasPutOffCanBeAcceptedByItsIcon) {
    enterGrown(30);
    open();
    signUp();
    stop();
    server->advance(firstKnockoutEvening);
    enterGame();
    waitFor(challengeWindow);
    seconds(.5);
    picture("season_challenge");
    std::string question = text(challengeLabel);
    tap(laterButton);
    waitForEnd(challengeWindow);
    waitFor(offlineExpWindow);
    tap(claimOfflineExpButton);
    server->advance(hour);
    seconds(1);  // the opponent, whom the server controls, still waits
    tap(challengeIcon);
    waitFor(challengeWindow);
    seconds(.5);
    EXPECT_FALSE(UIopenManager::isOpenModule()) << "the window doesn't cover the game world";
    EXPECT_EQ(text(challengeLabel), question);
    tap(acceptChallengeButton);
    waitForScene(MAP_SEASON_CAMP);
    waitForScene(Map_Saiji);  // the opponent is there
}

TEST_F(Season, APlayerInTheGameIsChallengedWhenAKnockoutEveningBegins) {
    enterGrown(30);
    open();
    signUp();
    stop();
    server->advance(firstKnockoutEvening - minute);
    enterGame();
    waitFor(offlineExpWindow);
    tap(claimOfflineExpButton);
    server->advance(minute);
    waitFor(challengeWindow);
}

TEST_F(Season, APlayerWhoComesBackIntoTheCampIsAskedBeforeHisKnockoutMatch) {
    demo::Role& role = enterGrown(30);
    open();
    signUp();
    stop();
    role.record.sceneId = MAP_SEASON_CAMP;
    server->advance(firstKnockoutEvening);
    for (int login = 1; login <= 2; ++login) {
        SCOPED_TRACE(login);
        enterGame();
        waitFor(challengeWindow);
        tap(laterButton);
        seconds(70);
        EXPECT_EQ(role.record.sceneId, MAP_SEASON_CAMP);
        stop();
    }
}

TEST_F(Season, AMissedMatchDoesntInterruptAFightAndItsResultIsShownAfterwards) {
    demo::Role& role = enterGrown(30);
    startAutoFight();
    role.send(newSeasonNotice,
              SeasonNotice{0, "燕归来", role.server.seconds() + 1});  // a match that begins in a second
    waitFor(challengeWindow);
    waitForEnd(challengeWindow);  // the player hasn't answered in time, and loses the match
    seconds(1);
    EXPECT_TRUE(isAutoFighting());
    EXPECT_FALSE(isShown(matchResult));
    stopAutoFight();
    waitFor(matchResult);
}

// Two players take part in the season.
struct SeasonOfTwo : Meeting {
    static constexpr auto matchResult = "saiji_jiesuan", chooseClassWindow = "saiji_xuanzezhiye",
                          opponentLabel = "saiji_xuanzezhiye/clip_zy";
};

TEST_F(SeasonOfTwo, InTheKnockoutAPlayerFightsOnlyAgainstTheOpponentOfTheBracket) {
    constexpr int64_t hour = 3'600'000, firstKnockoutEvening = (10 * 24 + 4) * hour;
    meet();
    auto& connection = ConnectionManager::getConnection();
    second->hear({joinBattleground, Events::MobileKuaFuIntoBattleground, signUpForSeason, askBracket, newMail,
                  matchFound, battleEnded, newSeasonNotice});
    ask(signUpForSeason, Map_Saiji, 0);
    connection.Send(signUpForSeason, Map_Saiji, 0);
    seconds(.5);
    server->advance(firstKnockoutEvening);
    seconds(2);

    // Both players ask for a match. They are in different halves of the bracket, so each one gets another opponent.
    ask(joinBattleground, Map_Saiji, 1);
    connection.Send(joinBattleground, Map_Saiji, 1);
    until("the second player has an opponent", [&] { return second->came.count(matchFound); });
    ask(Events::MobileKuaFuIntoBattleground, Map_Saiji);  // enters the battle
    ask(beReady);
    waitForScene(Map_Saiji);
    seconds(1);
    EXPECT_FALSE(seen()) << "the players have different opponents";
    seconds(12);  // until the match begins
    killAll(role());
    waitFor(matchResult);

    // The first player has won, and stands at the first place of the next round.
    server->advance(24 * hour);
    seconds(2);
    ask(askBracket);
    auto bracket = second->read<std::vector<std::vector<BracketEntry>>>(askBracket)[0];
    auto own = std::ranges::find(bracket, myself().id, &BracketEntry::id);
    ASSERT_NE(own, bracket.end());
    EXPECT_EQ(own->pos, 1) << "the winner reaches the next round";
}

TEST_F(SeasonOfTwo, TheWindowForTheClassNamesTheClassOfTheOpponent) {
    meet();
    Script::execute(R"(ScriptApp.getInstanceScript("SiJiXuanZhiView").showView();)");
    waitFor(chooseClassWindow);
    EXPECT_EQ(text(opponentLabel), "对手：战士");  // "the opponent is a warrior"
}

// The season's shop uses the window in which players buy from the mall.
TEST_F(Season, TheBuyWindowOfTheMallAlsoSellsForSeasonMoney) {
    constexpr int32_t price = 20, left = 3;
    enterGame();
    static int32_t bought;
    bought = 0;
    // Opens the window for an offer, and chooses the largest number.
    auto sell = [this] {
        ShopVo offer{.cid = potion};
        offer.money = price;
        offer.MoneyType = MoneyUtil::SAIJIBI;
        offer.cnt = left;
        Hooks::buyFrom(offer, {[](int32_t, int32_t count) { bought = count; }, 0});
        seconds(.5);
        tap(largestNumberButton);
        EXPECT_EQ(text(numberInput), "3");
    };
    sell();
    picture("mall_season");
    tap(buyButton);
    EXPECT_TRUE(isToldOf("货币不足"));  // "not enough money"
    season().money = left * price;
    sell();
    tap(buyButton);
    EXPECT_TRUE(isToldOf("60赛季币"));  // "60 coins of the season"
    confirm();
    EXPECT_EQ(bought, left);
}

}  // namespace
