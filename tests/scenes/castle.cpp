/*
 * Plays the evening battles of the guilds, and the battle for the dragon city, through the real
 * client windows against a demo server in the same process. A test gets its role from
 * enterGrown(), moves the clock with enterAt() or advance(), and then acts like a player, by taps,
 * or directly on the server's data where a tap would take too long. What the client shows lags
 * behind the server, so the tests wait with waitFor() or until() for a change, and give a fixed
 * pause before they check that something is absent. The role pointer of the fixture is shared by
 * the helper for travelling and the tests, and has to be set first.
 */
#include "Bag.h"
#include "base/lists.h"
#include "Battle.h"
#include "config/GlobalConfig.h"
#include "features/chat/messages.h"
#include "features/companions/wardrobe/messages.h"
#include "features/guild/city/messages.h"
#include "gamedata/EqConst.h"
#include "gamedata/OwnTitles.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Guilds.h"
#include "Hours.h"
#include "Mailbox.h"
#include "net/ConnectionManager.h"
#include "Play.h"
#include "screens/hooks.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "script/session.h"
#include "velm/Button.h"
#include "velm/List.h"
#include "velm/StageObj.h"
#include "velm/View.h"
#include "world/entities/SceneEffect.h"
#include "world/entities/ThingSprite.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"

namespace {

// The siege of the castle of Tolvek, in which guilds fight every evening from 19:00 to 21:30.
struct CastleSiege : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto castleWindow = "wangchengzhengba";
    static constexpr auto closeSquareExpButton = "diaoxiang/btn_gb";
    static constexpr auto squareExpLabel = "diaoxiang/lab_jysx";
    static constexpr auto wearerList = "hanghui_cangkutips/list_xz";
    static constexpr auto siegeResult = "hd_jiesuan/tolvek";
    static constexpr auto closeSiegeResultButton = "hd_jiesuan/tolvek/but_que";
    static constexpr auto winnerLabel = "hd_jiesuan/tolvek/lab_3";
    static constexpr auto callWindow = "huodongqianwang";
    static constexpr auto followCallButton = "huodongqianwang/btn_qianwang";
    static constexpr auto dragonCityResult = "longcheng_jiesuan";
    static constexpr auto leaveDragonCityButton = "longcheng_jiesuan/btn_zidong";
    static constexpr auto winningSideLabel = "longcheng_jiesuan/lab_9";
    static constexpr auto worshipWindow = "mobaichengzhu";
    static constexpr auto worshipButton = "mobaichengzhu/btn_mobai";
    static constexpr auto worshipsLeftLabel = "mobaichengzhu/lab_num";
    static constexpr auto heraldWindow = "npc_gongcheng";
    static constexpr auto signUpButton = "npc_gongcheng/but_wcrw";
    static constexpr auto summonsLabel = "npc_gongcheng/lab_daoju";
    static constexpr auto squareExpWindow = "paodian";
    static constexpr auto castleHolderLabel = "renwuyindao_gongcheng/fact_name";
    static constexpr auto pillarButton = "renwuyindao_longcheng/but_longzhu";
    static constexpr auto playersButton = "renwuyindao_longcheng/but_tuichu";
    static constexpr auto phaseLabel = "renwuyindao_longcheng/hdsj";
    static constexpr auto pillarHolderLabel = "renwuyindao_longcheng/lab_yizl";
    static constexpr auto throneRewards = "tolchengwangzuo/list_wz";
    static constexpr auto claimThroneRewardButton = "tolchengwangzuo/list_wz/item0/btn_yici";
    static constexpr auto throneRewardRow = "tolchengwangzuo_list";
    static constexpr auto throneTab = "wangchengzhengba/btn_3";
    static constexpr auto closeRulesButton = "wangchenzhengba_guize/but_fh";
    static constexpr auto goToCastleButton = "wangchenzhengba_qianwang/btn_qianwang";
    static constexpr auto rulesButton = "wangchenzhengba_qianwang/but_guize";
    static constexpr auto claimCastleRewardButton = "wangchenzhengba_qianwang/but_jiangli";
    static constexpr auto ownerLabel = "wangchenzhengba_qianwang/hanghui";
    static constexpr auto siegeTimeLabel = "wangchenzhengba_qianwang/lab_time";
    static constexpr auto wearButton = "yichu_shizhuang/btn_cd";
    // The cells of a list count from item0, so item4 is the fifth outfit.
    static constexpr auto fifthOutfit = "yichu_shizhuang/list_sd/item4";
    static constexpr auto callGuildButton = "zhaojibangzhong";

    static constexpr int32_t blood = 210200142;  // the reward for the castle
    // Cells have a meaning only together with their scene: the tests use the first one in
    // MAP_TOLVEK and the second one in MAP_TOLVEK_B.
    static constexpr Cell inCastle{28, 38}, outside{29, 12};

    // The role as the server knows it. It is null until a test has called enterGrown(), and
    // travel() uses it without a check. It outlasts the client's session: a test still reads its
    // bag after stop().
    demo::Role* role = nullptr;

    void closeRewards() {
        // The rewards come with an answer of the server, so the window may not be there yet right
        // after the tap that claims them.
        waitFor(rewardsWindow);
        tap(closeRewardsButton);
    }
    // Moves the player to a cell of a scene, and waits until the scene has loaded.
    void travel(int32_t scene, Cell cell) {
        // The move starts on the server's side. Without the wait after it, the next lines could
        // still look at the old scene in the client.
        role->get<demo::Player>().travel(scene, cell);
        waitForScene(scene);
    }
};

// Follows one guild through a whole day: the vacant castle, the last minute of the siege, the
// rewards, and the sign-up of a new guild. The steps build on each other, because the rewards need
// the victory, and the new guild can only attack since the old one is the owner.
TEST_F(CastleSiege, TheGuildWithTheMostPointsHoldsTheCastleAndIsRewarded) {
    role = &enterGrown(60);
    makeGuild(*role);

    // In the daytime the window shows the time of the siege and leads to the field in front of the castle.
    open(castleWindow);
    picture("castle_vacant");
    EXPECT_EQ(text(siegeTimeLabel), "今日19:00-21:30攻城");
    tap(rulesButton);
    seconds(.5);
    picture("castle_rules");
    tap(closeRulesButton);
    tap(goToCastleButton);
    waitForScene(MAP_TOLVEK_B);
    seconds(1);
    picture("castle_outside");
    waitFor(heraldWindow);  // the player walks to the herald automatically
    seconds(.5);
    picture("castle_herald");
    EXPECT_EQ(text(summonsLabel), "拥有攻城令：0");

    // In the last minute of the siege the player's guild gets the most points.
    enterAt(21, 29);
    open(castleWindow);
    tap(goToCastleButton);
    waitForScene(MAP_TOLVEK);
    seconds(1);
    // Kills give the guild its points. No other guild has any here, so clearing the scene is
    // enough to take the lead.
    killAll(*role);
    tap(callGuildButton);
    until("the guild holds the castle", [&] { return text(castleHolderLabel) == "占领行会 青云阁"; });
    picture("castle_siege");
    // The clock stood at 21:29 when the player came in, so the siege ends within the next minute.
    waitFor(siegeResult, 60);
    seconds(.5);
    picture("castle_over");
    EXPECT_EQ(text(winnerLabel), "占领行会：青云阁");
    tap(closeSiegeResultButton);
    waitForScene(MAP_CAMP);
    EXPECT_TRUE(RedDot::isOn(castleWindow)) << "the owner can claim rewards";

    // The player claims the rewards of the owner and those for the throne.
    open(castleWindow);
    picture("castle_owner");
    EXPECT_EQ(text(ownerLabel), "青云阁");
    tap(claimCastleRewardButton);
    until("the player has the reward of the owner", [&] { return role->get<demo::Bag>().count(blood) == 5; });
    closeRewards();
    tap(throneTab);
    waitFor(throneRewardRow);
    seconds(.5);
    picture("castle_throne");
    // A cast to a reference throws if the row isn't a View, so the test stops here instead of
    // touching a wrong place.
    auto& firstRow = dynamic_cast<View&>(*the<List>(throneRewards).getCell(0));
    DevicePoint claim = firstRow.getComp("btn_yici")->devicePlace(20, 20);
    // A press and a release at the same point make a tap. The point is computed once, before the
    // press, so that both hit the same place.
    touch(Input::Press, claim);
    touch(Input::Release, claim);
    // The bag counts both rewards together: 5 from the castle and 3 more for the throne make 8.
    until("the player has the reward for the throne", [&] { return role->get<demo::Bag>().count(blood) == 8; });
    constexpr int32_t throneTitle = 1000221;
    EXPECT_TRUE(any(session<OwnTitles>().all, [](const OwnTitle& title) { return title.id == throneTitle; }));
    until("the reward is marked as claimed", [&] { return the<Button>(claimThroneRewardButton).label() == "已领取"; });
    closeRewards();

    open(worshipWindow);
    tap(worshipButton);
    until("the player has worshipped", [&] { return text(worshipsLeftLabel) == "9/10"; });
    seconds(1);
    picture("castle_worship");

    // With a new guild the player signs up for the next siege, because only other guilds may attack the owner.
    constexpr int32_t summons = 210200074, herald = 800500455;
    makeGuild(*role);
    role->get<demo::Bag>().give(summons, 1, Came::Reward);
    travel(MAP_TOLVEK_B, outside);
    Hooks::checkNpc(herald);
    waitFor(heraldWindow);
    seconds(.5);
    tap(signUpButton);
    until("all players are told that the guild has signed up", [] { return isToldOf("报名了王城争霸"); });
    // Signing up uses up the only summons, so the count is back at 0.
    EXPECT_FALSE(role->get<demo::Bag>().count(summons));
}

// Checks both halves of the lordship: the player can use what it brings, and loses it again when
// the guild has another leader. The second half happens while he is offline, so it shows up when
// he enters the game again.
TEST_F(CastleSiege, TheLordHasATitleARobeAndAMountUntilAnotherPlayerIsLord) {
    constexpr int32_t title = 1000200, antlion = 600100001, dragon = 104501213;
    role = &enterGrown(60);
    // The player needs a mount of his own before he becomes lord. The end of the test checks that
    // he gets this one back.
    role->get<demo::Bag>().wearNew(antlion);
    // The robe has a different number for each gender: with gender 1 it is 103013010 + 1 =
    // 103013011.
    int32_t robe = 103013010 + role->record.gender;

    // The player's guild wins the siege.
    makeGuild(*role);
    enterAt(21, 29);
    travel(MAP_TOLVEK, inCastle);
    killAll(*role);
    waitFor(siegeResult, 80);
    tap(closeSiegeResultButton);
    waitForScene(MAP_CAMP);
    // Counting instead of searching also catches a letter that was sent twice.
    EXPECT_EQ(std::ranges::count(role->get<demo::Mailbox>().letters, "王城争霸", &demo::Mailbox::Letter::title), 1);
    closeNotices();

    // The player puts on the robe, the mount and the title.
    open(wardrobeWindow);
    tap(fifthOutfit);
    seconds(.5);
    picture("castle_robe");
    tap(wearButton);
    seconds(.5);
    the<List>(wearerList).selectedIndex(0);
    until("the player wears the lord's robe", [&] { return myself().equips[EqConst::SHIZ] == robe; });
    UIopenManager::closeDialog(wardrobeWindow);
    ConnectionManager::getConnection().Send(wearOutfit, SequenceUtil::shizhuang + 123, int32_t{0});
    // The same message mounts and dismounts, so it's sent only if the server's record has no mount
    // in use. Otherwise it would take the player off the dragon.
    if (!role->record.mountsid) ConnectionManager::getConnection().Send(mountOrDismount);
    until("the player rides the lord's dragon", [] { return myself().mountsid == dragon; });
    ConnectionManager::getConnection().Send(Events::s_addtitle, title, int32_t{0});
    until("the player shows the lord's title", [] { return myself().tilte == std::vector{title}; });

    // While the player is away, his guild gets another leader.
    stop();
    demo::Role& next = server->accounts.createRole(server->accounts["rival"], {"风清扬", 1, 1});
    // Changes the guild directly in the server's data. The test has founded only one guild, so it
    // is at index 0.
    server->get<demo::Guilds>().all[0].leader = next.record.id;
    enterGame();
    until("the player rides his own mount again", [] { return myself().mountsid == antlion; });
    EXPECT_FALSE(myself().equips[EqConst::SHIZ]);
    EXPECT_TRUE(myself().tilte.empty());
    auto outfits = [](const demo::Role& lord) { return lord.get<demo::Bag>().list(SequenceUtil::shizhuang).items; };
    EXPECT_TRUE(outfits(*role).empty());
    // The new leader never enters the game in this test. The outfits have to reach his bag on the
    // server all the same.
    EXPECT_EQ(outfits(next).size(), 2);
}

// Checks that the castle passes on during the siege, not just at its end. The clock starts at
// 21:28, which leaves two minutes for two guilds to get points.
TEST_F(CastleSiege, WhenTheOwningGuildIsDissolvedTheNextBestGuildGetsTheCastle) {
    role = &enterGrown(60);
    makeGuild(*role);
    enterAt(21, 28);
    travel(MAP_TOLVEK, inCastle);
    waitFor(castleHolderLabel);
    killAll(*role);
    // Reads the label anew at each call, so that until() sees it change.
    auto holder = [&] { return text(castleHolderLabel); };
    until("the player's guild holds the castle", [&] { return holder() == "占领行会 青云阁"; });

    // The player founds another guild, which gets fewer points.
    makeGuild(*role);
    demo::Player& player = role->get<demo::Player>();
    // The scene is empty after the first killAll(). This single goblin gives the second guild some
    // points, but fewer than the first guild got for the whole scene.
    player.scene->spawn(goblin, player.cell());
    killAll(*role);
    // The label already shows the expected text, so waiting for it would prove nothing. The pause
    // gives a wrong change the time to appear.
    seconds(2);
    EXPECT_EQ(holder(), "占领行会 青云阁");

    // The first guild is dissolved.
    auto& guilds = server->get<demo::Guilds>().all;
    // Guilds stand in the order of their founding, so the first one is at the front. The player
    // belongs to the second one by now.
    guilds.erase(guilds.begin());
    until("the second guild holds the castle", [&] { return holder() == "占领行会 青云阁2"; });
}

TEST_F(CastleSiege, DuringTheSiegeAnArrowPointsToTheCastle) {
    constexpr ThingKey arrow{AnKind::T_EFFECT, 6000};
    role = &enterGrown(60);
    travel(MAP_TOLVEK_B, outside);
    // Gives the arrow time to appear. Without the pause the check could pass merely because the
    // scene is still being built.
    seconds(1);
    EXPECT_FALSE(session<ThingSprite>().getThing(arrow));
    enterAt(20, 5);
    seconds(2);
    EXPECT_TRUE(session<ThingSprite>().getThing(arrow));
    picture("castle_arrow");
}

TEST_F(CastleSiege, ThePlayerIsInvitedToTheSiegeUntilHeAnswers) {
    role = &enterGrown(70);
    makeGuild(*role);
    enterAt(18, 59);
    // The siege begins at 19:00, one minute after the player came in. The limit of 70 leaves some
    // time to spare.
    waitFor(callWindow, 70);

    // A notice of the server consists of its kind and the number of its text.
    constexpr int32_t onlyShown = 10, dragonCityIsOver = 323;
    role->chat->send(chatNoticeCame, onlyShown, dragonCityIsOver);
    seconds(.5);
    EXPECT_TRUE(isShown(callWindow)) << "the end of another battle doesn't close the invitation to the castle";
    picture("castle_call");
    travel(Map_LCZC, {28, 40});
    EXPECT_FALSE(isShown(callWindow)) << "the invitation isn't shown during another battle";
    travel(MAP_CAMP, {34, 31});
    waitFor(callWindow);
    tap(followCallButton);
    waitForScene(MAP_TOLVEK);
    travel(MAP_CAMP, {34, 31});
    // An invitation that came back would need a moment to open, so the test waits before it checks
    // that there is none.
    seconds(1);
    EXPECT_FALSE(isShown(callWindow)) << "the player has accepted the invitation before";

    // The invitation to the dragon city closes when the player goes there without its button.
    constexpr int32_t dragonCityBegins = 321;
    role->chat->send(chatNoticeCame, onlyShown, dragonCityBegins);
    waitFor(callWindow);
    travel(MAP_LONGCHENG, {30, 30});
    EXPECT_FALSE(isShown(callWindow));
}

TEST_F(CastleSiege, AnInvitationClosesAtTheEndOfTheBattleWithoutAMessageOfTheServer) {
    role = &enterGrown(70);
    constexpr int32_t onlyShown = 10, dragonCityBegins = 321;
    role->chat->send(chatNoticeCame, onlyShown, dragonCityBegins);
    waitFor(callWindow);
    // Has to come after the window is shown, because the invitation itself arrives as such a
    // notice.
    server->held = {chatNoticeCame};  // the server sends no more notices
    // The extra second takes the clock past the end instead of exactly to it, and the factor turns
    // seconds into milliseconds. If 600 seconds are left, the clock moves by (600 + 1) * 1000 =
    // 601000.
    server->advance((demo::secondsUntil(*server, 2200) + 1) * 1000);
    // The client keeps its own idea of the server's time. It has to be told of the jump, since no
    // notice will tell it that the battle is over.
    GlobalConfig::serverTime(server->now());
    waitForEnd(callWindow);
}

TEST_F(CastleSiege, TheWayIntoTheCastleOpensWhenItsGuardianIsDead) {
    role = &enterGrown(60);
    travel(MAP_TOLVEK_B, outside);
    // Looks through the things that the client has in its scene. An exit counts only if it is
    // visible, so a hidden one is the same as none.
    auto hasExitTo = [](int32_t scene) {
        bool isOpen = false;
        session<ThingSprite>().eachThing([&](Thing& thing) {
            auto* exit = dynamic_cast<SceneExit*>(&thing);
            // The loop visits the remaining things after a hit too, so the result is collected
            // with |= and a later thing can't reset it.
            isOpen |= exit && exit->visible && exit->target() == scene;
        });
        return isOpen;
    };
    until("the gate is closed", [&] { return !hasExitTo(MAP_TOLVEK); });
    // Another exit is visible already. So the gate is really closed, and the scene isn't just
    // lacking its exits.
    EXPECT_TRUE(hasExitTo(MAP_THRONE));
    seconds(1);
    picture("castle_guardian");
    killAll(*role);
    until("the gate is open", [&] { return hasExitTo(MAP_TOLVEK); });
    seconds(2);
    picture("castle_gate");
}

TEST_F(CastleSiege, StandingInTheThroneRoomBringsExperience) {
    role = &enterGrown(20);
    travel(MAP_THRONE, {29, 24});
    waitFor(squareExpWindow);
    until("the player has got 620 points of experience", [&] { return text(squareExpLabel) == "本次已获得经验：620"; });
    seconds(2);
    picture("castle_square");

    // The player closes the window. It opens again at his next visit.
    tap(closeSquareExpButton);
    travel(MAP_CAMP, {29, 24});
    EXPECT_FALSE(isShown(squareExpWindow));
    travel(MAP_THRONE, {29, 24});
    // The button is a part of the window, so waiting for it shows that the window is open again.
    waitFor(closeSquareExpButton);
}

TEST_F(CastleSiege, TheSideThatHoldsThePillarGetsPointsInTheDragonCity) {
    server->setDay(7);
    role = &enterGrown(60);
    constexpr int twoDays = 48;  // in hours. The battle takes place on Sunday
    // The hours run on past midnight: 21 + 48 = 69, which is 21:58 two days later.
    enterAt(21 + twoDays, 58);
    askForBattle(Map_LCZC);
    waitForScene(Map_LCZC);
    seconds(.5);
    EXPECT_EQ(text(phaseLabel), "准备时间：");
    until(
        "the battle has begun", [&] { return text(phaseLabel) == "活动时间："; }, 60);
    killAll(*role);
    waitFor(pillarButton);

    // The player's side takes the pillar, but a player of another side has more points.
    role->get<demo::Player>().travel(Map_LCZC, {27, 32});
    seconds(.5);
    ConnectionManager::getConnection().Send(occupyCity);
    until("the player's side holds the pillar", [&] { return text(pillarHolderLabel) == "龙柱归属 白虎"; });
    picture("dragon_war");
    tap(playersButton);
    seconds(.5);
    picture("dragon_players");
    demo::Account& rival = server->accounts["rival"];
    rival.isp = 1;
    // The rival doesn't fight. His 1000 points are entered directly in the battle on the server,
    // which is enough to put his side ahead of the one that holds the pillar.
    demo::Battle::in(*server, Map_LCZC)->score(server->accounts.createRole(rival, {"风清扬", 1, 1}), 1000);
    server->advance(80 * 1000);
    waitFor(dragonCityResult);
    seconds(.5);
    picture("dragon_over");
    // The line names the winning side, its points and the rank of the player's own side, which is
    // second although it holds the pillar.
    EXPECT_EQ(text(winningSideLabel), "优胜阵营 青龙　积分 1000　你的阵营第2名");

    // The player leaves the game without closing the result. He sees it again when he comes back.
    stop();
    enterGame();
    // The result comes back after a new login because the player hasn't left the battle by its
    // button yet. The tap below does that and brings him to the camp.
    waitFor(dragonCityResult);
    seconds(.5);
    tap(leaveDragonCityButton);
    waitForScene(MAP_CAMP);
}

}  // namespace
