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

struct Season : Play {
    void open(int tab = 0) {
        Play::open("saiji", tab);
        waitFor("saiji_di");
    }
    void signUp() {
        tap("saiji_di/saiji/btn_bm");
        confirm();
        until("he takes part", [&] { return the<Button>("saiji_di/saiji/btn_bm").label() == "已报名"; });
    }
    // The window is shown anew.
    void rise(demo::Role& role) {
        demo::OnOrder::all().at("level")(role, {role.record.lvl + 1});
        seconds(1);
    }
};

TEST_F(Season, WhoSignsUpFightsForPointsInItsCamp) {
    demo::Role& role = enterGrown(30);
    enterAt(20, 5);
    open();
    picture("season");
    tap("saiji_di/saiji/saijidi_2");
    rise(role);
    EXPECT_TRUE(isShown("saiji_di/saiji/xuanzhong2"));
    signUp();
    tap("saiji_di/saiji/btn_jl");
    seconds(.5);
    picture("season_awards");
    tap("saiji_di/saiji/btn_jl");
    tap("saiji_di/saiji/btn_jr");
    waitForScene(MAP_SEASON_CAMP);
    waitFor("xingchen1");  // the constellations come by themselves
    tap("xingchen1/close");
    waitFor("renwuyindao_saiji");
    seconds(1);
    picture("season_camp");
    tap("renwuyindao_saiji/but_tuichu1");
    Play::open("sangshi", 1);
    EXPECT_EQ(the<Button>("kuafurongyao_1v1/btn_pp").label(), "开始匹配") << "that is another queue";
    waitForScene(Map_Saiji);
    seconds(12);
    picture("season_match");
    until("one sees how long it lasts", [&] { return text("renwuyindao_rongyao/lab_time").starts_with("00:02:"); });
    role.record.hp = 1;
    killAll(role);
    waitFor("saiji_jiesuan");
    EXPECT_EQ(role.record.hp, role.record.maxhp) << "the next match begins unharmed";
    seconds(.5);
    picture("season_won");
    EXPECT_EQ(text("saiji_jiesuan/clip_cc2"), "1");
    tap("saiji_jiesuan/btn_zidong");
    waitForScene(MAP_SEASON_CAMP);
    waitFor("renwuyindao_saiji_list");
    tap("renwuyindao_saiji/but_tuichu1");
    waitForScene(Map_Saiji);
    server->advance(200'000);  // until its time is over
    waitFor("saiji_jiesuan");
    tap("saiji_jiesuan/btn_zidong");
    waitForScene(MAP_SEASON_CAMP);
    until("a draw isn't called a defeat", [&] { return isSaid(the("renwuyindao_saiji"), "平局"); });
    picture("season_results");
    tap("renwuyindao_saiji/but_tuichu");
    waitForScene(MAP_CAMP);

    open(3);
    picture("season_shop");
    EXPECT_EQ(text("saiji_shangcheng/lab_paiming"), "800");
    tap("saiji_shangcheng/list_shang/item0/btn_queren");
    tap("goumai/but_goumai");
    confirm();
    until("he has paid", [&] { return text("saiji_shangcheng/lab_paiming") == "600"; });
    closeNotices();
    tap("saiji_di/btn_paihang");
    seconds(.5);
    tap("saiji_paihang1/btn_pm");
    seconds(.5);
    picture("season_ranking");
    tap("saiji_di/btn_gz");
    seconds(.5);
    picture("season_rules");
}

TEST_F(Season, TheBestMeetAndOthersBetOnThem) {
    constexpr int64_t start = 1800000000000, day = 86'400'000;  // the 15th of a month, a Friday
    constexpr int32_t flower = 210200150;
    enterGrown(30);
    auto reopen = [&](int64_t days, int tab) {
        stop();
        server->advance(start + days * day - server->now());
        enterGame();
        open(tab);
    };
    reopen(11, 1);
    auto fighterAt = [&](const std::string& place) { return text("saiji_duizhen/" + place + "/lab_name"); };
    EXPECT_TRUE(fighterAt("view2_1") == fighterAt("view1_1") || fighterAt("view2_1") == fighterAt("view1_2"));
    EXPECT_EQ(text("saiji_duizhen/view3_1/lab_name"), "4强");  // free yet
    picture("season_bracket");

    reopen(13, 1);
    demo::Role& role = Play::role();
    role.get<demo::Bag>().give(flower, 1);
    seconds(.5);
    picture("season_final");
    const std::string finalists[] = {text("saiji_duizhenjuesai/var_1/lab_name"),
                                     text("saiji_duizhenjuesai/var_2/lab_name")};
    tap("saiji_duizhenjuesai/var_1/text_money");
    tap("saiji_duizhenjuesai/var_1/but_qd");  // none
    seconds(.5);
    EXPECT_EQ(role.get<demo::Bag>().count(flower), 1);
    tap("saiji_duizhenjuesai/var_1/btn_jiahao1");
    tap("saiji_duizhenjuesai/var_1/but_qd");
    until("the flower is his", [&] { return text("saiji_duizhenjuesai/var_1/lab_gj1") == "x 1"; });
    tap("saiji_duizhenjuesai/btn_bm");
    tap("saiji_duizhenjuesai/btn_jl");
    EXPECT_EQ(text("saiji_duizhenjuesai/var_1/lab_gj1"), "x 1");
    EXPECT_EQ(role.get<demo::Bag>().count(flower), 0);
    tap("saiji_duizhenjuesai/btn_bm");
    tap("saiji_duizhenjuesai/var_1/text_number");
    tap("saiji_duizhenjuesai/var_1/btn_xiazhu");  // nothing
    seconds(2);
    EXPECT_FALSE(isToldOf("赛季币不足"));
    tap("saiji_duizhenjuesai/var_1/btn_jiahao");
    tap("saiji_duizhenjuesai/var_1/btn_xiazhu");
    until("he is too poor", [] { return isToldOf("赛季币不足"); });
    type("saiji_duizhenjuesai/var_1/text_number", "1500");
    tap("saiji_duizhenjuesai/var_1/btn_jiahao");
    std::string finalist = text("saiji_duizhenjuesai/var_1/lab_name");
    rise(role);
    EXPECT_EQ(text("saiji_duizhenjuesai/var_1/lab_name"), finalist);
    EXPECT_EQ(text("saiji_duizhenjuesai/var_1/text_number"), "2500");

    reopen(14, 2);
    picture("season_champions");
    std::string champion = text("saiji_paihang1/lab_name1");
    EXPECT_TRUE(std::ranges::count(finalists, champion)) << champion;
}

TEST_F(Season, FlowersMakeAFinalistStronger) {
    constexpr int64_t start = 1800000000000, day = 86'400'000;  // the 15th of a month
    constexpr int32_t flower = 210200150;
    enterGrown(30);
    stop();
    server->advance(start - server->now());
    enterGame();
    open();
    signUp();
    stop();
    server->advance(start + 13 * day - server->now());
    enterGame();
    demo::Role& role = Play::role();
    role.get<demo::Bag>().give(flower, 99);
    ConnectionManager::getConnection().Send(giveSeasonFlowers, role.record.id, int32_t{99});
    until("they are his", [&] { return !role.get<demo::Bag>().count(flower); });
    auto bonus = [&] { return role.get<demo::Player>().strength()[Strength::MoreDamage]; };
    auto isBlessed = [] { return session<StateMap>().own().contains(202); };
    double before = bonus();
    ASSERT_TRUE(take(role, Map_Saiji, {14, 22}));
    until("he fights with a blessing", isBlessed);
    EXPECT_EQ(bonus(), before + 200);
    take(role, MAP_CAMP, {34, 31});
    until("it is for the final alone", [&] { return !isBlessed(); });
    EXPECT_EQ(bonus(), before);
}

TEST_F(Season, WhoIsAwayAtItsEndHasHisPrizeByLetter) {
    demo::Role& role = enterGrown(30);
    open();
    signUp();
    stop();
    passDays(30);
    enterGame();
    open();
    EXPECT_EQ(the<Button>("saiji_di/saiji/btn_bm").label(), "报名");
    EXPECT_EQ(std::ranges::count(role.get<demo::Mailbox>().letters, "巅峰赛季奖励", &demo::Mailbox::Letter::title), 1);
}

TEST_F(Season, AChallengeThatWasPutAwayComesBackByItsButton) {
    constexpr int64_t hour = 3'600'000, firstEvening = (10 * 24 + 4) * hour;  // of the knockout
    enterGrown(30);
    open();
    signUp();
    stop();
    server->advance(firstEvening);
    enterGame();
    waitFor("saiji_queren");
    seconds(.5);
    picture("season_challenge");
    std::string question = text("saiji_queren/text");
    tap("saiji_queren/but_goumai");
    waitForEnd("saiji_queren");
    waitFor("lixianjingyan");
    tap("lixianjingyan/btn_chongzhi");
    server->advance(hour);
    seconds(1);  // a fighter of the server's has time
    tap("btn_sj");
    waitFor("saiji_queren");
    seconds(.5);
    EXPECT_FALSE(UIopenManager::isOpenModule()) << "it stands beside the world";
    EXPECT_EQ(text("saiji_queren/text"), question);
    tap("saiji_queren/but_shiyong");
    waitForScene(MAP_SEASON_CAMP);
    waitForScene(Map_Saiji);  // where the other one waits
}

TEST_F(Season, WhoPlaysWhenAnEveningOfTheKnockoutBeginsIsCalledAtOnce) {
    constexpr int64_t minute = 60'000, hour = 60 * minute;
    enterGrown(30);
    open();
    signUp();
    stop();
    server->advance((10 * 24 + 4) * hour - minute);
    enterGame();
    waitFor("lixianjingyan");
    tap("lixianjingyan/btn_chongzhi");
    server->advance(minute);
    waitFor("saiji_queren");
}

TEST_F(Season, APlayerWhoComesBackIntoTheCampIsAskedBeforeHisKnockoutMatch) {
    demo::Role& role = enterGrown(30);
    open();
    signUp();
    stop();
    role.record.sceneId = MAP_SEASON_CAMP;
    server->advance((10 * 24 + 4) * int64_t{3'600'000});
    for (int login = 1; login <= 2; ++login) {
        SCOPED_TRACE(login);
        enterGame();
        waitFor("saiji_queren");
        tap("saiji_queren/but_goumai");
        seconds(70);
        EXPECT_EQ(role.record.sceneId, MAP_SEASON_CAMP);
        stop();
    }
}

TEST_F(Season, WhoMissesAMatchFightsOnAndHearsOfItLater) {
    demo::Role& role = enterGrown(30);
    fight().startHook();
    role.send(newSeasonNotice, SeasonNotice{0, "燕归来", role.server.seconds() + 1});
    waitFor("saiji_queren");
    waitForEnd("saiji_queren");
    seconds(1);
    EXPECT_TRUE(fight().isHook());
    EXPECT_FALSE(isShown("saiji_jiesuan"));
    fight().stophook();
    waitFor("saiji_jiesuan");
}

struct SeasonOfTwo : Meeting {};

TEST_F(SeasonOfTwo, InTheKnockoutOneMeetsOnlyWhomThePageNames) {
    constexpr int64_t hour = 3'600'000, firstEvening = (10 * 24 + 4) * hour;
    meet();
    auto& connection = ConnectionManager::getConnection();
    second->hear({joinBattleground, Events::MobileKuaFuIntoBattleground, signUpForSeason, askBracket, newMail,
                  matchFound, battleEnded, newSeasonNotice});
    ask(signUpForSeason, Map_Saiji, 0);
    connection.Send(signUpForSeason, Map_Saiji, 0);
    seconds(.5);
    server->advance(firstEvening);
    seconds(2);
    ask(joinBattleground, Map_Saiji, 1);
    connection.Send(joinBattleground, Map_Saiji, 1);
    until("he has an opponent", [&] { return second->came.count(matchFound); });
    ask(Events::MobileKuaFuIntoBattleground, Map_Saiji);
    ask(beReady);
    waitForScene(Map_Saiji);
    seconds(1);
    EXPECT_FALSE(seen()) << "they stand in different halves";
    seconds(12);  // until it begins
    killAll(role());
    waitFor("saiji_jiesuan");
    server->advance(24 * hour);
    seconds(2);
    ask(askBracket);
    auto bracket = second->read<std::vector<std::vector<BracketEntry>>>(askBracket)[0];
    auto own = std::ranges::find(bracket, myself().id, &BracketEntry::id);
    ASSERT_NE(own, bracket.end());
    EXPECT_EQ(own->pos, 1) << "whoever has won goes on";
}

TEST_F(SeasonOfTwo, WhoHasOneClassReadsWhatHisOpponentIs) {
    meet();
    Script::execute(R"(ScriptApp.getInstanceScript("SiJiXuanZhiView").showView();)");
    waitFor("saiji_xuanzezhiye");
    EXPECT_EQ(text("saiji_xuanzezhiye/clip_zy"), "对手：战士");
}

// In the mall's dialog, which other shops use: as many as are left, and his coins count when he buys.
TEST_F(Season, TheMallsDialogSellsForItsCoins) {
    enterGame();
    static int32_t bought;
    bought = 0;
    auto sell = [this] {
        ShopVo offer{.cid = 210200001};
        offer.money = 20;
        offer.MoneyType = MoneyUtil::SAIJIBI;
        offer.cnt = 3;
        Hooks::buyFrom(offer, {[](int32_t, int32_t count) { bought = count; }, 0});
        seconds(.5);
        tap("goumai/btn_zuidashuliang");
        EXPECT_EQ(text("goumai/text_num"), "3");
    };
    sell();
    picture("mall_season");
    tap("goumai/but_goumai");
    EXPECT_TRUE(isToldOf("货币不足"));
    season().money = 60;
    sell();
    tap("goumai/but_goumai");
    EXPECT_TRUE(isToldOf("60赛季币"));
    confirm();
    EXPECT_EQ(bought, 3);
}

}  // namespace
