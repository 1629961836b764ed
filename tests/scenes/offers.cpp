#include "Bag.h"
#include "features/activities/frame/messages.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Heroes.h"
#include "Play.h"
#include "Recharged.h"
#include "screens/panels/UIopenManager.h"
#include "Tasks.h"

namespace {

using All = XinHuoDongGanS;

struct Offers : Play {
    // Among the rows of today.
    static int32_t stateOf(int32_t id, int32_t place) {
        All::Rows rows = session<All>().getOtherHDArr(id);
        return session<All>().stateOf(id, place + (rows.empty() ? 0 : rows[0].kindex));
    }
};

TEST_F(Offers, TicketsTurnTheWheelOfIngots) {
    demo::Role& role = enterGrown(20);
    demo::recharge(role, 100);  // brings the first privilege
    role.get<demo::Bag>().give(210290001, 2);
    seconds(1);
    open("zhuanpan");
    waitFor("yuanbaozhuanpan");
    picture("wheel");
    tap("yuanbaozhuanpan/btn_cj");
    until("a ticket is gone", [&] { return count(210290001) == 1; });
    seconds(3);
    picture("wheel_won");
    int32_t pool = session<All>().special(All::WheelTurns);
    EXPECT_GT(pool, 0);
    int64_t before = count(1);
    tap("yuanbaozhuanpan/btn_lianzhi2");
    until("the pool is his", [&] { return count(1) == before + pool; });
    EXPECT_EQ(session<All>().special(All::WheelTurns), 0);
    role.send(listActivities, ActivityList{});
    waitForEnd("yuanbaozhuanpan");  // nothing runs any more
}

TEST_F(Offers, EachPrizeOfTheLuckyWheelIsWonOnce) {
    demo::Role& role = enterGrown(20);
    seconds(1);
    open("choujiang");
    waitFor("zhuanpan");
    tap("zhuanpan/btn_cj");
    seconds(.3);
    EXPECT_FALSE(the("zhuanpan/btn_cj").disabled()) << "there are no points yet";
    demo::recharge(role, 35);
    until("they are there", [&] { return text("zhuanpan/lab_2") == "我的积分：35"; });
    for (int won = 1; won <= 2; ++won) {
        tap("zhuanpan/btn_cj");
        until("it turns", [&] { return the("zhuanpan/btn_cj").disabled(); });
        until("it rests", [&] { return !the("zhuanpan/btn_cj").disabled(); });
        seconds(1);
        if (isShown("huodewupin")) tap("huodewupin/btn_lq");
        EXPECT_EQ(text("zhuanpan/lab_4"), "剩余抽奖次数：" + std::to_string(8 - won));
    }
    role.send(listActivities, ActivityList{1, {{All::XiaoHaoZhuanId, {}, {{0, XinHuoDong::Claimable}}}}, {}});
    seconds(.5);
    EXPECT_EQ(text("zhuanpan/lab_2"), "我的积分：5") << "another wheel can be turned, but he looks at this one";
    picture("luckywheel");
}

TEST_F(Offers, DrawsGoStepByStep) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(1, 1000);
    seconds(1);
    openPage(All::XingYunZPid, "tehui_xingyunxing");
    picture("luckystar");
    tap("tehui_xingyunxing/but_shengji");
    confirm();
    until("a prize is won", [&] { return session<All>().getAwartdBySounInd(All::XingYunZPid)->anum.size() == 1; });
    until("the next one costs more", [&] { return text("tehui_xingyunxing/shengyutime") == "30"; });
    picture("luckystar_won");

    constexpr int32_t wishingStar = 2060;
    tap("tehui_xingyunxing/but_shengji");
    confirm();
    openPage(wishingStar, "tehui_xingyunxing");  // while the light still runs over the other one
    EXPECT_EQ(text("tehui_xingyunxing/shengyutime"), "50");
    tap("tehui_xingyunxing/but_shengji");
    confirm();
    until("it gives one as well", [&] { return session<All>().getAwartdBySounInd(wishingStar)->anum.size() == 1; });
    EXPECT_EQ(session<All>().getAwartdBySounInd(All::XingYunZPid)->anum.size(), 2u) << "he has paid for it";

    openPage(All::ZouMiGongId, "migong_huodong");
    for (int32_t step = 0; step < 4; ++step) {
        tap("migong_huodong/btn_kaishi");
        until("the step is done", [&] { return stateOf(All::ZouMiGongId, step) == XinHuoDong::Taken; });
        seconds(1);
    }
    seconds(.5);
    picture("maze_activity");

    openPage(2036, "huodong_mohe");
    tap("huodong_mohe/but_gm5");
    tap("xinxitishi/but_1");
    until("there are five boxes", [&] { return text("huodong_mohe/lab_dq") == "5"; });
    EXPECT_EQ(count(210290003), 5);
    picture("magicbox");
}

TEST_F(Offers, TheFirstDrawOfTreasuresIsShown) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(210200113, 5);
    role.get<demo::Tasks>().giveUp(100000001);
    role.get<demo::Tasks>().take(100000044);
    seconds(1);
    open("baozang");
    waitFor("xinshouzhiyin");
    picture("treasure_guided");
    until(
        "it is drawn once by itself", [&] { return count(210200113) < 5; }, 12);
    seconds(2);
    picture("treasure_guided_further");
}

TEST_F(Offers, RechargingIsRewarded) {
    demo::Role& role = enterGrown(20);
    seconds(1);
    EXPECT_EQ(stateOf(All::XinShouChongId, 0), XinHuoDong::NotYet);
    demo::recharge(role, 100);
    until("the first pack waits", [&] { return stateOf(All::XinShouChongId, 0) == XinHuoDong::Claimable; });
    open("xinshouchong");
    waitFor("shoucicongzhi");
    picture("firstrecharge");
    tap("shoucicongzhi/btn_chongzhi");
    until("it is taken", [&] { return stateOf(All::XinShouChongId, 0) == XinHuoDong::Taken; });
    EXPECT_EQ(stateOf(All::XinShouChongId, 1), XinHuoDong::NotYet) << "the second one is for tomorrow";

    openPage(All::dayChongzhiId, "kaifu_dengji/list_dj/item0/btn_lq");
    picture("recharge_today");
    int64_t coins = count(4);
    tap("kaifu_dengji/list_dj/item0/btn_lq");
    until("the day's reward is there", [&] { return count(4) > coins; });
    openPage(All::leijiCZId, "kaifu_lianxuchongzhi2");
    picture("recharge_days");
    openPage(All::ChongZhiGiftId, "kaifu_dengji");
    picture("recharge_sum");
    setDay(role, 100);  // the server is merged
    openPage(All::dayChongzhiId, "kaifu_dengji/list_dj/item0");
    EXPECT_EQ(text("kaifu_dengji/list_dj/item0/lab_bt"), "今日充值300元宝");
}

TEST_F(Offers, ShopsSellForSomeDays) {
    demo::Role& role = enterGrown(30);
    role.get<demo::Bag>().give(1, 3000);
    seconds(1);
    openPage(All::tehuiId, "kaifu_tehui/but_gm");
    picture("packs");
    tap("kaifu_tehui/but_gm");
    confirm();
    until("the pack is bought", [&] { return stateOf(All::tehuiId, 0) == XinHuoDong::Taken; });
    EXPECT_EQ(count(1), 2940);

    openPage(All::MeiRiTehuiId, "meiritehui/list_th/item0/but_gm");
    picture("packs_daily");
    openPage(All::FuLiLibaoId2, "fuli_baoxiang/but_jl");
    picture("boxes");
    openPage(All::ShiZhuanGouId, "huodong_shizhuanggoumai/but_goumai");
    picture("outfit");
    openPage(All::ShenMiShangId, "shenmi_shangdian/list_sd/item0/btn_sd");
    picture("mysteryshop");
    int32_t end = session<All>().special(All::MysteryShopEnd);
    server->advance(2 * 3'600'000);
    until("he sees that others lie there now", [&] { return session<All>().special(All::MysteryShopEnd) > end; });
    server->line.delay = 2000;
    tap("shenmi_shangdian/btn_zidong");
    confirm();
    tap("shenmi_shangdian/list_sd/item1/btn_sd");
    EXPECT_TRUE(isToldOf("商品已经更换")) << "he would get what comes to its place";
    server->line = {};
    openPage(All::shenqiZuLinId, "tehui_shenqizulin/list_chengjiu/item0/but_gm");
    picture("rental");
    int64_t power = role.record.zhandou;
    tap("tehui_shenqizulin/list_chengjiu/item0/but_gm");
    confirm();
    until("a better one costs the difference",
          [&] { return text("tehui_shenqizulin/list_chengjiu/item1/base_price") == "200"; });
    EXPECT_EQ(count(1), 2820);
    EXPECT_GT(role.record.zhandou, power) << "a rented weapon makes stronger";
    tap("tehui_shenqizulin/list_chengjiu/item2/but_sj");
    confirm();
    until("nobody offers him a worse one", [] { return !session<All>().sateByHid(All::shenqiZuLinId); });
    role.get<demo::Bag>().give(1, 500);
    UIopenManager::closeDialog("fuli");
    EXPECT_FALSE(session<All>().sateByHid(All::tehuiId)) << "he has seen what is for sale";

    openPage(All::CaoZhiLiCai, "tehui_touzilicai/but_shengji");
    picture("invest");
    tap("tehui_touzilicai/but_shengji");
    confirm();
    until("ingots come back with the levels", [&] { return stateOf(All::CaoZhiLiCai, 1) == XinHuoDong::Claimable; });
    seconds(.5);
    picture("invested");

    open("shengqijihuo");
    waitFor("jihuo_di");
    picture("artifacts");
    auto attack = [&] { return role.get<demo::Heroes>().strength(1)[3]; };
    double before = attack();
    tap("jihuo_di/jihuo1/btn_gm");
    confirm();
    until("it makes his heroes stronger", [&] { return attack() > before; });
}

}  // namespace
