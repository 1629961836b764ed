#include "Bag.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Play.h"
#include "Recharged.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "world/replication/events.h"

namespace {

using RunningActivities = XinHuoDongGanS;  // the client's list of activities

// Three activities in which the player draws prizes: the money tree, the goddess and the otherworld. Their pages have
// the same layout.
struct Blessing : Play {
    // The activities
    static constexpr auto moneyTree = RunningActivities::YAOQIANSHUId;
    static constexpr auto goddess = RunningActivities::NVShenCiFuId;
    static constexpr auto otherworld = RunningActivities::YiJieBaoId;

    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto page = "yaoqianshu";
    static constexpr auto recordsTab2 = "yaoqianshu/btn_2";
    static constexpr auto recordsTab3 = "yaoqianshu/btn_3";
    static constexpr auto drawOnceButton = "yaoqianshu/btn_cf1";
    static constexpr auto drawTenTimesButton = "yaoqianshu/btn_cf2";
    static constexpr auto drawAllButton = "yaoqianshu/btn_cf3";
    static constexpr auto drawsLabel = "yaoqianshu/lab_1";
    static constexpr auto nextDrawLabel = "yaoqianshu/lab_2";
    static constexpr auto favourLabel = "yaoqianshu/lab_3";
    static constexpr auto bigPrizeLabel = "yaoqianshu/lab_4";
    static constexpr auto tenthRecord = "yaoqianshu/list_jilu/item9";
    static constexpr auto claimFirstBonusButton = "yaoqianshu/list_leiji/item0/btn_lq";
    static constexpr auto firstBonusClaimedImage = "yaoqianshu/list_leiji/item0/yilingqu";
    static constexpr auto goddessButton = "youshang/btn_nvshen";
    static constexpr auto dontShowAgainBox = "huodewupin/denglu";
    static constexpr auto closeBuyWindowButton = "goumai/close";

    void open(int32_t activity, const std::string& window = "nvsheng") { openPage(activity, page, window); }
    // Closes the window with the prizes. Before, ticks the checkbox that keeps it closed until the next login.
    void hidePrizes() {
        waitFor(rewardsWindow);
        seconds(.5);
        tap(dontShowAgainBox);
        tap(closeRewardsButton);
        seconds(.5);
    }
};

TEST_F(Blessing, TreeAndGoddessGiveABonusForManyDraws) {
    constexpr int32_t dew = 210210578, incense = 250300003;  // the price of a draw from the tree and the goddess
    constexpr int32_t token = 210200113, treasure = 107000003, operatorsTree = 804;
    demo::Role& role = enterGrown(12);
    auto& bag = role.get<demo::Bag>();
    bag.give(dew, 27);
    bag.give(incense, 9);
    seconds(1);
    open(moneyTree);
    tap(drawTenTimesButton);
    hidePrizes();
    tap(drawTenTimesButton);
    until("the tree has been shaken twenty times", [&] { return text(drawsLabel) == "已摇次数 20"; });
    EXPECT_EQ(count(treasure), 0);
    tap(drawTenTimesButton);
    until("the thirtieth draw brings the big prize", [&] { return count(treasure) == 1; });
    seconds(1);
    picture("money_tree");
    tap(drawOnceButton);
    waitFor(buyWindow);  // the mall sells what is missing
    seconds(1);
    picture("money_tree_more");
    tap(closeBuyWindowButton);
    int64_t coins = count(coin);
    tap(claimFirstBonusButton);
    until("the coins have come", [&] { return count(coin) == coins + 5000; });

    open(goddess);
    tap(drawTenTimesButton);
    until("the goddess is pleased with the player", [&] { return text(favourLabel) == "福缘 60"; });
    int64_t tokens = count(token);
    tap(claimFirstBonusButton);
    until("the tokens have come", [&] { return count(token) == tokens + 2; });
    seconds(1);
    picture("goddess");
    tap(recordsTab3);
    waitFor(tenthRecord);

    // The operator of the server can run the money tree again later, as an activity of his own.
    UIopenManager::closeDialog("nvsheng");
    setDay(role, 15);
    SendEvent(Events::houtaihuodong_duanxian);  // asks the server for the operator's activities
    seconds(1);
    open(operatorsTree, "moneyactivity");
    EXPECT_EQ(text(drawsLabel), "已摇次数 30");
    picture("money_tree_again");
}

// The player gets a draw for each 50 ingots that he buys.
TEST_F(Blessing, BuyingIngotsBringsDrawsFromTheOtherworld) {
    demo::Role& role = enterGrown(12);
    seconds(1);
    tap(showButtonsButton);
    seconds(1);
    tap(goddessButton);
    waitFor(page);
    open(otherworld);
    picture("otherworld");
    tap(drawOnceButton);
    EXPECT_EQ(text(drawsLabel), "可抽0次") << "the player has no draws yet";
    demo::recharge(role, 1020);
    open(otherworld);  // the page asks the server for the number of draws when it opens
    until("the player has twenty draws", [&] { return text(drawsLabel) == "可抽20次"; });
    EXPECT_EQ(text(nextDrawLabel), "再充值30元宝可抽1次") << "30 more ingots bring the next draw";
    EXPECT_TRUE(RedDot::isOn("nvsheng"));
    tap(drawAllButton);
    hidePrizes();
    tap(drawAllButton);
    until("all draws are used", [&] { return text(drawsLabel) == "可抽0次"; });
    EXPECT_EQ(text(bigPrizeLabel), "再抽20次必得大奖") << "after 20 more draws the player gets a big prize";
    tap(claimFirstBonusButton);
    waitFor(firstBonusClaimedImage);
    tap(recordsTab2);
    waitFor(tenthRecord);
    picture("otherworld_records");
}

}  // namespace
