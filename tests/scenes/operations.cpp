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

struct Operations : Play {
    using Play::open;
    void open(int32_t type, const std::string& row) { openPage(type, row, "moneyactivity"); }
};

// Whoever buys ingots finds it counted in each of the pages about it.
TEST_F(Operations, WhatOneBuysAndSpendsIsCounted) {
    demo::Role& role = enterGrown(12);
    auto& bag = role.get<demo::Bag>();
    bag.give(210210602);
    seconds(1);
    ItemDataManager::use(session<ItemDataManager>().getBagItemVoByCid(210210602));
    until("the card is used", [&] { return !count(210210602); });
    seconds(1);
    closeNotices();
    open(ActivityVO::GiftPerRecharge, "chongzhizengli");
    picture("operations_gifts");
    int64_t coins = count(4);
    tap("chongzhizengli/btn_cz");
    until("all gifts have come", [&] { return count(4) > coins; });
    seconds(1);
    closeNotices();

    open(ActivityVO::DailyRecharge, "lianchonghaoli");
    picture("operations_daily");
    tap("lianchonghaoli/list_item/item0/btn_peiyan");
    seconds(1);
    closeNotices();
    open(ActivityVO::RechargePath, "choujiang1_huodong");
    tap("choujiang1_huodong/btn_kaishi");
    seconds(1);
    closeNotices();
    picture("operations_path");
    EXPECT_EQ(text("choujiang1_huodong/lab_1"), "免费次数 6") << "one of seven was taken";

    int64_t ingots = count(1);
    open(ActivityVO::MagicBox, "jierishengdian_mohe");
    tap("jierishengdian_mohe/but_gm5");
    waitFor("xinxitishi");
    seconds(.5);
    tap("xinxitishi/but_1");
    until("five boxes are paid for", [&] { return count(1) == ingots - 90; });
    seconds(1);
    closeNotices();
    EXPECT_EQ(text("jierishengdian_mohe/lab_dq"), "已开启5次");
    picture("operations_box");

    const std::pair<int32_t, const char*> others[] = {
        {ActivityVO::Outfits, "houtai_shizhuang"},
        {ActivityVO::RankByRecharge, "kuafuxiaofei"},
        {ActivityVO::Hints, "nianshou"},
        {ActivityVO::DoubleBosses, "nianshou"},
        {ActivityVO::RechargeDays, "kaifu_lianxuchongzhi/list_item/item0"}};
    for (auto [type, page] : others) {
        open(type, page);
        picture("operations_" + std::to_string(type));
    }
}

// By the names that their authors know.
TEST_F(Operations, ScriptsReadWhatTheOperatorRuns) {
    demo::Role& role = enterGrown(12);
    seconds(1);
    constexpr int32_t potion = 210200001, drink = 210200002;
    ActivityVO words{.id = 900, .overTime = INT32_MAX}, smelting{.id = 901, .overTime = 500};
    words.type = ActivityVO::Words;
    smelting.type = ActivityVO::Smelting;
    words.itemObjArr = {{.items = {{potion, 3}}, .actNum = 2, .myNum = 2},
                        {.items = {{potion, 4}}, .actNum = 2, .costs = {{drink, 1}}, .conditions = {{7, 8, 9}}}};
    role.send(Events::houtaihuodong_duanxian, ActivityVOList{"", {words, smelting}});
    until("they are known", [] { return Script::eval("ActivityControl.ishaveAct(507)").truthy(); });
    Script::execute("var all = ActivityControl.getInstance(); var row = all.activiArrData[0].itemObjArr[1];");
    const std::pair<const char*, const char*> answers[] = {
        {"row.id + ' ' + row.index + ' ' + row.item_arr[0] + ' ' + row.item_conts[0]", "900 1 210200001 4"},
        {"row.item_arr1[0] + ' ' + row.tiaojian3[0] + ' ' + row.state", "210200002 9 1"},
        {"ActivityUtil.getState(row) + ' ' + ActivityUtil.jiziDuiHuan(row)", "1 true"},
        {"all.tishinum + ' ' + all.isNULL + ' ' + all.isChuanCheng", "1 false false"},
        {"all.ronglianObj.overTime + ' ' + all.activiArrData.length", "500 1"}};
    for (const auto& [asked, answer] : answers) EXPECT_EQ(Script::eval(asked).text(), answer) << asked;
}

// One page shows several hints.
TEST_F(Operations, AHintHasNothingOfTheOneBefore) {
    demo::Role& role = enterGrown(12);
    open(ActivityVO::Hints + 1, "nianshou");
    seconds(1);
    ActivityVO named{.id = 900, .overTime = INT32_MAX, .name = "魔物", .info = "|除魔||10|20"}, plain{.id = 901};
    named.type = plain.type = ActivityVO::Hints + 1;
    role.send(Events::houtaihuodong_duanxian, ActivityVOList{"", {named, plain}});
    until("it has a name of its own", [&] { return isSaid(the("nianshou/but_cz"), "除魔"); });
    tap("huodongchuangkou/btnbox/item1");
    EXPECT_TRUE(isSaid(the("nianshou/but_cz"), "立即前往"));
    EXPECT_GT(the("nianshou/but_cz").y(), 20);
}

// Of an offer the server needn't say in what one pays.
TEST_F(Operations, AnOfferIsPaidInIngots) {
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(1, 60);
    open(ActivityVO::Offers, "huodong/list_item/item0/but_goumai");
    ActivityVO offers{.id = 900, .overTime = INT32_MAX, .type = ActivityVO::Offers};
    offers.itemObjArr = {{.items = {{210200001, 5}}, .actNum = 7, .costs = {{0, 60, 100}}}};
    role.send(Events::houtaihuodong_duanxian, ActivityVOList{"", {offers}});
    until("they are others", [&] { return text("huodong/list_item/item0/shengyu") == "剩余7"; });
    tap("huodong/list_item/item0/but_goumai");
    until("he is asked", [&] { return isToldOf("60元宝"); });
}

// Both want ingots that were bought or spent, or tickets.
TEST_F(Operations, LuckStopsOnWhatTheServerDrew) {
    demo::Role& role = enterGrown(12);
    auto& bag = role.get<demo::Bag>();
    bag.give(1, 500);
    bag.spend(1, 100);
    bag.give(210210604, 10);
    demo::did(role, demo::Deed::Charged, 1, 200);
    seconds(1);
    open(ActivityVO::Wheel, "xingyundazhuanpan");
    EXPECT_EQ(text("xingyundazhuanpan/lab_cz"), "充值次数 2");
    tap("xingyundazhuanpan/btn_cz");
    until("it turns", [&] { return the("xingyundazhuanpan/btn_cz").disabled(); });
    until("it rests", [&] { return !the("xingyundazhuanpan/btn_cz").disabled(); });
    seconds(1);
    closeNotices();
    picture("operations_wheel");
    EXPECT_EQ(text("xingyundazhuanpan/lab_cz"), "充值次数 1");
    EXPECT_TRUE(isShown("xingyundazhuanpan/list_jl/item0")) << "everybody reads who has won";
    for (const char* part : {"check_dh", "check_cj", "btn_cz"}) tap("xingyundazhuanpan/" + std::string(part));
    until("it has turned as often as it may", [] { return isToldOf("充值次数不足"); });
    EXPECT_FALSE(isToldOf("条件不足")) << "the server wasn't asked for more";

    open(ActivityVO::Grab, "xingyunduobao");
    tap("xingyunduobao/btn_duobao2");
    until("the light runs", [&] { return the("xingyunduobao/btn_duobao2").disabled(); });
    until("it stands still", [&] { return !the("xingyunduobao/btn_duobao2").disabled(); });
    seconds(1);
    closeNotices();
    EXPECT_LT(count(210210604), 10) << "some may be among the prizes";
    EXPECT_EQ(text("xingyunduobao/lab_3"), "已夺宝10次");
    tap("xingyunduobao/baoxiang/item0/btn_lq");
    until("the chest is open", [&] { return !isShown("xingyunduobao/baoxiang/item0/btn_lq"); });
    seconds(1);
    closeNotices();
    picture("operations_grab");
}

TEST_F(Operations, PacksComeWithWhatOneBuys) {
    demo::Role& role = enterGrown(12);
    waitFor("anniu_li");
    waitFor("anniu_xs");
    picture("operations_prompts");
    tap("anniu_xs");
    waitFor("xianshilibao");
    tap("xianshilibao/close");
    demo::tellActivities(role);
    seconds(1);
    EXPECT_FALSE(isShown("anniu_xs")) << "he has seen the pack, and can't take it yet";

    demo::did(role, demo::Deed::Charged, 1, 500);
    for (const char* prompt : {"anniu_xs", "anniu_li"}) {
        waitFor(prompt);
        int64_t coins = count(4);
        tap(prompt);
        waitFor("xianshilibao");
        seconds(.5);
        picture(std::string("operations_") + prompt);
        tap("xianshilibao/btn_cz");
        waitForEnd("xianshilibao");
        waitForEnd(prompt);
        until("the bag tells of it", [&] { return count(4) > coins; });
        seconds(1);
        closeNotices();
    }
}

TEST_F(Operations, BossesThatFallAreRewarded) {
    demo::Role& role = enterGrown(12);
    int32_t boss = 0;
    for (const auto& [key, row] : table("robot").fields())
        if (row.i("boss")) boss = key.i();
    demo::did(role, demo::Deed::Killed, boss);
    until("a reward waits", [] { return RedDot::isOn("quanmingdaguai"); });
    open("quanmingdaguai");
    waitFor("quanmindaguai/list_cz/item0/btn_tisheng");
    picture("operations_bosses");
    int64_t coins = count(4);
    tap("quanmindaguai/list_cz/item0/btn_tisheng");
    until("the reward has come", [&] { return count(4) > coins; });

    demo::did(role, demo::Deed::Killed, boss);
    demo::did(role, demo::Deed::Killed, boss);
    closeNotices();
    tap("quanmindaguai/btnbox/item1");  // what all players have done together
    waitFor("quanmindaguai/list_cz/item0/btn_tisheng");
    seconds(.5);
    coins = count(4);
    tap("quanmindaguai/list_cz/item0/btn_tisheng");
    until("that reward has come as well", [&] { return count(4) > coins; });
}

// The last of all bosses asks for trophies, and is met where it lives.
TEST_F(Operations, TrophiesLeadToTheFinalBoss) {
    constexpr int32_t trophy = 210204113;
    demo::Role& role = enterGrown(35);
    open("quanmingdaguai");
    waitFor("quanmindaguai/btnbox/item2");
    tap("quanmindaguai/btnbox/item2");
    seconds(1);
    tap("zhongjiboss/lab_dm");
    seconds(.3);
    EXPECT_EQ(role.record.sceneId / 100, 101) << "without trophies nobody goes anywhere";
    role.get<demo::Bag>().give(trophy, 4);
    until("they are counted", [&] { return text("zhongjiboss/tiaojian") == "首领獠牙 4/3"; });
    picture("operations_finalboss");
    tap("zhongjiboss/lab_dm");
    confirm();
    until("he is there", [&] { return role.record.sceneId == MAP_XIULUO_MIN; });
    EXPECT_EQ(count(trophy), 1);

    seconds(2);
    open("quanmingdaguai");
    waitFor("quanmindaguai/btnbox/item2");
    tap("quanmindaguai/btnbox/item2");
    seconds(1);
    tap("zhongjiboss/lab_dm");
    waitForEnd("quanmindaguai");  // he walks to it, and needs no more trophies for that
}

TEST_F(Operations, ABoxGivesWhatOneChooses) {
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(210201742, 3);
    seconds(1);
    Play::open("beibao");
    tap("beibao/210201742");
    choose("使用");
    waitFor("xuanzejiangli");
    seconds(1);
    tap("xuanzejiangli/btn_lq");
    EXPECT_TRUE(isToldOf("请先选择物品")) << "nothing is chosen for him";
    tap("xuanzejiangli/list/item1");
    tap("xuanzejiangli/btn_jia");
    seconds(.5);
    picture("operations_choice");
    tap("xuanzejiangli/btn_lq");
    waitForEnd("xuanzejiangli");
    until("the bag tells of it", [] { return count(107000003) == 2; });
    EXPECT_EQ(count(210201742), 1);
}

TEST_F(Operations, NoticesLeadToWhatVipLevelsBring) {
    enterGrown(12).record.vip = 2;
    myself().vip = 2;
    for (const char* key : {"vipshengji", "viptiyan", "chengweivip", "viptishi"}) {
        Play::open(key);
        picture(std::string("operations_") + key);
        UIopenManager::closeDialog(key);
    }
    AlertCode(-3603);
    waitFor("chengweivip");
    seconds(.5);
    tap("chengweivip/but_vip");
    waitFor("vip");
}

TEST_F(Operations, EquipmentOfTheSecondClassBecomesBetter) {
    constexpr int32_t robe = 102200001;
    demo::Role& role = enterGrown(25);
    auto& bag = role.get<demo::Bag>();
    role.record.funArr = {role.record.faction, 2};
    session<UserData>().funArr = role.record.funArr;
    for (int i = 0; i < 5; ++i) bag.give(robe);
    bag.give(101100002);
    seconds(1);
    if (isShown("shengji")) tap("shengji/close");  // else he puts one on by himself, maybe the one that is chosen
    auto kept = [] {
        return std::ranges::count_if(session<ItemDataManager>().bagEquip(),
                                     [](const auto& item) { return item->cid == robe && !isUseless(*asEquip(item)); });
    };
    EXPECT_EQ(kept(), 2) << "one for here, and one for a collection";
    open(ActivityVO::Equipment, "zhuangbei_duihuan/" + std::to_string(robe));
    tap("zhuangbei_duihuan/" + std::to_string(robe));
    seconds(.3);
    picture("operations_equipment");
    EXPECT_EQ(text("zhuangbei_duihuan/lab_cishu"), "剩余兑换次数 2");
    for (int times = 1; times <= 2; ++times) {
        tap("zhuangbei_duihuan/btn_peiyan");
        confirm();
        waitFor("huodewupin");  // he may put the new one on at once
        seconds(1);
        closeNotices();
        tap("zhuangbei_duihuan/" + std::to_string(robe));
        seconds(.3);
    }
    EXPECT_EQ(text("zhuangbei_duihuan/lab_cishu"), "剩余兑换次数 0");
    EXPECT_TRUE(the("zhuangbei_duihuan/btn_peiyan").disabled());
    EXPECT_EQ(kept(), 1);
}

// Fifty draws are enough for a prize, whoever makes them.
TEST_F(Operations, AllPlayersDigTogether) {
    demo::Role& role = enterGrown(30);
    demo::did(role, demo::Deed::Dug, 0, 49);
    seconds(1);
    open("baozang");
    waitFor("baozang_wabao/btn_xq");
    EXPECT_EQ(text("baozang_wabao/lab_quanfu"), "全服寻宝 49/50");
    demo::did(role, demo::Deed::Dug, 0, 2);
    tap("baozang_wabao/btn_xq");
    waitFor("tanbao_wupin/but_huode");
    until("one prize is found", [&] { return text("tanbao_wupin/lab_cishu") == "1/50"; });
    seconds(1);
    picture("operations_dig");
    EXPECT_EQ(role.get<demo::Mailbox>().letters.back().title, "全服寻宝");
    tap("tanbao_wupin/but_huode");
    waitFor("yungouhaoli_jili/list_jilu/item0");
    seconds(.5);
    picture("operations_digrecords");
}

TEST_F(Operations, TreasuresLieUnderCellsAndOnStairs) {
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(210210621, 10);
    demo::did(role, demo::Deed::Charged, 1, 500);
    seconds(1);
    open(ActivityVO::Seek, "xunzhaobaozang");
    tap("xunzhaobaozang/list_gezi/item3/clip_pinjie");
    confirm();
    until("the cell is open", [&] { return !isShown("xunzhaobaozang/list_gezi/item3/clip_pinjie"); });
    seconds(1);
    closeNotices();
    picture("operations_seek");
    tap("xunzhaobaozang/btn_yulan");
    waitFor("xunzhaoyulan/list_gezi/item0");
    seconds(.5);
    picture("operations_prizes");
    App::dialog->closeAll();
    EXPECT_EQ(count(210210621), 9);

    role.get<demo::Bag>().give(210210625);
    open(ActivityVO::Seek, "xunzhaobaozang");
    auto grandPrize = [this] { return the<Basebox>("xunzhaobaozang/item_1").data()->cid; };
    const int32_t before = grandPrize();
    tap("xunzhaobaozang/btn_sx");
    confirm();
    until("there is another grand prize", [&] { return grandPrize() != before; });
    App::dialog->closeAll();

    open(ActivityVO::Rise, "bubugaosheng");
    EXPECT_EQ(text("bubugaosheng/cishu"), "剩余次数 8");
    tap("bubugaosheng/but_cj");
    until("something was won", [&] { return isShown("bubugaosheng/list1/item0"); });
    seconds(1);
    closeNotices();
    picture("operations_rise");
}

// Many activities share a page.
TEST_F(Operations, APageKeepsNothingOfTheActivityBefore) {
    demo::Role& role = enterGrown(12);
    open(ActivityVO::DailyRecharge, "lianchonghaoli/anniu/100元");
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

    tap("huodongchuangkou/btnbox/item1");
    drag("huodong/list_item", 0, -300);
    seconds(1);
    EXPECT_NE(text("huodong/list_item/item0/item_name"), "1");
    tap("huodongchuangkou/btnbox/item2");
    EXPECT_EQ(text("huodong/list_item/item0/item_name"), "1");
}

TEST_F(Operations, GoalsExchangesAndOffersBringTheirThings) {
    demo::Role& role = enterGrown(12);
    auto& bag = role.get<demo::Bag>();
    bag.give(1, 500);
    for (int32_t word : {250300213, 250300214, 250300215}) bag.give(word);
    seconds(1);
    open("moneyactivity");
    waitFor("huodong");
    picture("operations_goals");
    int64_t coins = count(4);
    tap("huodong/list_item/item0/btn_tisheng");
    until("the reward has come", [&] { return count(4) > coins; });
    waitFor("huodewupin");
    seconds(.5);
    tap("huodewupin/denglu");
    tap("huodewupin/btn_lq");

    open(ActivityVO::Exchange, "huodong/list_item/item0/but_qiandao");
    picture("operations_words");
    tap("huodong/list_item/item0/but_qiandao");
    until("the words are gone", [&] { return count(250300213) == 0 && count(210200113) == 1; });

    open(ActivityVO::Offers, "huodong/list_item/item0/but_goumai");
    picture("operations_offers");
    tap("huodong/list_item/item0/but_goumai");
    confirm();
    until("it is bought", [&] { return count(210200113) == 6; });
    EXPECT_EQ(count(1), 440);
    EXPECT_FALSE(isShown("choujiang_huodong"));

    constexpr int32_t rankByLevel = 210;
    open(rankByLevel, "tehui_chongzhipaiming/list_xz/item0");
    EXPECT_EQ(text("tehui_chongzhipaiming/paiming"), "2");
    EXPECT_EQ(text("tehui_chongzhipaiming/list_xz/item0/lab_name"), "青衫&旧客");
    EXPECT_EQ(text("tehui_chongzhipaiming/list_xz/item1/lab_name"), myself().nickname);
    picture("operations_levels");

    open(ActivityVO::Shop, "shenmishangdian/list_sd/item0");
    picture("operations_shop");
    auto goods = [&] {
        std::string names;
        for (int i = 0; i < 8; ++i) names += text("shenmishangdian/list_sd/item" + std::to_string(i) + "/lab_name");
        return names;
    };
    std::string before = goods();
    server->line.delay = 500;
    tap("shenmishangdian/btn_zidong");
    confirm();
    EXPECT_TRUE(the("shenmishangdian/list_sd/item0").disabled()) << "he would get what comes to its place";
    server->line = {};
    until("there are other goods", [&] { return goods() != before; });

    open(ActivityVO::Lottery, "choujiang_huodong/btn_cj");
    picture("operations_lottery");
    int32_t things = session<ItemDataManager>().userItemNum();
    tap("choujiang_huodong/btn_cj");
    until("the light runs", [&] { return the("choujiang_huodong/btn_cj").disabled(); });
    until("it stands still", [&] { return !the("choujiang_huodong/btn_cj").disabled(); });
    seconds(1);
    picture("operations_drawn");
    EXPECT_EQ(text("choujiang_huodong/zuanshi1"), "18") << "the first one was free";
    EXPECT_GE(session<ItemDataManager>().userItemNum(), things);

    open(ActivityVO::Stars, "choujiang_huodong/btn_cj");
    picture("operations_stars");
    open(ActivityVO::Notice, "gengxingonggao");
    picture("operations_notice");
}

}  // namespace
