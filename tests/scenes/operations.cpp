#include "Bag.h"
#include "Deeds.h"
#include "features/opsactivities/window/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "Play.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/whyDear.h"
#include "screens/widgets/Basebox.h"
#include "script/Script.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "world/replication/events.h"

namespace {

// Activities that the operator of the game adds and removes while the server runs.
struct Operations : Play {
    static constexpr auto useAction = "使用";  // labels of buttons in the tip of an item

    // Components of the windows that the tests use
    static constexpr auto skipAnimationBox = "xingyundazhuanpan/check_dh";
    static constexpr auto autoTurnBox = "xingyundazhuanpan/check_cj";
    static constexpr auto vipWindow = "vip";
    static constexpr auto activityPage = "huodong";
    static constexpr auto bossHuntWindow = "quanmingdaguai";
    static constexpr auto operationsWindow = "moneyactivity";
    static constexpr auto rechargeGiftsPage = "chongzhizengli";
    static constexpr auto claimRechargeGiftsButton = "chongzhizengli/btn_cz";
    static constexpr auto dailyRechargePage = "lianchonghaoli";
    static constexpr auto claimDailyRechargeButton = "lianchonghaoli/list_item/item0/btn_peiyan";
    static constexpr auto rechargePathPage = "choujiang1_huodong";
    static constexpr auto walkPathButton = "choujiang1_huodong/btn_kaishi";
    static constexpr auto freeStepsLabel = "choujiang1_huodong/lab_1";
    static constexpr auto magicBoxPage = "jierishengdian_mohe";
    static constexpr auto openFiveBoxesButton = "jierishengdian_mohe/but_gm5";
    static constexpr auto openedBoxesLabel = "jierishengdian_mohe/lab_dq";
    static constexpr auto hintsPage = "nianshou";
    static constexpr auto followHintButton = "nianshou/but_cz";
    static constexpr auto secondActivityTab = "huodongchuangkou/btnbox/item1";
    static constexpr auto thirdActivityTab = "huodongchuangkou/btnbox/item2";
    static constexpr auto activityRows = "huodong/list_item";
    static constexpr auto firstRowLabel = "huodong/list_item/item0/item_name";
    static constexpr auto firstOfferLeftLabel = "huodong/list_item/item0/shengyu";
    static constexpr auto buyFirstOfferButton = "huodong/list_item/item0/but_goumai";
    static constexpr auto claimFirstGoalButton = "huodong/list_item/item0/btn_tisheng";
    static constexpr auto exchangeFirstButton = "huodong/list_item/item0/but_qiandao";
    static constexpr auto luckyWheelPage = "xingyundazhuanpan";
    static constexpr auto turnWheelButton = "xingyundazhuanpan/btn_cz";
    static constexpr auto turnsLeftLabel = "xingyundazhuanpan/lab_cz";
    static constexpr auto firstWinnerLabel = "xingyundazhuanpan/list_jl/item0";
    static constexpr auto grabPage = "xingyunduobao";
    static constexpr auto grabTenTimesButton = "xingyunduobao/btn_duobao2";
    static constexpr auto grabCountLabel = "xingyunduobao/lab_3";
    static constexpr auto openFirstChestButton = "xingyunduobao/baoxiang/item0/btn_lq";
    static constexpr auto limitedPackIcon = "anniu_xs";
    static constexpr auto packIcon = "anniu_li";
    static constexpr auto packWindow = "xianshilibao";
    static constexpr auto closePackButton = "xianshilibao/close";
    static constexpr auto claimPackButton = "xianshilibao/btn_cz";
    static constexpr auto bossRewardsWindow = "quanmindaguai";
    static constexpr auto claimBossRewardButton = "quanmindaguai/list_cz/item0/btn_tisheng";
    static constexpr auto allPlayersTab = "quanmindaguai/btnbox/item1";
    static constexpr auto finalBossTab = "quanmindaguai/btnbox/item2";
    static constexpr auto fightFinalBossButton = "zhongjiboss/lab_dm";
    static constexpr auto trophyCountLabel = "zhongjiboss/tiaojian";
    static constexpr auto chooseItemWindow = "xuanzejiangli";
    static constexpr auto claimChosenItemButton = "xuanzejiangli/btn_lq";
    static constexpr auto secondItemToChoose = "xuanzejiangli/list/item1";
    static constexpr auto moreButton = "xuanzejiangli/btn_jia";
    static constexpr auto vipTitleWindow = "chengweivip";
    static constexpr auto showVipButton = "chengweivip/but_vip";
    static constexpr auto equipmentOffer = "shengji";
    static constexpr auto closeEquipmentOfferButton = "shengji/close";
    static constexpr auto improveButton = "zhuangbei_duihuan/btn_peiyan";
    static constexpr auto improvementsLeftLabel = "zhuangbei_duihuan/lab_cishu";
    static constexpr auto treasureWindow = "baozang";
    static constexpr auto prizesOfAllPlayersButton = "baozang_wabao/btn_xq";
    static constexpr auto drawsOfAllPlayersLabel = "baozang_wabao/lab_quanfu";
    static constexpr auto winnersButton = "tanbao_wupin/but_huode";
    static constexpr auto wonPrizesLabel = "tanbao_wupin/lab_cishu";
    static constexpr auto firstWinner = "yungouhaoli_jili/list_jilu/item0";
    static constexpr auto seekPage = "xunzhaobaozang";
    static constexpr auto coveredCell = "xunzhaobaozang/list_gezi/item3/clip_pinjie";
    static constexpr auto seekPrizesButton = "xunzhaobaozang/btn_yulan";
    static constexpr auto firstSeekPrize = "xunzhaoyulan/list_gezi/item0";
    static constexpr auto grandPrizeSlot = "xunzhaobaozang/item_1";
    static constexpr auto otherGrandPrizeButton = "xunzhaobaozang/btn_sx";
    static constexpr auto stairsPage = "bubugaosheng";
    static constexpr auto stepsLeftLabel = "bubugaosheng/cishu";
    static constexpr auto climbStairButton = "bubugaosheng/but_cj";
    static constexpr auto firstStairPrize = "bubugaosheng/list1/item0";
    static constexpr auto dontShowRewardsBox = "huodewupin/denglu";
    static constexpr auto ownRankLabel = "tehui_chongzhipaiming/paiming";
    static constexpr auto firstNameOfRanking = "tehui_chongzhipaiming/list_xz/item0/lab_name";
    static constexpr auto secondNameOfRanking = "tehui_chongzhipaiming/list_xz/item1/lab_name";
    static constexpr auto firstShopItem = "shenmishangdian/list_sd/item0";
    static constexpr auto refreshShopButton = "shenmishangdian/btn_zidong";
    static constexpr auto lotteryPage = "choujiang_huodong";
    static constexpr auto drawButton = "choujiang_huodong/btn_cj";
    static constexpr auto drawPriceLabel = "choujiang_huodong/zuanshi1";

    using Play::open;
    // Opens the page of an activity. `part` is a component of the page.
    void open(int32_t type, const std::string& part) { openPage(type, part, "moneyactivity"); }
};

TEST_F(Operations, EachActivityForPlayersWhoBuyIngotsCountsThePurchase) {
    constexpr int32_t rechargeCard = 210210602;
    demo::Role& role = enterGrown(12);
    auto& bag = role.get<demo::Bag>();
    bag.give(rechargeCard);
    seconds(1);
    ItemDataManager::use(session<ItemDataManager>().getBagItemVoByCid(rechargeCard));
    until("the card is used", [&] { return !count(rechargeCard); });
    seconds(1);
    closeNotices();

    // The player gets gifts for each purchase.
    open(ActivityVO::GiftPerRecharge, rechargeGiftsPage);
    picture("operations_gifts");
    int64_t coins = count(coin);
    tap(claimRechargeGiftsButton);
    until("the player has the gifts", [&] { return count(coin) > coins; });
    seconds(1);
    closeNotices();

    // The player gets a reward for each day with a purchase. He can also walk along a path, on which each step brings a
    // prize.
    open(ActivityVO::DailyRecharge, dailyRechargePage);
    picture("operations_daily");
    tap(claimDailyRechargeButton);
    seconds(1);
    closeNotices();
    open(ActivityVO::RechargePath, rechargePathPage);
    tap(walkPathButton);
    seconds(1);
    closeNotices();
    picture("operations_path");
    EXPECT_EQ(text(freeStepsLabel), "免费次数 6") << "the player has walked one of seven steps";

    // The player opens five magic boxes for 90 ingots.
    int64_t ingots = count(ingot);
    open(ActivityVO::MagicBox, magicBoxPage);
    tap(openFiveBoxesButton);
    waitFor(messageWindow);
    seconds(.5);
    tap(yesButton);
    until("the five boxes are paid for", [&] { return count(ingot) == ingots - 90; });
    seconds(1);
    closeNotices();
    EXPECT_EQ(text(openedBoxesLabel), "已开启5次");  // "opened 5 times"
    picture("operations_box");

    // The player looks at the pages of some other activities.
    const std::pair<int32_t, const char*> others[] = {
        {ActivityVO::Outfits, "houtai_shizhuang"},
        {ActivityVO::RankByRecharge, "kuafuxiaofei"},
        {ActivityVO::Hints, hintsPage},
        {ActivityVO::DoubleBosses, hintsPage},
        {ActivityVO::RechargeDays, "kaifu_lianxuchongzhi/list_item/item0"}};
    for (auto [type, page] : others) {
        open(type, page);
        picture("operations_" + std::to_string(type));
    }
}

// Scripts were written for certain names of fields and functions. The client must offer the activities by these names.
TEST_F(Operations, ScriptsCanReadTheActivities) {
    demo::Role& role = enterGrown(12);
    seconds(1);
    constexpr int32_t manaPotion = 210200002;
    ActivityVO words{.id = 900, .overTime = INT32_MAX}, smelting{.id = 901, .overTime = 500};
    words.type = ActivityVO::Words;
    smelting.type = ActivityVO::Smelting;
    words.itemObjArr = {{.items = {{potion, 3}}, .actNum = 2, .myNum = 2},
                        {.items = {{potion, 4}}, .actNum = 2, .costs = {{manaPotion, 1}}, .conditions = {{7, 8, 9}}}};
    role.send(Events::houtaihuodong_duanxian, ActivityVOList{"", {words, smelting}});
    until("the client knows the activities", [] { return Script::eval("ActivityControl.ishaveAct(507)").truthy(); });
    Script::execute("var all = ActivityControl.getInstance(); var row = all.activiArrData[0].itemObjArr[1];");
    const std::pair<const char*, const char*> answers[] = {
        // expressions and their values
        {"row.id + ' ' + row.index + ' ' + row.item_arr[0] + ' ' + row.item_conts[0]", "900 1 210200001 4"},
        {"row.item_arr1[0] + ' ' + row.tiaojian3[0] + ' ' + row.state", "210200002 9 1"},
        {"ActivityUtil.getState(row) + ' ' + ActivityUtil.jiziDuiHuan(row)", "1 true"},
        {"all.tishinum + ' ' + all.isNULL + ' ' + all.isChuanCheng", "1 false false"},
        {"all.ronglianObj.overTime + ' ' + all.activiArrData.length", "500 1"}};
    for (const auto& [expression, answer] : answers) EXPECT_EQ(Script::eval(expression).text(), answer) << expression;
}

// The server sends two activities that use the same page. The page shows a hint, and its button leads to a place. When
// the player changes to the second activity, the button must have the usual label again.
TEST_F(Operations, AHintShowsNothingOfTheHintBefore) {
    demo::Role& role = enterGrown(12);
    constexpr int32_t otherHint = ActivityVO::Hints + 1;
    open(otherHint, hintsPage);
    seconds(1);

    // The first activity sets the label of the button and its place, the second one doesn't.
    ActivityVO withLabel{.id = 900, .overTime = INT32_MAX, .name = "魔物", .info = "|除魔||10|20"}, plain{.id = 901};
    withLabel.type = plain.type = otherHint;
    role.send(Events::houtaihuodong_duanxian, ActivityVOList{"", {withLabel, plain}});
    until("the button has the label of the first hint", [&] { return isSaid(the(followHintButton), "除魔"); });
    tap(secondActivityTab);
    EXPECT_TRUE(isSaid(the(followHintButton), "立即前往"));  // the usual label
    EXPECT_GT(the(followHintButton).y(), 20);
}

// The server leaves out the currency of an offer when it is ingots.
TEST_F(Operations, AnOfferWithoutACurrencyIsPaidWithIngots) {
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(ingot, 60);
    open(ActivityVO::Offers, buyFirstOfferButton);
    ActivityVO offers{.id = 900, .overTime = INT32_MAX, .type = ActivityVO::Offers};
    offers.itemObjArr = {{.items = {{potion, 5}}, .actNum = 7, .costs = {{0, 60, 100}}}};
    role.send(Events::houtaihuodong_duanxian, ActivityVOList{"", {offers}});
    until("the page shows the new offers", [&] { return text(firstOfferLeftLabel) == "剩余7"; });
    tap(buyFirstOfferButton);
    until("the player is asked whether he pays 60 ingots", [&] { return isToldOf("60元宝"); });
}

// There are two draws: a wheel that a player can turn when he has bought ingots, and a light that runs over the prizes
// and costs tickets.
TEST_F(Operations, WheelAndLightStopAtThePrizeThatTheServerHasDrawn) {
    constexpr int32_t ticket = 210210604;
    demo::Role& role = enterGrown(12);
    auto& bag = role.get<demo::Bag>();
    bag.give(ingot, 500);
    bag.spend(ingot, 100);
    bag.give(ticket, 10);
    demo::did(role, demo::Deed::Charged, 1, 200);  // the player buys ingots
    seconds(1);
    open(ActivityVO::Wheel, luckyWheelPage);
    EXPECT_EQ(text(turnsLeftLabel), "充值次数 2");  // "2 turns"
    tap(turnWheelButton);
    until("the wheel turns", [&] { return the(turnWheelButton).disabled(); });
    until("the wheel has stopped", [&] { return !the(turnWheelButton).disabled(); });
    seconds(1);
    closeNotices();
    picture("operations_wheel");
    EXPECT_EQ(text(turnsLeftLabel), "充值次数 1");  // "1 turn"
    EXPECT_TRUE(isShown(firstWinnerLabel)) << "the winner is shown to all players";

    // The player lets the client turn the wheel again and again. It stops when no turn is left.
    for (const char* part : {skipAnimationBox, autoTurnBox, turnWheelButton}) tap(part);
    until("the player is told that he has no more turns", [] { return isToldOf("充值次数不足"); });
    EXPECT_FALSE(isToldOf("条件不足")) << "the client hasn't asked the server for more turns";

    // The player draws ten times by the running light. For ten draws he can also open a chest.
    open(ActivityVO::Grab, grabPage);
    tap(grabTenTimesButton);
    until("the light runs", [&] { return the(grabTenTimesButton).disabled(); });
    until("the light has stopped", [&] { return !the(grabTenTimesButton).disabled(); });
    seconds(1);
    closeNotices();
    EXPECT_LT(count(ticket), 10) << "up to nine tickets may have been won";
    EXPECT_EQ(text(grabCountLabel), "已夺宝10次");  // "10 draws"
    tap(openFirstChestButton);
    until("the chest is open", [&] { return !isShown(openFirstChestButton); });
    seconds(1);
    closeNotices();
    picture("operations_grab");
}

TEST_F(Operations, APackIsOfferedAndCanBeClaimedAfterAPurchase) {
    demo::Role& role = enterGrown(12);
    waitFor(packIcon);
    waitFor(limitedPackIcon);
    picture("operations_prompts");
    tap(limitedPackIcon);
    waitFor(packWindow);
    tap(closePackButton);
    demo::tellActivities(role);
    seconds(1);
    EXPECT_FALSE(isShown(limitedPackIcon)) << "the player has seen the pack, and can't claim it yet";

    demo::did(role, demo::Deed::Charged, 1, 500);  // the player buys ingots
    for (const char* prompt : {limitedPackIcon, packIcon}) {
        waitFor(prompt);
        int64_t coins = count(coin);
        tap(prompt);
        waitFor(packWindow);
        seconds(.5);
        picture(std::string("operations_") + prompt);
        tap(claimPackButton);
        waitForEnd(packWindow);
        waitForEnd(prompt);
        until("the player has the coins of the pack", [&] { return count(coin) > coins; });
        seconds(1);
        closeNotices();
    }
}

TEST_F(Operations, KilledBossesBringRewards) {
    demo::Role& role = enterGrown(12);
    int32_t boss = 0;  // any boss counts
    for (const auto& [key, row] : table("robot").fields())
        if (row.i("boss")) boss = key.i();
    demo::did(role, demo::Deed::Killed, boss);
    until("a reward can be claimed", [] { return RedDot::isOn(bossHuntWindow); });
    open(bossHuntWindow);
    waitFor(claimBossRewardButton);
    picture("operations_bosses");
    int64_t coins = count(coin);
    tap(claimBossRewardButton);
    until("the player has the reward", [&] { return count(coin) > coins; });

    // There is also a reward for the bosses that all players have killed together.
    demo::did(role, demo::Deed::Killed, boss);
    demo::did(role, demo::Deed::Killed, boss);
    closeNotices();
    tap(allPlayersTab);
    waitFor(claimBossRewardButton);
    seconds(.5);
    coins = count(coin);
    tap(claimBossRewardButton);
    until("the player has this reward as well", [&] { return count(coin) > coins; });
}

TEST_F(Operations, TheFinalBossCanBeFoughtByPlayersWithTrophies) {
    constexpr int32_t trophy = 210204113;
    demo::Role& role = enterGrown(35);
    open(bossHuntWindow);
    waitFor(finalBossTab);
    tap(finalBossTab);
    seconds(1);
    tap(fightFinalBossButton);
    seconds(.3);
    EXPECT_EQ(role.record.sceneId / 100, MAP_VILLAGE / 100) << "without trophies the player stays in the village";

    // The player pays three of four trophies and gets into the temple of the boss.
    role.get<demo::Bag>().give(trophy, 4);
    until("the trophies are counted", [&] { return text(trophyCountLabel) == "首领獠牙 4/3"; });
    picture("operations_finalboss");
    tap(fightFinalBossButton);
    confirm();
    until("the player is in the temple of the boss", [&] { return role.record.sceneId == MAP_XIULUO_MIN; });
    EXPECT_EQ(count(trophy), 1);

    // The player taps the same button again. Now that he is in the temple, the client leads him to the boss. This costs
    // no trophies.
    seconds(2);
    open(bossHuntWindow);
    waitFor(finalBossTab);
    tap(finalBossTab);
    seconds(1);
    tap(fightFinalBossButton);
    waitForEnd(bossRewardsWindow);  // the window closes when the player is led
}

TEST_F(Operations, ThePlayerChoosesTheContentOfABox) {
    constexpr int32_t box = 210201742, necklace = 107000003;
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(box, 3);
    seconds(1);
    Play::open(bagWindow);
    tap(std::string(bagWindow) + "/" + std::to_string(box));
    choose(useAction);
    waitFor(chooseItemWindow);
    seconds(1);
    tap(claimChosenItemButton);
    EXPECT_TRUE(isToldOf("请先选择物品"));  // "choose an item first"
    tap(secondItemToChoose);
    tap(moreButton);  // the player opens two boxes
    seconds(.5);
    picture("operations_choice");
    tap(claimChosenItemButton);
    waitForEnd(chooseItemWindow);
    until("the player has two necklaces", [] { return count(necklace) == 2; });
    EXPECT_EQ(count(box), 1);
}

TEST_F(Operations, NoticesLeadToTheAdvantagesOfVipLevels) {
    enterGrown(12).record.vip = 2;
    myself().vip = 2;
    for (const char* key : {"vipshengji", "viptiyan", vipTitleWindow, "viptishi"}) {
        Play::open(key);
        picture(std::string("operations_") + key);
        UIopenManager::closeDialog(key);
    }
    constexpr int32_t onlyForHigherVip = -3603;
    AlertCode(onlyForHigherVip);
    waitFor(vipTitleWindow);
    seconds(.5);
    tap(showVipButton);
    waitFor(vipWindow);
}

TEST_F(Operations, EquipmentOfTheSecondClassIsExchangedForBetterEquipment) {
    constexpr int32_t robe = 102200001, sword = 101100002, secondClass = 2;
    demo::Role& role = enterGrown(25);
    auto& bag = role.get<demo::Bag>();

    // The player has learned a second class, which wears these robes.
    role.record.funArr = {role.record.faction, secondClass};
    session<UserData>().funArr = role.record.funArr;
    for (int i = 0; i < 5; ++i) bag.give(robe);
    bag.give(sword);
    seconds(1);
    if (isShown(equipmentOffer)) tap(closeEquipmentOfferButton);  // otherwise the client puts on one of the robes
    // The number of robes that the client wouldn't recycle
    auto kept = [] {
        return std::ranges::count_if(session<ItemDataManager>().bagEquip(),
                                     [](const auto& item) { return item->cid == robe && !isUseless(*asEquip(item)); });
    };
    EXPECT_EQ(kept(), 2) << "the player needs one robe for this exchange and one for a collection";
    const std::string robeSlot = "zhuangbei_duihuan/" + std::to_string(robe);
    open(ActivityVO::Equipment, robeSlot);
    tap(robeSlot);
    seconds(.3);
    picture("operations_equipment");
    EXPECT_EQ(text(improvementsLeftLabel), "剩余兑换次数 2");  // "2 exchanges left"
    for (int times = 1; times <= 2; ++times) {
        tap(improveButton);
        confirm();
        waitFor(rewardsWindow);  // shows the better robe
        seconds(1);
        closeNotices();
        tap(robeSlot);
        seconds(.3);
    }
    EXPECT_EQ(text(improvementsLeftLabel), "剩余兑换次数 0");  // "no exchange left"
    EXPECT_TRUE(the(improveButton).disabled());
    EXPECT_EQ(kept(), 1);
}

// The fiftieth draw of all players together brings a prize.
TEST_F(Operations, PrizesForTheDrawsOfAllPlayersAreSentByMail) {
    demo::Role& role = enterGrown(30);
    demo::did(role, demo::Deed::Dug, 0, 49);  // 49 draws
    seconds(1);
    open(treasureWindow);
    waitFor(prizesOfAllPlayersButton);
    EXPECT_EQ(text(drawsOfAllPlayersLabel), "全服寻宝 49/50");  // "draws of all players: 49 of 50"
    demo::did(role, demo::Deed::Dug, 0, 2);
    tap(prizesOfAllPlayersButton);
    waitFor(winnersButton);
    until("one prize is won", [&] { return text(wonPrizesLabel) == "1/50"; });
    seconds(1);
    picture("operations_dig");
    EXPECT_EQ(role.get<demo::Mailbox>().letters.back().title, "全服寻宝");  // "the treasure hunt of all players"
    tap(winnersButton);
    waitFor(firstWinner);
    seconds(.5);
    picture("operations_digrecords");
}

TEST_F(Operations, TreasuresAreFoundUnderCellsAndOnStairs) {
    constexpr int32_t bronzeKey = 210210621, exchangeToken = 210210625;
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(bronzeKey, 10);
    demo::did(role, demo::Deed::Charged, 1, 500);  // the player buys ingots
    seconds(1);
    open(ActivityVO::Seek, seekPage);
    tap(coveredCell);
    confirm();
    until("the cell is open", [&] { return !isShown(coveredCell); });
    seconds(1);
    closeNotices();
    picture("operations_seek");
    tap(seekPrizesButton);
    waitFor(firstSeekPrize);
    seconds(.5);
    picture("operations_prizes");
    App::dialog->closeAll();
    EXPECT_EQ(count(bronzeKey), 9);

    // The player exchanges the grand prize for another one.
    role.get<demo::Bag>().give(exchangeToken);
    open(ActivityVO::Seek, seekPage);
    auto grandPrize = [this] { return the<Basebox>(grandPrizeSlot).data()->cid; };
    const int32_t before = grandPrize();
    tap(otherGrandPrizeButton);
    confirm();
    until("there is another grand prize", [&] { return grandPrize() != before; });
    App::dialog->closeAll();

    // On the stairs each step is a draw.
    open(ActivityVO::Rise, stairsPage);
    EXPECT_EQ(text(stepsLeftLabel), "剩余次数 8");  // "8 left"
    tap(climbStairButton);
    until("the player has won something", [&] { return isShown(firstStairPrize); });
    seconds(1);
    closeNotices();
    picture("operations_rise");
}

// The server sends three activities. The first uses the open page, the two others share a page with a list. Nothing of
// an older activity may stay on a page: neither its buttons nor the place to which its list was scrolled.
TEST_F(Operations, APageShowsNothingOfTheActivityBefore) {
    demo::Role& role = enterGrown(12);
    open(ActivityVO::DailyRecharge, "lianchonghaoli/anniu/100元");
    // An activity with ten rewards. Each is for a purchase of 600 cents, so that the page has the button "6元".
    auto withTenRows = [](int32_t id, int32_t type) {
        ActivityVO activity{.id = id, .overTime = INT32_MAX, .info = "{1}", .type = type};
        for (int32_t row = 1; row <= 10; ++row) activity.itemObjArr.push_back({.info1 = 600, .info2 = row});
        return activity;
    };
    constexpr int32_t goals = 101;
    role.send(Events::houtaihuodong_duanxian,
              ActivityVOList{.activities = {withTenRows(901, ActivityVO::DailyRecharge), withTenRows(902, goals),
                                            withTenRows(903, goals)}});
    waitFor("lianchonghaoli/anniu/6元");
    EXPECT_FALSE(isShown("lianchonghaoli/anniu/100元"));

    // The player scrolls the list of the second activity. The list of the third one begins with its first row.
    tap(secondActivityTab);
    drag(activityRows, 0, -300);
    seconds(1);
    EXPECT_NE(text(firstRowLabel), "1");
    tap(thirdActivityTab);
    EXPECT_EQ(text(firstRowLabel), "1");
}

TEST_F(Operations, ThePlayerReachesGoalsExchangesWordsAndBuysOffers) {
    constexpr int32_t firstWord = 250300213, treasureKey = 210200113;
    demo::Role& role = enterGrown(12);
    auto& bag = role.get<demo::Bag>();
    bag.give(ingot, 500);
    for (int32_t word : {firstWord, 250300214, 250300215}) bag.give(word);
    seconds(1);
    open(operationsWindow);
    waitFor(activityPage);
    picture("operations_goals");
    int64_t coins = count(coin);
    tap(claimFirstGoalButton);
    until("the player has the reward of a goal", [&] { return count(coin) > coins; });
    waitFor(rewardsWindow);
    seconds(.5);
    tap(dontShowRewardsBox);
    tap(closeRewardsButton);

    // The player exchanges the three words for a key, and buys five more keys.
    open(ActivityVO::Exchange, exchangeFirstButton);
    picture("operations_words");
    tap(exchangeFirstButton);
    until("the words are exchanged", [&] { return count(firstWord) == 0 && count(treasureKey) == 1; });

    open(ActivityVO::Offers, buyFirstOfferButton);
    picture("operations_offers");
    tap(buyFirstOfferButton);
    confirm();
    until("the offer is bought", [&] { return count(treasureKey) == 6; });
    EXPECT_EQ(count(ingot), 440);
    EXPECT_FALSE(isShown(lotteryPage));

    // The player is the second one of a ranking.
    constexpr int32_t rankByLevel = 210;
    open(rankByLevel, "tehui_chongzhipaiming/list_xz/item0");
    EXPECT_EQ(text(ownRankLabel), "2");
    EXPECT_EQ(text(firstNameOfRanking), "青衫&旧客");
    EXPECT_EQ(text(secondNameOfRanking), myself().nickname);
    picture("operations_levels");

    // The player asks for other goods of a shop. Until they have come, the old ones can't be bought.
    open(ActivityVO::Shop, firstShopItem);
    picture("operations_shop");
    auto goods = [&] {
        std::string names;
        for (int i = 0; i < 8; ++i) names += text("shenmishangdian/list_sd/item" + std::to_string(i) + "/lab_name");
        return names;
    };
    std::string before = goods();
    server->line.delay = 500;  // milliseconds until answers arrive
    tap(refreshShopButton);
    confirm();
    EXPECT_TRUE(the(firstShopItem).disabled());
    server->line = {};
    until("there are other goods", [&] { return goods() != before; });

    // The player draws a prize.
    open(ActivityVO::Lottery, drawButton);
    picture("operations_lottery");
    int32_t itemsBefore = session<ItemDataManager>().userItemNum();
    tap(drawButton);
    until("the light runs", [&] { return the(drawButton).disabled(); });
    until("the light has stopped", [&] { return !the(drawButton).disabled(); });
    seconds(1);
    picture("operations_drawn");
    EXPECT_EQ(text(drawPriceLabel), "18") << "the first draw was free";
    EXPECT_GE(session<ItemDataManager>().userItemNum(), itemsBefore);

    open(ActivityVO::Stars, drawButton);
    picture("operations_stars");
    open(ActivityVO::Notice, "gengxingonggao");
    picture("operations_notice");
}

}  // namespace
