#include "Bag.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Play.h"
#include "Recharged.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "world/replication/events.h"

namespace {

using All = XinHuoDongGanS;

struct Blessing : Play {
    void open(int32_t activity, const std::string& window = "nvsheng") { openPage(activity, "yaoqianshu", window); }
    // For the whole session.
    void dismiss() {
        waitFor("huodewupin");
        seconds(.5);
        tap("huodewupin/denglu");
        tap("huodewupin/btn_lq");
        seconds(.5);
    }
};

TEST_F(Blessing, TreeAndGoddessGiveMoreToWhoDrawsALot) {
    constexpr int32_t dew = 210210578, incense = 250300003, token = 210200113, treasure = 107000003,
                      operatorsTree = 804;
    demo::Role& role = enterGrown(12);
    auto& bag = role.get<demo::Bag>();
    bag.give(dew, 27);
    bag.give(incense, 9);
    seconds(1);
    open(All::YAOQIANSHUId);
    tap("yaoqianshu/btn_cf2");
    dismiss();
    tap("yaoqianshu/btn_cf2");
    until("it is shaken again", [&] { return text("yaoqianshu/lab_1") == "已摇次数 20"; });
    EXPECT_EQ(count(treasure), 0);
    tap("yaoqianshu/btn_cf2");
    until("its treasure falls", [&] { return count(treasure) == 1; });
    seconds(1);
    picture("money_tree");
    tap("yaoqianshu/btn_cf1");
    waitFor("goumai");  // the mall sells what is missing
    seconds(1);
    picture("money_tree_more");
    tap("goumai/close");
    int64_t coins = count(4);
    tap("yaoqianshu/list_leiji/item0/btn_lq");
    until("the coins have come", [&] { return count(4) == coins + 5000; });

    open(All::NVShenCiFuId);
    tap("yaoqianshu/btn_cf2");
    until("she is pleased", [&] { return text("yaoqianshu/lab_3") == "福缘 60"; });
    int64_t tokens = count(token);
    tap("yaoqianshu/list_leiji/item0/btn_lq");
    until("the tokens have come", [&] { return count(token) == tokens + 2; });
    seconds(1);
    picture("goddess");
    tap("yaoqianshu/btn_3");
    waitFor("yaoqianshu/list_jilu/item9");

    // Later the operator has them run again.
    UIopenManager::closeDialog("nvsheng");
    setDay(role, 15);
    SendEvent(Events::houtaihuodong_duanxian);
    seconds(1);
    open(operatorsTree, "moneyactivity");
    EXPECT_EQ(text("yaoqianshu/lab_1"), "已摇次数 30");
    picture("money_tree_again");
}

TEST_F(Blessing, WhoBuysIngotsDrawsFromTheOtherworld) {
    demo::Role& role = enterGrown(12);
    seconds(1);
    tap("xiaoditu/but_dakai");
    seconds(1);
    tap("youshang/btn_nvshen");
    waitFor("yaoqianshu");
    open(All::YiJieBaoId);
    picture("otherworld");
    tap("yaoqianshu/btn_cf1");
    EXPECT_EQ(text("yaoqianshu/lab_1"), "可抽0次");
    demo::recharge(role, 1020);
    open(All::YiJieBaoId);  // it asks whenever it is shown
    until("draws have come", [&] { return text("yaoqianshu/lab_1") == "可抽20次"; });
    EXPECT_EQ(text("yaoqianshu/lab_2"), "再充值30元宝可抽1次");
    EXPECT_TRUE(RedDot::isOn("nvsheng"));
    tap("yaoqianshu/btn_cf3");
    dismiss();
    tap("yaoqianshu/btn_cf3");
    until("all is drawn", [&] { return text("yaoqianshu/lab_1") == "可抽0次"; });
    EXPECT_EQ(text("yaoqianshu/lab_4"), "再抽20次必得大奖");
    tap("yaoqianshu/list_leiji/item0/btn_lq");
    waitFor("yaoqianshu/list_leiji/item0/yilingqu");
    tap("yaoqianshu/btn_2");
    waitFor("yaoqianshu/list_jilu/item9");
    picture("otherworld_records");
}

}  // namespace
