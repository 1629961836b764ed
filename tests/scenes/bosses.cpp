/*
 * Plays the game's client against a test server to check the ways in which a player meets bosses:
 * lists, temples, corpses, dungeons, guild scenes, and rewards for kills. The tests share one
 * fixture, whose enter() logs a player in and keeps his server-side role; openTab() and
 * killBosses() build on it. A test usually changes the state on the server through the role or the
 * clock, acts through taps, and then reads labels and images of the client. Because answers arrive
 * later, until() and waitFor() stand between an action and a check that depends on it.
 */
#include "Bosses.h"
#include "animations/AnConst.h"
#include "Bag.h"
#include "base/amf.h"
#include "base/lists.h"
#include "combat/attackRules.h"
#include "Deeds.h"
#include "Drop.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "features/bosses/hub/events.h"
#include "features/items/bag/messages.h"
#include "features/opsactivities/bosses/events.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/TaskTrackItemVO.h"
#include "killAll.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/UIopenManager.h"
#include "script/Script.h"
#include "session/events.h"
#include "session/messages.h"
#include "Tasks.h"
#include "velm/UIButton.h"
#include "velm/UILabel.h"
#include "world/entities/ThingUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"

namespace {

// The fixture of all tests below. It adds component paths, ids of some bosses and a few helpers to
// Play. Call enter() first, since killBosses() and most tests reach the server's side of the
// player through role.
struct Bosses : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto bossesWindow = "yongzhezhilu";
    static constexpr auto crossServerWindow = "sangshi";
    static constexpr auto shieldWindow = "bossjifen";
    static constexpr auto chestWindow = "baoxiang";
    static constexpr auto openChestButton = "baoxiang/but_kaiqi";
    static constexpr auto openingsLeftLabel = "baoxiang/lab_xhby";
    static constexpr auto trialsTab = "boss_kuanghuan/btn_xiyou";
    static constexpr auto trophyChest = "bossshoulie/clip_bx1";
    static constexpr auto trophyChestLabel = "bossshoulie/lab_bx1";
    static constexpr auto trophyPointsLabel = "bossshoulie/lab_jifen";
    // Items of a list count from zero, so item1 is the second trophy and item2 the third.
    static constexpr auto exchangeSecondTrophyButton = "bossshoulie/list_item/item1/btn_duihuan";
    static constexpr auto exchangeThirdTrophyButton = "bossshoulie/list_item/item2/btn_duihuan";
    static constexpr auto remindersWindow = "bossshuaxin";
    static constexpr auto firstReminder = "bossshuaxin/btnbox/item0";
    static constexpr auto firstReminderIsBackImage = "bossshuaxin/btnbox/item0/yfh";
    static constexpr auto waysWindow = "chibang_huode";
    static constexpr auto closeWaysButton = "chibang_huode/close";
    static constexpr auto firstKillsWindow = "huodong_bossshousha";
    static constexpr auto secondFirstKillsTab = "huodong_bossshousha/btnbox/item1";
    static constexpr auto bossesDeadWindow = "huodong_wancheng";
    static constexpr auto closeBossesDeadButton = "huodong_wancheng/but_que";
    static constexpr auto bossesPage = "jizhanboss";
    static constexpr auto personalBossesTab = "jizhanboss/but_fuben";
    static constexpr auto huntButton = "kaifu_boss/but_jisha";
    static constexpr auto claimHuntButton = "kaifu_boss/but_lq";
    static constexpr auto firstHuntedImage = "kaifu_boss/list_item/item0/yijisha";
    static constexpr auto secondHuntedImage = "kaifu_boss/list_item/item1/yijisha";
    static constexpr auto trialsPage = "kaifu_xiyou";
    static constexpr auto claimFirstTrialButton = "kaifu_xiyou/list_xz/item0/btn_qw";
    static constexpr auto firstTrialClaimedImage = "kaifu_xiyou/list_xz/item0/yilingqu";
    static constexpr auto goToSecondTrialButton = "kaifu_xiyou/list_xz/item1/btn_qw";
    static constexpr auto digButton = "kewajue";
    static constexpr auto remindersButton = "mobile_shang/btn_boss";
    static constexpr auto villaGuideButton = "renwuyindao_2/btn_dabao";
    static constexpr auto islandGuide = "renwuyindao_birnalboss";
    static constexpr auto thirdRealmLabel = "renwuyindao_birnalboss/list_boss/item2/lab_time1";
    static constexpr auto claimDungeonButton = "renwuyindao_fuben/but_lingqu";
    static constexpr auto guildBossGuide = "renwuyindao_guaiwudiaoluo";
    static constexpr auto nextGuildBossButton = "renwuyindao_guaiwudiaoluo/but_jrxc";
    static constexpr auto leaveGuildBossButton = "renwuyindao_guaiwudiaoluo/but_tuichu";
    static constexpr auto guildBossLabel = "renwuyindao_guaiwudiaoluo/lab_time1";
    static constexpr auto leaveForeignBossButton = "renwuyindao_kuafuboss/but_tuichu";
    static constexpr auto foreignBossDamageLabel = "renwuyindao_kuafuboss/lab_sh";
    static constexpr auto foreignBossRankLabel = "renwuyindao_kuafuboss/lab_zjpaiming";
    static constexpr auto villaBosses = "renwuyindao_pelmar_list";
    static constexpr auto villaBossLabel = "renwuyindao_pelmar_list/lab_time1";
    static constexpr auto villaLordLabel = "renwuyindao_pelmarshanzhuang1/list_boss/item1/lab_time1";
    static constexpr auto thirdVillaBoss = "renwuyindao_pelmarshanzhuang1/list_boss/item2";
    static constexpr auto guildWavesGuide = "renwuyindao_shouwei";
    static constexpr auto guildWaveLabel = "renwuyindao_shouwei/lab_dq";
    static constexpr auto chestGuide = "renwuyindao_xiuluobaozang";
    static constexpr auto goToChestButton = "renwuyindao_xiuluobaozang/but_jiangli";
    static constexpr auto chestGuardLabel = "renwuyindao_xiuluobaozang/lab_bosszt";
    static constexpr auto enterChestDungeonButton = "richangfuben_xiuluobaozang/but_jrfb";
    static constexpr auto getShieldButton = "yongzhetaozhuang/but_jihuo";
    static constexpr auto raiseShieldButton = "yongzhetaozhuang/but_shengji";
    // Shows the points that the player has and the price of the next tier, as in "75/60".
    static constexpr auto shieldPointsLabel = "yongzhetaozhuang/clip_lab";
    static constexpr auto shieldNameLabel = "yongzhetaozhuang/name_lab";
    static constexpr auto firstDropLabel = "yongzhezhilu_diaoluo_list/lab_zhiwei";
    static constexpr auto enterPersonalBossButton = "yongzhezhilu_gerenfuben/intomap";
    static constexpr auto foreignBossesPage = "yongzhezhilu_liebiao";
    // Read with text() like a label, although its path ends in boss_img.
    static constexpr auto foreignBossNameLabel = "yongzhezhilu_liebiao/boss_img";
    static constexpr auto goToForeignBossButton = "yongzhezhilu_liebiao/lab_dm";
    static constexpr auto foreignBossTimeLabel = "yongzhezhilu_liebiao_zuo/lab_time";
    static constexpr auto foreignBossKilledImage = "yongzhezhilu_liebiao_zuo/yijisha";
    static constexpr auto templesPage = "yongzhezhilu_shijie";
    static constexpr auto scrollsLabel = "yongzhezhilu_shijie/lab_shenyu";
    // Its colour changes when the player gets the token, which is what the test of the temples
    // compares.
    static constexpr auto templeTokenLabel = "yongzhezhilu_shijie_list/lab_dj";
    static constexpr auto goToTempleButton = "yongzhezhilu_shijie_list/lab_dm1";
    // The text has markup around the number of bosses, so a test has to search in it instead of
    // comparing the whole text.
    static constexpr auto templeBossesLabel = "yongzhezhilu_shijie_list/lab_num";
    static constexpr auto bossPage = "yongzhezhilu_xiyou";
    static constexpr auto goToBossButton = "yongzhezhilu_xiyou/but_map1";
    static constexpr auto remindBox = "yongzhezhilu_xiyou/check_tixing";
    static constexpr auto bossNameLabel = "yongzhezhilu_xiyou/lab_name";
    static constexpr auto bossPriceLabel = "yongzhezhilu_xiyou/lab_tiaojian";
    static constexpr auto firstBossKilledImage = "yongzhezhilu_xiyou/list_boss/item0/img_jisha2";
    static constexpr auto secondBoss = "yongzhezhilu_xiyou/list_boss/item1";
    static constexpr auto huntsButton = "youshang/btn_quanmingboss";

    // The tabs of the bosses' window
    static constexpr int templesTab = 0, levelsTab = 1, classicTab = 2, personalTab = 3, chestTab = 4, dropsTab = 6;
    // Some bosses
    static constexpr int32_t minotaurLord = 500960001, antQueen = 500960002, templeCaptain = 500960003,
                             originGuardian = 500960004;
    static constexpr int32_t originTemple = 11301;  // a scene with the origin guardian

    // Null until enter() has run. It points to the role that enterGrown() returns and isn't owned
    // here.
    demo::Role* role = nullptr;

    // Logs in a player of the given level and remembers his role. What must be true before the
    // login, such as the day of the server, is set through server before this call.
    void enter(int32_t lvl) {
        role = &enterGrown(lvl);
        seconds(1);
    }
    // Opens the bosses' window on one of the tabs above and returns when its page is there, so
    // that the caller can tap components at once. The window for players of all servers has its
    // own tab numbers and is opened with open() instead.
    void openTab(int tab) {
        open(bossesWindow, tab);
        waitFor(bossesPage);
    }
    // Kills what isBoss() accepts and leaves other monsters alone, unlike the plain killAll(*role)
    // that some tests use. The leading :: selects the free function, not a member of the fixture
    // with the same name.
    void killBosses() {
        ::killAll(role->get<demo::Player>(), isBoss);
        // The wait comes before the closing, because the window about the VIP level opens only
        // after the client has heard of the kills. Left open, it could cover what the test taps
        // next.
        seconds(1);
        UIopenManager::closeDialog("vipshengji");  // the bosses may have raised the player's VIP level
    }
};

// Follows one boss through its whole cycle, from alive to dead and back, and then checks how a
// task changes the window's selection. The order matters: the reminder is set before the fight, so
// that the reopened window can show that it was kept.
TEST_F(Bosses, TheirWindowLeadsToThemAndTellsWhenTheyComeBack) {
    enter(12);
    openTab(classicTab);
    picture("bosses");
    // While the boss is alive, the button bears the name of his scene. After his death the same
    // button shows the time until he returns.
    EXPECT_EQ(the<UIButton>(goToBossButton).label(), "幽林");
    tap(remindBox);
    seconds(1);
    tap(goToBossButton);
    waitForScene(MAP_WOOD);
    seconds(1);

    killBosses();
    // Exactly one gravestone is expected, for the one boss killed here.
    until("a gravestone stands there", [] { return ThingUtil::getThingsByKind(AnKind::SHIBEI).size() == 1; });
    seconds(1);
    picture("bosses_stele");
    openTab(classicTab);
    // Only the end of the label is compared, because the time in front of it runs down.
    until("the window tells when the boss comes back",
          [&] { return the<UIButton>(goToBossButton).label().ends_with("后复活"); });
    EXPECT_TRUE(the(remindBox).selected());
    picture("bosses_killed");
    EXPECT_TRUE(isShown(firstBossKilledImage));
    // Scripts must see the same state as the window: for the first boss of this list, st is 2
    // while he is dead.
    EXPECT_EQ(Script::eval("BossTiaoZhanMangeS.getShowDic('jingdian')[1][0].st").text(), "2");
    // The window isn't reopened here, so the image has to vanish through an update that reaches
    // the open window. The larger limit of 70 leaves time for the boss to come back.
    until(
        "the open window shows that the boss is back", [&] { return !isShown(firstBossKilledImage); }, 70);

    // While the main task sends the player to a certain boss, the window selects this boss.
    auto& tasks = role->get<demo::Tasks>();
    // A story task that the player already has would compete with the one taken below, so it is
    // given up first. A player without such a task needs no change.
    if (auto story = tasks.ofType(TaskTrackItemVO::T_truck)) tasks.giveUp(story->id);
    constexpr int32_t bossTask = 100000128;
    tasks.take(bossTask);
    setDay(*role, 7);  // the temple of this boss opens on the seventh day
    until("the task sends the player to the boss", [] { return BossTiaoZhanMangeS::isTeshuTask(); });
    // The window is closed and opened again so that it chooses its boss with the new task in
    // force.
    UIopenManager::closeDialog(bossesWindow);
    openTab(templesTab);
    until("the boss of the task is selected", [&] { return text(bossNameLabel).starts_with("骷髅领主"); });
    // While the task applies, the player can't switch to the personal bosses. The tab is free
    // again at the end of the test, when the scrolls are used up.
    EXPECT_TRUE(the<UIButton>(personalBossesTab).disabled());
    // An assertion that ends the test, because the checks after it make sense only if the three
    // scrolls could be used. Three are all that the player has.
    ASSERT_TRUE(demo::useBossScrolls(*role, 3));
    until("the player has no scroll left for the way there", [] { return !BossTiaoZhanMangeS::isTeshuTask(); });
    UIopenManager::closeDialog(bossesWindow);
    openTab(templesTab);
    EXPECT_FALSE(the<UIButton>(personalBossesTab).disabled());
}

// Digging up the corpse of this boss costs a charm. The player is asked whether he pays it, and walks away before he
// says yes. Then his character walks back and digs.
TEST_F(Bosses, SomeCorpsesAreDugUpWithACharm) {
    constexpr int32_t charm = 210200165;
    enter(32);
    // The server moves the player, so that the test doesn't depend on the way to the temple or its
    // price.
    role->get<demo::Player>().travel(originTemple, {13, 13});
    waitForScene(originTemple);
    seconds(2);
    killBosses();
    waitFor(digButton);
    seconds(2);
    picture("corpse");
    tap(digButton);
    confirm();  // without effect, because the player has no charm yet
    EXPECT_EQ(role->get<demo::Bag>().count(charm), 0);
    role->get<demo::Bag>().give(charm, 1);
    seconds(3);
    // The first question was answered without a charm in the bag. A new tap has to ask again, now
    // that the player can pay.
    tap(digButton);
    waitFor(messageWindow);
    // Five steps with .4 seconds each take about two seconds. They come while the question is
    // still open, so that the yes is given at a distance from the corpse.
    for (int steps = 0; steps < 5; ++steps) {
        avatar().moveBydir(AnConst::RIGHT);
        seconds(.4);
    }
    confirm();
    // The charm is counted on the server. The count falls from 1 to 0 only when the dig has been
    // paid for, which shows that the delayed yes still had its effect.
    until("the player has walked back and paid with the charm", [&] { return !role->get<demo::Bag>().count(charm); });
}

// Compares what the window says about prices and bosses with what happens on the way: a free boss,
// one that costs a scroll, and a temple that needs a token.
TEST_F(Bosses, TemplesCostScrollsAndShowTheirBosses) {
    enter(32);
    openTab(levelsTab);
    EXPECT_EQ(text(bossPriceLabel), "无");
    tap(secondBoss);
    seconds(.5);
    EXPECT_EQ(text(bossPriceLabel), "神殿机会x1");
    picture("bosses_levels");
    openTab(templesTab);
    picture("bosses_world");
    EXPECT_EQ(text(scrollsLabel), "3/5");

    // The player has no token for the temple, and buys one.
    role->get<demo::Bag>().give(coin, 1000, Came::Reward);
    // The colour is remembered before the purchase and compared afterwards, so the test needs no
    // knowledge of the particular colours.
    uint32_t colorWithoutToken = the<UILabel>(templeTokenLabel).color();
    tap(goToTempleButton);
    waitFor(buyWindow);
    seconds(.5);
    picture("bosses_token");
    tap(buyButton);
    confirm();
    seconds(1);
    EXPECT_NE(the<UILabel>(templeTokenLabel).color(), colorWithoutToken);
    tap(goToTempleButton);
    waitForScene(MAP_DABAO_MAX);
    seconds(1);
    picture("bosses_temple");
    auto& player = role->get<demo::Player>();
    EXPECT_FALSE(player.scene->near<demo::Monster>(player.cell(), 6).empty()) << "the player arrives near a boss";
    until("the player walks to the boss and fights", [] { return isAutoFighting(); });
    // Goes through the server's monsters and looks each one up in the client. Things that aren't
    // monsters, and monsters that the client doesn't know, give null and pass. The others must be
    // open to attack.
    for (const auto& thing : player.scene->things) {
        Thing* seen = thing->as<demo::Monster>() ? ThingUtil::getThingById(thing->id) : nullptr;
        EXPECT_TRUE(!seen || canAttack(seen)) << thing->id;
    }
    killBosses();
    seconds(2);
    picture("bosses_temple_killed");

    openTab(templesTab);
    // The brackets of the markup belong to the search. With ten bosses the text would contain
    // ">10<", which has "0<" in it but not ">0<", so it doesn't count as empty.
    auto isTempleEmpty = [&] { return text(templeBossesLabel).find(">0<") != std::string::npos; };
    // The empty state must be seen first. Otherwise the next wait could succeed at once with the
    // number from before the fight.
    until("the window shows that no boss is there", isTempleEmpty);
    until(
        "the open window shows that the bosses are back", [&] { return !isTempleEmpty(); }, 70);
    demo::useBossScrolls(*role, 3);
    openTab(levelsTab);
    // The second boss is chosen because he costs a scroll, as his price label showed above. The
    // first one is free and would let the player go.
    tap(secondBoss);
    seconds(.5);
    tap(goToBossButton);
    seconds(1);
    EXPECT_TRUE(isShown(bossesPage))
        << "without a scroll the window stays open, so that the player can choose another boss";
}

// The player goes to each boss that the window lists, and fights it. At the end he may not attack the chosen boss. He
// is told why, and attacks no other monster.
TEST_F(Bosses, ThePlayerFightsTheBossThatHeHasChosenInTheWindow) {
    enter(38);
    setDay(*role, 7);
    seconds(2);
    auto& player = role->get<demo::Player>();
    // Asks the server whether a monster with this id in the player's scene has him as its killer.
    // The scene is tested first, because until() calls this repeatedly while the player travels
    // and may be in no scene.
    auto isFighting = [&](int32_t boss) {
        return player.scene && any(player.scene->things, [&](const auto& thing) {
                   auto* foe = thing->template as<demo::Monster>();
                   return foe && foe->record.cid == boss && foe->record.killer == player.id;
               });
    };
    // Takes the bosses from the client's own table, so that a boss added there is covered without
    // a change here.
    for (const Value::Field& row : table("scene_elite").fields()) {
        // A row without a scene gets 0 without a question to the session, and rows with 0 are
        // passed over. For the others getIndexs() gives the tab; it also notes the boss in
        // gotoIndex, so it is called just before the window opens.
        int32_t boss = row.key.i(), tab = row.value["scene"].size() ? session<BossTiaoZhanMangeS>().getIndexs(boss) : 0;
        if (!tab) continue;
        // The first step of the way is a pair: its first number finds the row in "post", its
        // second the entry in that row's "type1". This entry is the id of the item to pay with, or
        // 0 if the way is free.
        const Value &door = row.value["path"][0], &station = table("post")[door[0].i()];
        // The way to some bosses costs items.
        if (int32_t price = station["type1"][door[1].i()].i()) role->get<demo::Bag>().give(price, 2);
        openTab(tab);
        tap(goToBossButton);
        until("the player fights " + row.value.s("name"), [&] { return isFighting(boss); });
        // Back to the village after each boss, so that the fight ends and the next way starts from
        // the same place.
        player.travel(MAP_VILLAGE, {20, 20});
        waitForScene(MAP_VILLAGE);
        seconds(1);
    }

    // Without scrolls the player may not attack the guardian of the temple.
    demo::useBossScrolls(*role, static_cast<int32_t>(MoneyUtil::bossScrolls()));
    player.travel(originTemple, {13, 13});
    waitForScene(originTemple);
    seconds(1);
    BossTiaoZhanMangeS::walk(originTemple, originGuardian);
    until("the player is told that he has no scroll", [] { return isToldOf("神殿机会不足"); });
    EXPECT_FALSE(isAutoFighting());
    // Two taps, since a second tap on a foe that is already selected may act differently from the
    // first. Other monsters are skipped by their id, so a fight with one of them can't come from a
    // tap on it.
    for (int taps = 0; taps < 2; ++taps)
        for (Thing* foe : ThingUtil::getThingsByKind(AnKind::MONSTER))
            if (foe->data().cid == originGuardian) avatar().clickThing(*foe);
    // Right after the taps no fight could be seen yet. The four seconds give a wrong one time to
    // start.
    seconds(4);
    EXPECT_FALSE(isAutoFighting()) << "a tap on the boss doesn't start a fight with other monsters either";
}

TEST_F(Bosses, SomeAreFoughtInADungeonOfThePlayersOwn) {
    enter(22);
    openTab(personalTab);
    picture("bosses_personal");
    tap(enterPersonalBossButton);  // the first boss is selected, and needs no level
    constexpr int32_t personalDungeon = 22001, scroll = 210200102;
    waitForScene(personalDungeon);
    seconds(1);
    auto& player = role->get<demo::Player>();

    // The boss drops a rare item, which the window then lists on the page of drops.
    ItemRecord rareItem{};
    // The braces above set all other fields to zero, so the item is described by its id alone.
    rareItem.cid = scroll;
    // Notes the drop directly, because real loot may differ from run to run. It has to happen
    // before killBosses(), while the boss still stands in the scene. at(0) throws if no monster is
    // near, which fails the test at this place.
    demo::noteDrops(*player.scene->near<demo::Monster>(player.cell(), 60).at(0), player.id, {rareItem});
    killBosses();
    waitFor(claimDungeonButton);
    seconds(1);
    openTab(dropsTab);
    // Searches for the item's name, because the label holds more text than this.
    EXPECT_NE(text(firstDropLabel).find("勇者卷轴"), std::string::npos);
    picture("bosses_drops");
}

TEST_F(Bosses, KillingThemBringsPointsForAShield) {
    enter(25);
    open(shieldWindow);
    waitFor(getShieldButton);
    picture("bosses_shield_none");
    tap(getShieldButton);
    waitFor(raiseShieldButton);
    EXPECT_EQ(text(shieldPointsLabel), "0/60");
    // With 0 of 60 points the shield can't be raised. The tap opens the window with ways to get
    // points instead.
    tap(raiseShieldButton);
    waitFor(waysWindow);
    seconds(1);
    picture("bosses_shield_ways");
    tap(closeWaysButton);
    // Each of the five kills counts 15 points, which makes 75. The next tier takes 60 of them, so
    // 15 remain towards the 100 of the tier after it.
    for (int i = 0; i < 5; ++i) demo::did(*role, demo::Deed::Killed, minotaurLord);
    until("the player has points", [&] { return text(shieldPointsLabel) == "75/60"; });
    seconds(1);
    tap(raiseShieldButton);
    until("the shield has the next tier", [&] { return text(shieldNameLabel) == "屠魔之盾·2阶"; });
    EXPECT_EQ(text(shieldPointsLabel), "15/100");
    seconds(2);
    picture("bosses_shield");
}

// Three windows have rewards for killed bosses: the hunt, the trials, and the window for those who are the first on the
// server to kill a boss.
TEST_F(Bosses, HuntingThemBringsRewards) {
    enter(32);
    // The kills are noted without any fight, and before a window is opened. Hunt and trials must
    // count what happened before the player looked at them.
    for (int32_t boss : {minotaurLord, templeCaptain, antQueen}) demo::did(*role, demo::Deed::Killed, boss);
    seconds(1);
    tap(showButtonsButton);
    seconds(1);
    picture("bosses_buttons");
    tap(huntsButton);
    waitFor(claimHuntButton);
    seconds(1);
    picture("bosses_all_people");
    // Claiming the reward brings the next two bosses into the same page, which is why the other
    // button appears in place of this one.
    tap(claimHuntButton);
    waitFor(huntButton);
    closeNotices();
    EXPECT_TRUE(isShown(firstHuntedImage)) << "the first of the next two bosses was killed, too";
    EXPECT_FALSE(isShown(secondHuntedImage));
    picture("bosses_all_people_next");

    tap(trialsTab);
    waitFor(trialsPage);
    seconds(1);
    picture("bosses_trials");
    tap(claimFirstTrialButton);
    waitFor(firstTrialClaimedImage);
    closeNotices();
    // A trial that isn't finished has a button that leads to its bosses, here to the page of the
    // temples.
    tap(goToSecondTrialButton);
    waitFor(templesPage);

    // The name for opening differs from the name of the window that appears.
    open("bossshousha");
    waitFor(firstKillsWindow);
    tap(secondFirstKillsTab);
    seconds(1);
    picture("bosses_first_kills");
}

// Works on the client's tables and events alone, without a fight: a monster is added whose "jid"
// names a listed boss, and the client must then treat both ids as one boss.
TEST_F(Bosses, AMonsterWithTheLookOfAListedBossCountsAsThisBoss) {
    constexpr int32_t listed = 500910009, twin = 500919999, scene = 10120;
    enter(32);
    Value monsters = table("robot");
    monsters.set(std::to_string(twin), Value::object({{"name", "双子飞龙"}, {"jid", listed}}));
    // The client loads the changed table.
    Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"robot", monsters}})));
    auto& bosses = session<BossTiaoZhanMangeS>();
    EXPECT_EQ(bosses.getIndexs(twin), BossTiaoZhanMangeS::tabOf(listed));
    // Checks what the getIndexs() call above has left behind. The id noted is that of the listed
    // boss, not that of the twin, so the window can select it.
    EXPECT_EQ(bosses.gotoIndex, listed);
    // No time of death is known before the event. The event then names the twin, yet the time must
    // be found under the listed boss.
    EXPECT_FALSE(bosses.getDieTimeNum(listed, scene));
    SendEvent(Events::boss_died, scene, twin);
    EXPECT_TRUE(bosses.getDieTimeNum(listed, scene));
}

TEST_F(Bosses, TrophiesAreExchangedForPoints) {
    enter(32);
    constexpr int32_t trophies = 2015, fang = 210204113, treasureKey = 210200113;
    // Three kills provide the trophies for the two exchanges that follow.
    for (int i = 0; i < 3; ++i) demo::did(*role, demo::Deed::Killed, antQueen);
    seconds(1);
    openPage(trophies, "bossshoulie");
    tap(exchangeThirdTrophyButton);
    until("the exchange has brought three points", [&] { return text(trophyPointsLabel) == "当前积分：3"; });
    closeNotices();
    tap(exchangeSecondTrophyButton);
    until("the first chest can be opened", [&] { return text(trophyChestLabel) == "可领取"; });
    closeNotices();
    picture("bosses_trophies");
    tap(trophyChest);
    until("the chest is open", [&] { return text(trophyChestLabel) == "已领取"; });

    // The player exchanges one fang for a potion and three fangs for a key, in quick succession.
    role->get<demo::Bag>().give(fang, 4);
    // The second request is sent before the first is answered. Together they need 1 + 3 = 4 fangs,
    // the number given above, and the total of 9 is reached only if both count.
    SendEvent(Events::send_bosssing_award, potion, 1);
    SendEvent(Events::send_bosssing_award, treasureKey, 3);
    until("both exchanges have brought points", [&] { return text(trophyPointsLabel) == "当前积分：9"; });
}

TEST_F(Bosses, AButtonLeadsToTheBossesOfWhichThePlayerIsReminded) {
    enter(12);
    // Sends the event directly instead of ticking the box in the window, which another test does.
    SendEvent(Events::sendBosstixing, minotaur, true);  // the player wants to be reminded of this boss
    waitFor(remindersButton);
    seconds(1);
    picture("bosses_awaited");
    tap(remindersButton);
    waitFor(firstReminderIsBackImage);
    seconds(1);
    picture("bosses_reminders");
    tap(firstReminder);
    waitFor(bossPage);
    // Choosing a boss must also close the list of reminders.
    EXPECT_FALSE(isShown(remindersWindow));
}

TEST_F(Bosses, GuidesTellHowManyAreLeftOnTheIslandAndInTheVilla) {
    enter(32);
    // The clock of the tests starts at about 16:00, so five hours lead to 21:00. From there to
    // 20:00 on the next day are 23 hours or 1380 minutes; a few seconds have passed already, so
    // the label below says 1379.
    passDays(5. / 24);  // to the time when all bosses of the villa have appeared today
    auto& player = role->get<demo::Player>();
    player.travel(role->server.world.scene(MAP_PELMAR), {10, 22});
    waitForScene(MAP_PELMAR);
    tap(villaGuideButton);
    waitFor(villaBosses);
    seconds(1);
    picture("bosses_villa");
    auto timeLeft = text(villaLordLabel);
    EXPECT_TRUE(timeLeft.starts_with("1379分")) << timeLeft;  // the lord comes again tomorrow evening

    // The server sends a list of bosses, in which the minotaur doesn't belong to the villa. The guide doesn't show it.
    constexpr int32_t doorkeeper = 500960031, lord = 500960032;
    // Three bosses are sent and one must be left out, so the guide has two rows and the third
    // stays hidden. Without the filter the minotaur would push the lord into that row.
    role->send(listElites, MAP_PELMAR, std::vector<EliteMonster>{{doorkeeper}, {minotaur}, {lord, 0, 2000}});
    seconds(1);
    EXPECT_FALSE(isShown(thirdVillaBoss));
    killBosses();
    until("the guide says that the bosses are dead", [&] { return text(villaBossLabel) == "已被击败"; });

    // The realms of the island are scenes of their own. The label belongs to the third row of the
    // guide, so it must keep describing this realm while the player moves from the first scene
    // into it.
    constexpr int32_t thirdRealm = Map_BIRNAL + 30;
    player.travel(role->server.world.scene(Map_BIRNAL), {28, 38});
    waitForScene(Map_BIRNAL);
    waitFor(islandGuide);
    seconds(1);
    picture("bosses_island");
    EXPECT_EQ(text(thirdRealmLabel), "剩余2只");
    player.travel(role->server.world.scene(thirdRealm), {10, 10});
    waitForScene(thirdRealm);
    seconds(1);
    killBosses();
    closeNotices();
    EXPECT_EQ(text(thirdRealmLabel), "剩余0只");
}

TEST_F(Bosses, OneGuardsAChest) {
    enter(32);
    // 475 minutes are 7 hours and 55 minutes. The five minutes added further down then cross
    // midnight, and the number of openings starts anew.
    server->advance(475 * 60'000);  // some minutes before midnight
    openTab(chestTab);
    picture("bosses_treasure");
    tap(enterChestDungeonButton);
    waitForScene(MAP_XIULUO);
    waitFor(chestGuide);
    seconds(1);
    killBosses();
    until("the guide says that the guard is dead", [&] { return text(chestGuardLabel) == "已被击杀"; });
    tap(goToChestButton);
    waitFor(openChestButton);
    seconds(1);

    // The player opens the chest. The server answers after three seconds, and its answer contains no prize.
    server->held = {openXiuluo};
    // The request goes out while its answer is held back, so the light keeps running for three
    // seconds. The answer sent by hand reports one opening, which leaves 4 of 5.
    tap(openChestButton);
    seconds(3);
    server->held.clear();
    role->send(openXiuluo, ChestPrize{.opens = 1});
    until("the light has stopped, and four openings are left today",
          [&] { return text(openingsLeftLabel) == "今日还可开启4次"; });
    EXPECT_FALSE(tapAtOnce(openChestButton)) << "the next opening has a price, which the player must be able to read";
    closeNotices();
    picture("bosses_chest");
    server->advance(5 * 60'000);
    until("the new day has brought new openings", [&] { return text(openingsLeftLabel) == "今日还可开启5次"; });
    // A whole day later the guard has returned. The chest must be closed to the player again until
    // he has killed it once more.
    server->advance(24 * 3'600'000);
    waitForEnd(chestWindow);  // because the guard is back
    seconds(1);
    killBosses();
    until("the guard is dead again", [&] { return text(chestGuardLabel) == "已被击杀"; });
    tap(goToChestButton);
    waitFor(chestWindow);
    // Leaving the scene must close the chest's window as well.
    role->get<demo::Player>().travel(MAP_VILLAGE, {20, 20});
    waitForEnd(openChestButton);
}

// A guild has bosses in several scenes, and a scene in which monsters attack in waves.
TEST_F(Bosses, GuildsHaveTheirOwn) {
    enter(32);
    // The guild has to exist before its dungeons can be asked for.
    makeGuild(*role);
    // The request names the base number, while the scenes themselves follow it: the first boss is
    // in scene + 1, the next one in + 2. The waves below are numbered in the same way.
    askForDungeon(MAP_HANGHUIBOSS);
    waitForScene(MAP_HANGHUIBOSS + 1);
    waitFor(guildBossGuide);
    until("the guide knows the boss", [&] { return text(guildBossLabel) == "行会公敌 已经出现"; });
    picture("bosses_guild");
    seconds(2);
    killBosses();
    waitFor(bossesDeadWindow);
    auto& player = role->get<demo::Player>();
    EXPECT_TRUE(player.scene->near<demo::Drop>(player.cell(), 10).empty())
        << "the loot is picked up before the message is shown";
    seconds(.5);
    picture("bosses_guild_over");
    tap(closeBossesDeadButton);
    until("the guide says that the boss is dead", [&] { return text(guildBossLabel) == "行会公敌 已被击杀"; });
    tap(nextGuildBossButton);
    waitForScene(MAP_HANGHUIBOSS + 2);
    until("the guide knows the next boss", [&] { return text(guildBossLabel) == "行会宿敌 已经出现"; });
    tap(leaveGuildBossButton);
    waitForScene(MAP_VILLAGE);

    askForDungeon(MAP_SHOUWEI);
    waitForScene(MAP_SHOUWEI + 1);
    waitFor(guildWavesGuide);
    // The label runs from "第1/4波" to "第4/4波". Each round kills all monsters, not just bosses,
    // because the next wave is awaited at the start of the following round.
    for (int wave = 1; wave <= 4; ++wave) {
        until("the next wave comes", [&] { return text(guildWaveLabel) == "第" + std::to_string(wave) + "/4波"; });
        seconds(1);
        if (wave == 2) picture("bosses_guild_waves");
        killAll(*role);
    }
    // The player leaves the game after the last wave. When he comes back, he is led out of the scene.
    stop();
    enterGame();
    waitForScene(MAP_VILLAGE);
}

// The bosses for players of all servers appear on certain days of the week, but not in the first days of the server.
TEST_F(Bosses, SomeAreForPlayersOfAllServers) {
    // Starting at about 16:00, seven and a half hours lead to 23:30. Ten and a half hours less 30
    // seconds then lead to 9:59:30, so that the page is open while the bosses appear at ten.
    constexpr int64_t hour = 3'600'000, toLateEvening = 7 * hour + hour / 2, toMorning = 10 * hour + hour / 2 - 30'000;
    // Set on the server before the login, since the bosses don't come in its first days.
    server->setDay(8);
    server->advance(toLateEvening);
    enter(40);
    // A tab of another window. It has the same number as classicTab but nothing to do with it.
    constexpr int foreignBossesTab = 2;
    open(crossServerWindow, foreignBossesTab);
    waitFor(foreignBossesPage);
    auto time = [&] { return text(foreignBossTimeLabel); };
    until("the page tells the day on which the bosses come next", [&] { return time() == "星期六10:00开启"; });
    EXPECT_FALSE(isShown(foreignBossKilledImage));
    server->advance(toMorning);
    // The limit of 40 covers the 30 seconds that are left until ten o'clock.
    until(
        "the bosses have appeared at ten", [&] { return time() == "正在进行"; }, 40);
    picture("bosses_foreign");
    tap(goToForeignBossButton);
    waitForScene(MAP_KFBOSS);
    EXPECT_FALSE(isShown("kuafurongyao"));
    seconds(1);
    auto& player = role->get<demo::Player>();
    // Deals a known damage through the server. The player also fights by himself, so the label is
    // compared with "at least 1500" and not with an exact number.
    demo::hurt(*player.scene->near<demo::Monster>(player.cell(), 60).at(0), 1500, demo::Hurt::Plain, player);
    until("the guide shows this damage, and that of automatic fighting",
          [&] { return std::stoi(text(foreignBossDamageLabel)) >= 1500; });
    until("the player has the first rank", [&] { return text(foreignBossRankLabel) == "1"; });
    picture("bosses_battlefield");
    open(crossServerWindow, foreignBossesTab);
    until("the first boss is selected, because the player is alive",
          [&] { return text(foreignBossNameLabel) == "赤焰龙王"; });
    // The page stays open during the kill, because the selection has to move on without being
    // opened again.
    killAll(*role);
    until("the open window selects the next boss when the first one is dead",
          [&] { return text(foreignBossNameLabel) == "寒渊巫妖"; });

    // Loot lies on the ground when the player leaves: his own, loot for everybody, and an item that was thrown away.
    constexpr int32_t loot = 210200142, thrownAway = 0;
    int64_t before = heldOf(loot);
    // Drops the same item three times with different owners: the player, everybody, and 0 for the
    // thrown away one. Two of the three must reach the bag. int64_t{} gives the list one common
    // type, without which the loop wouldn't compile.
    for (int64_t owner : {player.id, demo::forAll, int64_t{thrownAway}})
        demo::dropItems(*player.scene, player.cell(), {demo::dropped(loot)}, owner);
    UIopenManager::closeDialog(crossServerWindow);
    tap(leaveForeignBossButton);
    waitForScene(MAP_CAMP);
    // Time for the loot left behind to arrive after the change of scene.
    seconds(3);
    EXPECT_EQ(heldOf(loot), before + 2) << "the player gets the loot, but not the item that was thrown away";
    open(crossServerWindow, foreignBossesTab);
    until("the second boss is still selected", [&] { return text(foreignBossNameLabel) == "寒渊巫妖"; });
    // Saturday's bosses are dead, so the page already names the next day, and a request to enter
    // is refused with a message.
    EXPECT_EQ(time(), "星期日10:00开启");
    askForBattle(MAP_KFBOSS);
    until("the player is told that the boss isn't there", [] { return isToldOf("首领现在不在"); });
}

}  // namespace
