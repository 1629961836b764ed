#include "Bag.h"
#include "Deeds.h"
#include "gamedata/Recharges.h"
#include "Play.h"
#include "Recharged.h"
#include "screens/panels/UIopenManager.h"

namespace {

using All = XinHuoDongGanS;

struct Funds : Play {
    static int64_t ingots() { return count(1); }
};

TEST_F(Funds, WhatIsInvestedComesBackDayByDay) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(1, 600);
    seconds(1);
    open("czjijin");
    picture("fund");
    tap("kaifu_yueka/but_jl");
    confirm();
    until("something comes back at once", [] { return ingots() == 200; });
    seconds(.5);
    picture("fund_invested");
    passDays(1);
    EXPECT_TRUE(Recharges::tzYueKaBoo());
    tap("kaifu_yueka/list_item/item0/btn_lq");
    until("the second day has paid", [] { return ingots() == 280; });
    tap("kaifu_yueka/btnbox/item1");
    seconds(.5);
    EXPECT_EQ(text("kaifu_yueka/yb_lab"), "300") << "the other tier is bought by itself";
    setDay(role, 20);
    until("nothing is sold any more", [] { return !Recharges::timeToInvest(); });
    EXPECT_FALSE(Recharges::tzYueKaOverBoo()) << "what was paid for can still be taken";
}

TEST_F(Funds, WhoTurnsPagesQuicklyTurnsEachOfThem) {
    enterGrown(20);
    open("quanli");
    tapTwice("tequan/btn_you");
    seconds(.5);
    EXPECT_EQ(text("tequan_list/lab_dj"), "特权5级") << "on the last of three cards";
}

TEST_F(Funds, CardsPayOnEachOfTheirDays) {
    demo::Role& role = enterGrown(20);
    open("quanli", 3);
    picture("cards");
    demo::OnUse::all().at("card").does(role, Value::object({{"value", 1}}), 1);
    until("the card runs", [] { return Recharges::dayOf(Recharges::Weekly) == 1; });
    EXPECT_FALSE(Recharges::LicaiTouBoo()) << "the first day came with the card";
    int64_t before = ingots();
    passDays(1);
    picture("cards_due");
    tap("zhouka/btn_gm");
    until("the second day has paid", [&] { return ingots() == before + 20; });
    EXPECT_FALSE(Recharges::LicaiTouBoo());
    passDays(5);
    UIopenManager::closeDialog("quanli");
    waitFor("yugao");
    tap("yugao/but_guanbi");  // one thing after the other
    waitFor("backtishi");
    picture("cards_last");
    tap("backtishi/but_1");
    seconds(.5);
    tap("zhouka/btn_gm");
    until("the last day has paid", [&] { return ingots() == before + 60; });
    passDays(1);
    EXPECT_EQ(Recharges::dayOf(Recharges::Weekly), 0);
}

TEST_F(Funds, RechargingBringsRedPackets) {
    demo::Role& role = enterGrown(20);
    demo::recharge(role, 100);
    seconds(1);
    tap("zhukong/but_hongbao");
    picture("rechargepackets");
    tap("chongzhihongbao/btn_c");
    waitFor("hongbao/btn_c");
    seconds(.5);
    picture("rechargepacket");
    int64_t before = ingots();
    tap("hongbao/btn_c");
    waitFor("hongbao/item");
    EXPECT_GT(ingots(), before);
    seconds(.5);
    picture("rechargepacket_opened");
    EXPECT_EQ(text("hongbao/lab_num"), "再充值400元宝，今日还可拆4个");
    tap("hongbao/btn_qianwang");
    tap("zhukong/but_hongbao");
    EXPECT_TRUE(isShown("chongzhihongbao/lab_time")) << "the next one isn't due yet";
    seconds(61);
    tap("chongzhihongbao/btn_c");
    before = ingots();
    tap("hongbao/btn_c");
    waitForEnd("hongbao");
    EXPECT_EQ(ingots(), before) << "so few ingots bring one packet a day";
}

TEST_F(Funds, SponsorsHaveActivitiesOfTheirOwn) {
    demo::Role& role = enterGrown(20);
    demo::recharge(role, 100);
    seconds(1);
    open("quanli", All::leijiCZId2);
    EXPECT_TRUE(isShown("kaifu_lianxuchongzhi2"));
    picture("sponsor_days");
    open("quanli", 4);  // the first one is what his tab shows
    waitFor("chongzhi_qiandao/btn_lq");
    seconds(.5);
    picture("recharge_calendar");
    tap("chongzhi_qiandao/btn_lq");
    const auto& all = session<All>();
    int32_t first = all.getOtherHDArr(All::ChongZhiQianDaoId)[0].kindex;
    until("the day is signed", [&] { return all.stateOf(All::ChongZhiQianDaoId, first) == XinHuoDong::Taken; });
    UIopenManager::closeDialog("quanli");

    open("fuli", All::ChengHaoId);
    if (isShown("huodewupin")) tap("huodewupin/btn_lq");
    seconds(.5);
    picture("title");
    EXPECT_EQ(text("huodong_chenghao/lab_cx"), "未激活");
    demo::did(role, demo::Deed::Killed, 500910009);
    until("he has the title", [&] { return text("huodong_chenghao/lab_cx").ends_with("天"); });
    seconds(1);
    picture("title_earned");
}

}  // namespace
