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

using All = XinHuoDongGanS;

struct Activities : Play {
    // Among the rows of today.
    static int32_t stateOf(int32_t id, int32_t place) {
        All::Rows rows = session<All>().getOtherHDArr(id);
        return session<All>().stateOf(id, place + (rows.empty() ? 0 : rows[0].kindex));
    }
};

TEST_F(Activities, APageThatLiesOpenAtMidnightShowsTheNewDay) {
    enterGrown(20);
    openPage(All::qiandaoId, "fuli_qiandao_new/list_jiangli/item0/btn_qd");
    tap("fuli_qiandao_new/list_jiangli/item0/btn_qd");
    until("he has signed in", [] { return stateOf(All::qiandaoId, 0) == XinHuoDong::Taken; });
    closeNotices();
    passDays(1);
    tap("fuli_qiandao_new/list_jiangli/item1/btn_qd");
    until("he has signed in again", [] { return stateOf(All::qiandaoId, 1) == XinHuoDong::Taken; });
    closeNotices();

    openPage(All::lianzhi, "lianzhi_2");
    passDays(1);
    waitForEnd("lianzhi_2");  // its time is over

    demo::did(role(), demo::Deed::Killed, 500910001, 20);
    open("huoyuedu");
    until("he has done something", [&] { return text("huoyuedu_mubiao/lab_dq") == "40"; });
    passDays(1);
    until("that was yesterday", [&] { return text("huoyuedu_mubiao/lab_dq") == "10"; });
}

TEST_F(Activities, ADayOfSigningInMayNameItsRewardWithoutAList) {
    constexpr int32_t potion = 210200001;
    enterGrown(20);
    Value cycles = table("sign_in"), days = cycles[1], day = days[0];
    day.set("award_items", potion);
    day.set("award_num", 7);
    cycles.set("1", std::vector{day});
    Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"sign_in", cycles}})));
    openPage(All::qiandaoId, "fuli_qiandao_new/list_jiangli/item0/btn_qd");
    auto shown = the<Basebox>("fuli_qiandao_new/list_jiangli/item0/img_wp").data();
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->cid, potion);
}

TEST_F(Activities, AScriptClaimsWhatIsDue) {
    enterGrown(20);
    Script::execute(
        "var hid = XinHuoDongGanS.denglujl; var day = XinHuoDongGanS.getOtherHDArr(hid)[0].kindex;"
        "function state() { return XinHuoDongGanS.getAwartdBySounInd(hid).state[day]; }");
    EXPECT_EQ(Script::eval("state()").text(), "1");
    Script::execute("XinHuoDongGanS.sendDatas(hid, day, 1);");
    until("it is taken", [] { return Script::eval("state()").text() == "2"; });
    EXPECT_EQ(Script::eval("XinHuoDongGanS.getAwartdBySounInd(99)").text(), "null");

    EXPECT_TRUE(Script::eval("XinHuoDongGanS.tehuiBoor(XinHuoDongGanS.tehuiId)").truthy());
    Script::execute("XinHuoDongGan.tehuibo = true;");  // he has had a look
    EXPECT_FALSE(Script::eval("XinHuoDongGanS.tehuiBoor(XinHuoDongGanS.tehuiId)").truthy());
}

TEST_F(Activities, WhatIsNotNeededIsRecycled) {
    demo::Role& role = enterGrown(20);
    openPage(All::HuiShouId, "huishou_huodon1/list_item/item0/but_qiandao");
    picture("recycle_event");
    role.get<demo::Bag>().give(210200130, 25);
    tap("huishou_huodon1/btn_5");
    until("ore can be handed in", [&] { return stateOf(All::HuiShouId, 10) == XinHuoDong::Claimable; });
    int64_t coins = count(4);
    tap("huishou_huodon1/list_item/item0/but_qiandao");
    until("it is paid", [&] { return count(4) == coins + 1000; });
    EXPECT_EQ(count(210200130), 15);
    until("one less is left", [&] { return text("huishou_huodon1/list_item/item0/lab_cs") == "剩余299次"; });
    tap("huishou_huodon1/list_item/item0/but_qiandao");
    until("too little is left for another time", [&] { return stateOf(All::HuiShouId, 10) == XinHuoDong::NotYet; });
    tap("huishou_huodon1/but_qiandao");
    waitFor("huishou_jilu/list_item/item1");
    closeNotices();
    picture("recycle_event_log");
    EXPECT_EQ(text("huishou_jilu/list_item/item0/lab_cs0"), myself().nickname);
}

TEST_F(Activities, WhatHeNeedsIsRecycledOnlyWhenHeSaysSo) {
    constexpr int32_t armour = 102000002;
    enterGame();
    role().get<demo::Bag>().give(armour, 1);
    openPage(All::HuiShouId, "huishou_huodon1/list_item/item0/but_qiandao");
    tap("huishou_huodon1/btn_2");
    tap("huishou_huodon1/list_item/item0/but_qiandao");
    seconds(.5);
    picture("recycle_event_dear");
    EXPECT_TRUE(isSaid(the("xinxitishi"), "皮甲"));
    EXPECT_EQ(count(armour), 1);
    confirm();
    until(
        "he means it", [&] { return !count(armour); }, 3);
}

TEST_F(Activities, TrainingGoesStepByStep) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(1, 1000);
    seconds(1);
    open("suffer");
    waitFor("lianzhi_2");
    picture("training");
    int32_t level = myself().lvl;
    for (int step = 0; step < 5; ++step) {
        tap("lianzhi_2/btn_lianzhi");
        confirm();
        until("the step is taken", [&] { return stateOf(All::lianzhi, step) == XinHuoDong::Taken; });
        closeNotices();
    }
    EXPECT_GT(myself().lvl, level);
    EXPECT_EQ(count(1), 1000 - 10 - 30 - 60 - 100 - 180);
    until("his share of the pool is told", [&] { return isShown("lianzhi_2/list_lz/item0"); });
    picture("training_over");
}

// The server is joined with others on its hundredth day.
TEST_F(Activities, AMergeIsCelebrated) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(1, 1000);
    setDay(role, 100);
    openPage(All::HeFuDengluId, "kaifu_dengji/list_dj/item0/btn_lq", "hefu");
    picture("merge_days");
    tap("kaifu_dengji/list_dj/item0/btn_lq");
    until("the first day is rewarded", [&] { return stateOf(All::HeFuDengluId, 0) == XinHuoDong::Taken; });

    openPage(All::HeFuDuiHuanId, "kaifu_washi_list", "hefu");
    for (int32_t sign = 250300216; sign <= 250300219; ++sign) role.get<demo::Bag>().give(sign, 2);
    until("all signs are there", [&] { return stateOf(All::HeFuDuiHuanId, 0) == XinHuoDong::Claimable; });
    closeNotices();
    picture("merge_words");
    tap("kaifu_dengji/list_dj/item0/but_qiandao");
    until("they are exchanged", [&] { return count(250300216) == 1 && count(250300219) == 1; });
    closeNotices();

    openPage(All::HeFuTimeId, "hefu_5/list_libao/item0/but_goumai", "hefu");
    picture("merge_sale");
    int64_t ingots = count(1), keys = count(210200113);
    tap("hefu_5/list_libao/item0/but_goumai");
    confirm();
    until("it is bought", [&] { return count(210200113) == keys + 5; });
    EXPECT_EQ(count(1), ingots - 50);
    closeNotices();

    openPage(All::hefuLjCz, "tehui_leijichongzhi", "hefu");
    picture("merge_recharge");
    passDays(7);
    waitFor("huodongjuanzhou_di/zanwu");  // it is over
}

TEST_F(Activities, TheRoadOfConquestGoesOnByStages) {
    demo::Role& role = enterGrown(20);
    seconds(1);
    open("zhengfuzhilu");
    waitFor("zhengfuzhilu/list_renwu/item2/but_qiandao");
    picture("road");
    int64_t oils = count(210200082);
    tap("zhengfuzhilu/list_renwu/item2/but_qiandao");
    until("the level is rewarded", [&] { return count(210200082) == oils + 1; });
    waitFor("zhengfuzhilu/list_renwu/item2/lab_ylq");
    demo::did(role, demo::Deed::Killed, 500910002, 3);
    until("monsters are counted", [&] { return text("zhengfuzhilu/list_renwu/item0/lab_num").ends_with("/20"); });
    for (auto [deed, what, count] : {std::tuple(demo::Deed::Killed, 500910003, 20),
                                     {demo::Deed::Used, 1, 10},
                                     {demo::Deed::Spent, 1, 10},
                                     {demo::Deed::Gathered, 1, 5}})
        demo::did(role, deed, what, count);
    closeNotices();
    for (const char* row :
         {"list_renwu/item0", "list_renwu/item1", "list_renwu/item3", "list_renwu1/item0", "list_renwu1/item1"}) {
        tap("zhengfuzhilu/" + std::string(row) + "/but_qiandao");
        closeNotices();
    }
    picture("road_done");
    for (int prize = 0; prize < 3; ++prize) {
        tap("zhengfuzhilu/list_jl/item" + std::to_string(prize) + "/but_lingqu66");
        closeNotices();
    }
    until("the next stage begins", [&] { return text("zhengfuzhilu/list_renwu/item0/lab_yaoqiu") == "击败100个敌人"; });
    seconds(1);
    picture("road_further");
}

TEST_F(Activities, PagesTellOfWhatGoesOnElsewhere) {
    demo::Role& role = enterGrown(40);
    role.get<demo::Bag>().give(1, 1000);
    demo::recharge(role, 300);
    seconds(1);
    closeNotices();
    openPage(2033, "tehui_chongzhipaiming/list_xz/item0");
    until("the player is the first", [&] { return text("tehui_chongzhipaiming/paiming") == "1"; });
    picture("ranking");
    for (int32_t activity : {2004, 2009, 2051, 2101}) {
        openPage(activity, "kaifu_tolchen");
        picture("leads_" + std::to_string(activity));
    }
    tap("fuli/btn_jj");
    openPage(2101, "kaifu_tolchen");
    tap("kaifu_tolchen/btn_ck");
    waitForScene(MAP_JIDOUBOSS);
}

// Behind the artifacts are pages for the few.
TEST_F(Activities, TheExclusiveOnesAreBehindTheArtifacts) {
    demo::Role& role = enterGrown(60);
    role.get<demo::Bag>().give(1, 1000);
    seconds(1);
    EXPECT_FALSE(RedDot::isOn("shengqijihuo")) << "what is only for sale calls nobody";
    open("shengqijihuo", 2);
    waitFor("huodong_expfazhen/but_gm");
    picture("exclusive_circle");
    tap("huodong_expfazhen/but_gm");
    confirm();
    until("it is bought for good", [&] { return isShown("huodong_expfazhen/yijihuo"); });
    EXPECT_EQ(count(1), 800);
    EXPECT_EQ(demo::OnExpRate::raise(role, 100), 150);
    for (int page = 1; page < 4; ++page) {
        tap("nvshencifu_di/btnbox/item" + std::to_string(page));
        seconds(1);
        picture("exclusive_" + std::to_string(page));
    }
    UIopenManager::closeDialog("shengqijihuo");

    demo::did(role, demo::Deed::Killed, 500910002, 1);
    for (int kill = 0; kill < 30; ++kill) demo::did(role, demo::Deed::Killed, 500910002, 1);
    waitFor("mobile_shang/tujianhongbao");
    seconds(1);
    EXPECT_EQ(text("mobile_shang/lab_num"), "2");
    picture("packets");
    tap("mobile_shang/tujianhongbao");
    waitFor("hongbao/btn_c");
    seconds(.5);
    picture("packet");
    tap("hongbao/btn_c");
    waitFor("hongbao/item");
    closeNotices();
    picture("packet_opened");
    demo::OnOrder::all().at("level")(role, {role.record.lvl + 1});
    seconds(1);
    EXPECT_TRUE(isShown("hongbao/item")) << "he still looks at what was in it";
}

TEST_F(Activities, NewThingsAreListed) {
    enterGrown(20);
    seconds(1);
    open("gongnengzonglan");
    waitFor("xinneirong/list_nr/item4");
    picture("newcontent");
    tap("xinneirong/list_nr/item0/but_qw");
    waitFor("zhengfuzhilu");
}

}  // namespace
