/*
 * Plays through the client's pages of rewards, exchanges and sales as a player would, and checks
 * the outcome. A test enters with a player of a certain level, gives him items or ingots, reports
 * deeds or moves the calendar, and then taps components by their paths. Results reach the client
 * with a delay, so a test waits with until() or waitFor() before it goes on. The progress of a
 * reward is read from the client's own list through stateOf(), whereas purchases are judged by the
 * number of items and by the texts on the page.
 */
#include "Bag.h"
#include "base/amf.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "OnOrder.h"
#include "Play.h"
#include "Recharged.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/Basebox.h"
#include "script/Script.h"

namespace {

using RunningActivities = XinHuoDongGanS;  // the client's list of activities

// Holds the ids and paths that the tests share. In a path the window comes first and the rows of a
// list count from item0, so item4 is the fifth row. A path that is wrong here fails only when a
// test waits for it or taps it.
struct Activities : Play {
    // The activities
    static constexpr auto signIn = RunningActivities::qiandaoId;
    static constexpr auto training = RunningActivities::lianzhi;
    static constexpr auto recycling = RunningActivities::HuiShouId;
    static constexpr auto mergeLogin = RunningActivities::HeFuDengluId;
    static constexpr auto mergeExchange = RunningActivities::HeFuDuiHuanId;
    static constexpr auto mergeSale = RunningActivities::HeFuTimeId;
    static constexpr auto mergeRecharge = RunningActivities::hefuLjCz;

    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto trainingWindow = "suffer";
    static constexpr auto artifactsWindow = "shengqijihuo";
    static constexpr auto activityPointsWindow = "huoyuedu";
    static constexpr auto featuresWindow = "gongnengzonglan";
    static constexpr auto firstSignInButton = "fuli_qiandao_new/list_jiangli/item0/btn_qd";
    static constexpr auto secondSignInButton = "fuli_qiandao_new/list_jiangli/item1/btn_qd";
    static constexpr auto firstSignInPrize = "fuli_qiandao_new/list_jiangli/item0/img_wp";
    static constexpr auto buyMergeOfferButton = "hefu_5/list_libao/item0/but_goumai";
    static constexpr auto openPacketButton = "hongbao/btn_c";
    static constexpr auto packetPrize = "hongbao/item";
    static constexpr auto armourTab = "huishou_huodon1/btn_2";
    static constexpr auto oreTab = "huishou_huodon1/btn_5";
    static constexpr auto recyclingRecordsButton = "huishou_huodon1/but_qiandao";
    static constexpr auto recycleButton = "huishou_huodon1/list_item/item0/but_qiandao";
    static constexpr auto recyclingsLeftLabel = "huishou_huodon1/list_item/item0/lab_cs";
    static constexpr auto firstRecordName = "huishou_jilu/list_item/item0/lab_cs0";
    static constexpr auto secondRecord = "huishou_jilu/list_item/item1";
    static constexpr auto buyCircleButton = "huodong_expfazhen/but_gm";
    static constexpr auto circleBoughtImage = "huodong_expfazhen/yijihuo";
    static constexpr auto nothingHereImage = "huodongjuanzhou_di/zanwu";
    static constexpr auto activityPointsLabel = "huoyuedu_mubiao/lab_dq";
    static constexpr auto claimMergeDayButton = "kaifu_dengji/list_dj/item0/btn_lq";
    // This button and claimMergeDayButton lie in the same row of the same window. The test
    // therefore opens the exchange with wordsPage, which belongs to the exchange alone.
    static constexpr auto exchangeWordsButton = "kaifu_dengji/list_dj/item0/but_qiandao";
    static constexpr auto wordsPage = "kaifu_washi_list";
    // Four activities show this same page, so it tells that such a page is open, but not which
    // activity it belongs to.
    static constexpr auto bossPage = "kaifu_tolchen";
    static constexpr auto goToBossButton = "kaifu_tolchen/btn_ck";
    static constexpr auto trainingPage = "lianzhi_2";
    static constexpr auto trainButton = "lianzhi_2/btn_lianzhi";
    static constexpr auto firstShareOfPool = "lianzhi_2/list_lz/item0";
    static constexpr auto packetCountLabel = "mobile_shang/lab_num";
    static constexpr auto packetsButton = "mobile_shang/tujianhongbao";
    // Only the beginning of a path. The test appends the number of the tab, such as 1 for
    // "nvshencifu_di/btnbox/item1".
    static constexpr auto exclusiveTab = "nvshencifu_di/btnbox/item";
    static constexpr auto rankingPage = "tehui_chongzhipaiming/list_xz/item0";
    static constexpr auto ownRankLabel = "tehui_chongzhipaiming/paiming";
    static constexpr auto mergeRechargePage = "tehui_leijichongzhi";
    static constexpr auto competitionTab = "fuli/btn_jj";
    static constexpr auto goToFirstFeatureButton = "xinneirong/list_nr/item0/but_qw";
    static constexpr auto fifthFeature = "xinneirong/list_nr/item4";
    static constexpr auto conquestWindow = "zhengfuzhilu";
    // Only the beginning of a path, too. The test appends the number of the prize and the name of
    // its button.
    static constexpr auto conquestPrize = "zhengfuzhilu/list_jl/item";
    static constexpr auto firstTaskProgress = "zhengfuzhilu/list_renwu/item0/lab_num";
    static constexpr auto firstTaskLabel = "zhengfuzhilu/list_renwu/item0/lab_yaoqiu";
    static constexpr auto claimLevelButton = "zhengfuzhilu/list_renwu/item2/but_qiandao";
    static constexpr auto levelClaimedLabel = "zhengfuzhilu/list_renwu/item2/lab_ylq";

    // The state of a reward: NotYet, Claimable or Taken. `place` counts the rewards that the activity offers today,
    // beginning with 0.
    static int32_t stateOf(int32_t activity, int32_t place) {
        RunningActivities::Rows rows = session<RunningActivities>().getOtherHDArr(activity);
        // The list may begin with a later index than 0, so places are counted from its first row.
        // If that row has the index 7, place 2 asks for the state of index 9. This needs rows with
        // consecutive indexes. Without rows the place itself is the index.
        int32_t firstOfToday = rows.empty() ? 0 : rows[0].kindex;
        return session<RunningActivities>().stateOf(activity, firstOfToday + place);
    }
};

// A new day begins three times, and each time another window is open: the calendar for signing in, the training and the
// activity points.
TEST_F(Activities, PagesThatAreOpenAtMidnightShowTheNewDay) {
    enterGrown(20);
    openPage(signIn, firstSignInButton);
    tap(firstSignInButton);
    until("the player has signed in", [] { return stateOf(signIn, 0) == XinHuoDong::Taken; });
    closeNotices();
    passDays(1);
    // The page isn't opened again after midnight. The tap works only if the open page has made the
    // second day available by itself.
    tap(secondSignInButton);
    until("the player has signed in again", [] { return stateOf(signIn, 1) == XinHuoDong::Taken; });
    closeNotices();

    openPage(training, trainingPage);
    // The training page stays open while the day changes, and must go away without a tap.
    passDays(1);
    waitForEnd(trainingPage);  // the first week of the server is over, because the test began on its sixth day

    demo::did(role(), demo::Deed::Killed, goblin, 20);
    open(activityPointsWindow);
    until("the player has 10 points for entering the game and 30 for killing monsters",
          [&] { return text(activityPointsLabel) == "40"; });
    // The window stays open here as well, so the label must fall from 40 to 10 on its own.
    passDays(1);
    until("only the points for entering the game on the new day are left",
          [&] { return text(activityPointsLabel) == "10"; });
}

// The table sign_in has the rewards of each day. Usually they are a list of items, but a single item may be written
// without a list.
TEST_F(Activities, ASignInRewardMayBeASingleItem) {
    enterGrown(20);
    Value cycles = table("sign_in"), days = cycles[1], day = days[0];
    // The bare id takes the place of the list that usually stands here, which is the case under
    // test.
    day.set("award_items", potion);
    day.set("award_num", 7);
    // The first cycle now consists of this single day. That is enough, because the test looks only
    // at the first row of the page.
    cycles.set("1", std::vector{day});

    // The client loads the changed table, and the page shows the new reward.
    Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"sign_in", cycles}})));
    openPage(signIn, firstSignInButton);
    auto shown = the<Basebox>(firstSignInPrize).data();
    // Stops the test if the picture shows no item, because the next line reads through the
    // pointer.
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->cid, potion);
}

// The variables and the function that the first script defines are used by the later calls, so
// that script must run first. state() looks the value up anew at each call, which is why until()
// can wait for it to change from 1 to 2.
TEST_F(Activities, AScriptClaimsARewardForLoggingIn) {
    enterGrown(20);
    Script::execute(
        "var hid = XinHuoDongGanS.denglujl; var day = XinHuoDongGanS.getOtherHDArr(hid)[0].kindex;"
        "function state() { return XinHuoDongGanS.getAwartdBySounInd(hid).state[day]; }");
    EXPECT_EQ(Script::eval("state()").text(), "1") << "the reward can be claimed";
    Script::execute("XinHuoDongGanS.sendDatas(hid, day, 1);");  // claims the reward
    until("the reward is claimed", [] { return Script::eval("state()").text() == "2"; });
    EXPECT_EQ(Script::eval("XinHuoDongGanS.getAwartdBySounInd(99)").text(), "null") << "there is no activity 99";

    // tehuiBoor() tells whether an activity has a red dot, here the one with the special offers.
    EXPECT_TRUE(Script::eval("XinHuoDongGanS.tehuiBoor(XinHuoDongGanS.tehuiId)").truthy());
    // The flag is set on XinHuoDongGan, but the question goes to XinHuoDongGanS. The red dot must
    // go out although nothing else has changed.
    Script::execute("XinHuoDongGan.tehuibo = true;");  // the player has looked at the offers
    EXPECT_FALSE(Script::eval("XinHuoDongGanS.tehuiBoor(XinHuoDongGanS.tehuiId)").truthy());
}

// The activity pays 1000 coins for 10 pieces of ore.
TEST_F(Activities, TheRecyclingActivityPaysForOre) {
    constexpr int32_t ironOre = 210200130, oreRow = 10;  // the row of the exchange in the table of the activity
    demo::Role& role = enterGrown(20);
    openPage(recycling, recycleButton);
    picture("recycle_event");
    // 25 pieces are enough for two exchanges and leave a rest: 25 - 10 = 15, then 15 - 10 = 5,
    // which is less than the price of 10.
    role.get<demo::Bag>().give(ironOre, 25);
    tap(oreTab);
    until("ore can be handed in", [&] { return stateOf(recycling, oreRow) == XinHuoDong::Claimable; });
    // Read before the tap, so that the test depends only on the gain and not on how many coins the
    // player starts with.
    int64_t coins = count(coin);
    tap(recycleButton);
    until("the ore is paid for", [&] { return count(coin) == coins + 1000; });
    EXPECT_EQ(count(ironOre), 15);
    until("the page shows 299 remaining exchanges", [&] { return text(recyclingsLeftLabel) == "剩余299次"; });
    tap(recycleButton);
    until("the remaining 5 pieces are too few for another exchange",
          [&] { return stateOf(recycling, oreRow) == XinHuoDong::NotYet; });
    tap(recyclingRecordsButton);
    // The two exchanges above have left two records. Waiting for the second row makes sure that
    // both have arrived before the first is read.
    waitFor(secondRecord);
    closeNotices();
    picture("recycle_event_log");
    EXPECT_EQ(text(firstRecordName), myself().nickname);
}

TEST_F(Activities, TheRecyclingActivityAsksBeforeItTakesUsefulArmour) {
    constexpr int32_t armour = 102000002;
    enterGame();
    role().get<demo::Bag>().give(armour, 1);
    openPage(recycling, recycleButton);
    tap(armourTab);
    tap(recycleButton);
    // A fixed pause instead of until(), because the check below is that the armour has not been
    // taken yet.
    seconds(.5);
    picture("recycle_event_dear");
    // The question must name the piece, here "leather armour". Purse accepts the loss of an item
    // only if the player could read its name or see its picture before he tapped.
    EXPECT_TRUE(isSaid(the(messageWindow), "皮甲"));
    EXPECT_EQ(count(armour), 1);
    confirm();
    until(
        "the armour is recycled", [&] { return !count(armour); }, 3);
}

// Each step of the training costs more ingots than the one before.
TEST_F(Activities, TrainingRaisesTheLevelInFiveSteps) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(ingot, 1000);
    seconds(1);
    open(trainingWindow);
    waitFor(trainingPage);
    picture("training");
    int32_t level = myself().lvl;
    for (int step = 0; step < 5; ++step) {
        tap(trainButton);
        confirm();
        // The number of the step is also the place of its reward. The next tap must wait for this
        // state, or it would come before the server has finished the current step.
        until("this step is done", [&] { return stateOf(training, step) == XinHuoDong::Taken; });
        closeNotices();
    }
    EXPECT_GT(myself().lvl, level);
    // The five prices add up to 380, so 620 ingots are left. A step that is charged twice or not
    // at all changes this sum.
    EXPECT_EQ(count(ingot), 1000 - 10 - 30 - 60 - 100 - 180);
    until("the page shows the player's share of the common pool", [&] { return isShown(firstShareOfPool); });
    picture("training_over");
}

// The server is merged with others on its hundredth day. For a week there are rewards for logging in, an exchange of
// Chinese characters that the player has collected, and a sale.
TEST_F(Activities, AMergeOfServersBringsActivities) {
    demo::Role& role = enterGrown(20);
    constexpr int32_t firstWord = 250300216, lastWord = 250300219, treasureKey = 210200113;
    role.get<demo::Bag>().give(ingot, 1000);
    setDay(role, 100);
    openPage(mergeLogin, claimMergeDayButton, "hefu");
    picture("merge_days");
    tap(claimMergeDayButton);
    until("the first day is rewarded", [&] { return stateOf(mergeLogin, 0) == XinHuoDong::Taken; });

    openPage(mergeExchange, wordsPage, "hefu");
    // The ids of the characters are consecutive, so the loop reaches all four. The player gets two
    // of each, and the one that remains shows that the exchange has taken a single piece and not
    // the whole stack.
    for (int32_t word = firstWord; word <= lastWord; ++word) role.get<demo::Bag>().give(word, 2);
    until("the player has all characters", [&] { return stateOf(mergeExchange, 0) == XinHuoDong::Claimable; });
    closeNotices();
    picture("merge_words");
    tap(exchangeWordsButton);
    until("one of each character is exchanged", [&] { return count(firstWord) == 1 && count(lastWord) == 1; });
    closeNotices();

    openPage(mergeSale, buyMergeOfferButton, "hefu");
    picture("merge_sale");
    // Both numbers are read just before the purchase, so that the rewards claimed above don't
    // matter. The offer brings 5 keys for 50 ingots.
    int64_t ingots = count(ingot), keys = count(treasureKey);
    tap(buyMergeOfferButton);
    confirm();
    until("the offer is bought", [&] { return count(treasureKey) == keys + 5; });
    EXPECT_EQ(count(ingot), ingots - 50);
    closeNotices();

    openPage(mergeRecharge, mergeRechargePage, "hefu");
    picture("merge_recharge");
    // The page stays open while the week passes, so it must replace its content itself when the
    // activities end.
    passDays(7);
    waitFor(nothingHereImage);  // the activities are over
}

TEST_F(Activities, TheRoadOfConquestOffersTheNextStageWhenAllTasksAreDone) {
    demo::Role& role = enterGrown(20);
    seconds(1);
    open(conquestWindow);
    waitFor(claimLevelButton);
    picture("road");
    constexpr int32_t oil = 210200082;
    int64_t oils = count(oil);
    tap(claimLevelButton);
    until("the player gets the reward for his level", [&] { return count(oil) == oils + 1; });
    waitFor(levelClaimedLabel);
    demo::did(role, demo::Deed::Killed, skeleton, 3);
    until("the first task counts the killed monsters", [&] { return text(firstTaskProgress).ends_with("/20"); });

    // The player does all tasks of the stage and claims their rewards.
    for (auto [deed, what, count] : {std::tuple(demo::Deed::Killed, minotaur, 20),
                                     {demo::Deed::Used, 1, 10},
                                     {demo::Deed::Spent, 1, 10},
                                     {demo::Deed::Gathered, 1, 5}})
        demo::did(role, deed, what, count);
    closeNotices();
    // The row list_renwu/item2 is left out, because its reward for the player's level has been
    // claimed at the beginning.
    for (const char* row :
         {"list_renwu/item0", "list_renwu/item1", "list_renwu/item3", "list_renwu1/item0", "list_renwu1/item1"}) {
        tap("zhengfuzhilu/" + std::string(row) + "/but_qiandao");
        closeNotices();
    }
    picture("road_done");
    for (int prize = 0; prize < 3; ++prize) {
        tap(conquestPrize + std::to_string(prize) + "/but_lingqu66");
        closeNotices();
    }
    // The text means "defeat 100 enemies". The first task of the stage before asked for 20, so the
    // new text shows that the stage has changed.
    until("the next stage begins", [&] { return text(firstTaskLabel) == "击败100个敌人"; });
    seconds(1);
    picture("road_further");
}

// Some pages only show a ranking, or a button that leads to a boss.
TEST_F(Activities, PagesOfActivitiesLeadToOtherFeatures) {
    constexpr int32_t rechargeRanking = 2033, bossHunt = 2101, castleSiege = 2004, beastAttack = 2009,
                      treasureHunt = 2051;
    demo::Role& role = enterGrown(40);
    role.get<demo::Bag>().give(ingot, 1000);
    // The ranking counts what players have recharged, so this must happen before its page is
    // opened. Otherwise the player would have no claim to the first rank.
    demo::recharge(role, 300);
    seconds(1);
    closeNotices();
    openPage(rechargeRanking, rankingPage);
    until("the player is the first", [&] { return text(ownRankLabel) == "1"; });
    picture("ranking");
    for (int32_t activity : {castleSiege, beastAttack, treasureHunt, bossHunt}) {
        openPage(activity, bossPage);
        // The id in the name keeps the pictures of the four activities apart, since they share one
        // page.
        picture("leads_" + std::to_string(activity));
    }
    // Leaves the boss page for another tab, so that the button is tried on a page that has been
    // opened anew.
    tap(competitionTab);
    openPage(bossHunt, bossPage);
    tap(goToBossButton);
    waitForScene(MAP_JIDOUBOSS);
}

// The window of the artifacts has pages for players who pay: a magic circle that brings more experience, and red
// packets for killed monsters.
TEST_F(Activities, TheArtifactsWindowSellsExclusiveFeatures) {
    demo::Role& role = enterGrown(60);
    role.get<demo::Bag>().give(ingot, 1000);
    seconds(1);
    // The player has 1000 ingots and could afford the circle for 200, so the missing dot isn't due
    // to a lack of money.
    EXPECT_FALSE(RedDot::isOn(artifactsWindow)) << "there is no red dot for something that can only be bought";
    open(artifactsWindow, 2);
    waitFor(buyCircleButton);
    picture("exclusive_circle");
    tap(buyCircleButton);
    confirm();
    until("the circle is bought", [&] { return isShown(circleBoughtImage); });
    EXPECT_EQ(count(ingot), 800);
    EXPECT_EQ(demo::OnExpRate::raise(role, 100), 150) << "the circle brings 50 % more experience";
    for (int page = 1; page < 4; ++page) {
        tap(exclusiveTab + std::to_string(page));
        seconds(1);
        picture("exclusive_" + std::to_string(page));
    }
    UIopenManager::closeDialog(artifactsWindow);

    // Every 15th killed monster leaves a red packet.
    for (int kill = 0; kill < 31; ++kill) demo::did(role, demo::Deed::Killed, skeleton, 1);
    waitFor(packetsButton);
    seconds(1);
    // Of the 31 kills the 15th and the 30th leave a packet. The last one is beyond the second
    // packet and must not add a third.
    EXPECT_EQ(text(packetCountLabel), "2");
    picture("packets");
    tap(packetsButton);
    waitFor(openPacketButton);
    seconds(.5);
    picture("packet");
    tap(openPacketButton);
    waitFor(packetPrize);
    closeNotices();
    picture("packet_opened");
    // Runs the demo server's order for a new level directly, while the window with the prize is
    // still open.
    demo::OnOrder::all().at("level")(role, {role.record.lvl + 1});
    // Gives the client time to react to the new level. Without this pause the check would pass
    // before a window could have been closed.
    seconds(1);
    EXPECT_TRUE(isShown(packetPrize))
        << "a new level doesn't close the window in which the player reads what was in the packet";
}

TEST_F(Activities, NewFeaturesAreListed) {
    enterGrown(20);
    seconds(1);
    open(featuresWindow);
    // Waiting for the fifth row makes sure that the list is filled before its first button is
    // tapped.
    waitFor(fifthFeature);
    picture("newcontent");
    tap(goToFirstFeatureButton);
    waitFor(conquestWindow);
}

}  // namespace
