#include "Bag.h"
#include "Drop.h"
#include "features/character/holyspirit/ShengLingControl.h"
#include "features/character/outfits/QiLingData.h"
#include "features/forge/insurance/events.h"
#include "features/forge/ronglian/events.h"
#include "features/forge/washing/XiLianMange.h"
#include "features/opsactivities/window/messages.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Play.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "Tasks.h"
#include "velm/Clip.h"
#include "velm/StageObj.h"

namespace {

struct Forging : Play {
    demo::Bag* bag = nullptr;

    void enter(int32_t level = 60) {
        bag = &enterGrown(level).get<demo::Bag>();
        bag->give(4, 1000000);
    }
};

TEST_F(Forging, RingsWakeAndAreRefined) {
    constexpr int32_t shard = 210207001, grindstone = 210207002;
    enter();
    bag->give(shard, 40);
    bag->give(grindstone, 40);
    open("tejie");
    EXPECT_FALSE(isShown("tejie_xin/btn_tjsj3")) << "no ring is awake";
    int32_t before = myself().zhandou;
    for (int32_t level = 1; level <= 9; ++level) {
        tap("tejie_xin/tejie_xin_tejie/but_jh");
        until(
            "the rings have risen", [=] { return session<GameStatic>().tejieLvl == level; }, 3);
    }
    EXPECT_GT(myself().zhandou, before);
    seconds(1);
    picture("rings");
    tap("tejie_xin/tejie_jieduan/btn_zuo");
    seconds(.5);
    picture("rings_done");
    EXPECT_TRUE(isShown("tejie_xin/tejie_xin_tejie/lab_yjh"));

    tap("tejie_xin/btn_tjsj3");
    seconds(.5);
    const std::string page = "tejie_xin/tejie_xin_damosuipian/";
    const std::string level = text(page + "lab_5");
    for (int i = 0; i < 20 && text(page + "lab_5") == level; ++i) {
        tap(page + "btn_tjsj");
        seconds(.3);
    }
    EXPECT_NE(text(page + "lab_5"), level) << "luck helps in the end";
    picture("rings_refine");
    open("jineng", 2);
    picture("rings_skills");

    int64_t shards = bag->count(shard);
    open("fuli", XinHuoDongGanS::TeJieDaMoId);
    seconds(1);
    picture("rings_goals");
    tap("huodong_tejie/but_shengji");
    until(
        "the first stage is paid for", [&] { return bag->count(shard) == shards + 10; }, 3);

    int64_t stones = bag->count(grindstone);
    open("moneyactivity", ActivityVO::SpecialSkill);
    picture("rings_activity");
    tap("huodong_tejie/but_shengji");
    until(
        "the operator pays for it as well", [&] { return bag->count(grindstone) == stones + 3; }, 3);
}

TEST_F(Forging, AGuidedPlayerWhoOnlyLooksSeesOneEnhancement) {
    constexpr int32_t guided = 100000018, iron = 210300002;
    demo::Role& role = enterGrown(20);
    auto& tasks = role.get<demo::Tasks>();
    tasks.giveUp(100000001);
    tasks.take(guided);
    auto& things = role.get<demo::Bag>();
    things.give(4, 1000);
    things.give(iron, 2);
    seconds(1);
    open("zb_zhuzao");
    until("the place is enhanced", [&] { return things.count(iron) == 1; });
    seconds(10);
    EXPECT_EQ(things.count(iron), 1);
}

TEST_F(Forging, WornPlacesInheritFromEquipment) {
    constexpr int32_t silverRing = 104000003, helmet = 109602001;
    enter();
    ItemRecord washed = demo::dropped(silverRing), awakened = demo::dropped(helmet);
    washed.chongzhu = {{0, 50}, {9, 7}};
    awakened.qlvl = 2;
    bag->give(washed, Came::Silent);
    bag->give(awakened, Came::Silent);
    seconds(1);
    open("xilianchuancheng");
    const std::string window = "zb_chuancheng/";
    tap(window + "list_zuo/item0");
    seconds(.5);
    picture("inherit_washed");
    tap(window + "but_cc");
    until(
        "his ring is a plain one now", [] { return XiLianMange::washedPieces().empty(); }, 3);
    seconds(1);
    EXPECT_FALSE(session<XiLianMange>().chongzhu(5).empty()) << "the second place had nothing";
    washed.chongzhu = {{0, 10}};
    for (int i = 0; i < 2; ++i) {
        bag->give(washed, Came::Silent);
        seconds(1);
        tap(window + "list_zuo/item0");
        tap(window + "but_cc");
        seconds(1);
    }
    EXPECT_TRUE(isSaid(the("xinxitishi"), "左戒指现有的生命10会被替换")) << "now both have something";
    tap("xinxitishi/but_2");

    tap(window + "but_kcc");
    seconds(.5);
    tap(window + "list_zuo/item0");
    seconds(.5);
    picture("inherit_awakened");
    tap(window + "but_cc");
    until(
        "the place of helmets is awake", [] { return session<QiLingData>().getQlingPartLvl(20) == 2; }, 3);
}

// Bosses leave them.
TEST_F(Forging, OfEquipmentThatCameWashedTheBestIsKept) {
    constexpr int32_t shoes = 105000041, better = 105000051;
    enter();
    for (int32_t life : {20, 30, 50, 10}) {
        ItemRecord washed = demo::dropped(shoes);
        washed.chongzhu = {{0, life}};
        bag->give(washed, Came::Picked);
    }
    until(
        "he wears a pair", [&] { return bag->count(shoes) == 3; }, 10);
    open("beibao", 2);
    tap("huishou/but_1");
    until(
        "two more are of no use", [&] { return bag->count(shoes) == 1; }, 3);
    EXPECT_EQ(asEquip(session<ItemDataManager>().getVoByCid(shoes))->chongzhu[0].value, 50) << "his place gains by it";
    UIopenManager::closeDialog("beibao");
    ItemRecord forged = *bag->worn(11);
    forged.reglvl = 1;
    bag->change(forged);
    bag->give(better);
    until(
        "what was washed and forged comes off", [&] { return !bag->count(better); }, 10);
}

TEST_F(Forging, WholeSetsAreNoticed) {
    enter(30);
    for (int32_t piece : {102000003, 103000003, 105000003}) bag->wearNew(piece);
    double before = bag->property().at(9);
    open("beibao");
    for (int32_t piece : {106000003, 105000001, 105000003}) {
        bag->wearNew(piece);
        seconds(.5);
    }
    UIopenManager::closeDialog("beibao");
    waitFor("tishi_shenghzuangtao", 3);
    seconds(.5);
    picture("set_whole");
    EXPECT_GT(bag->property().at(9), before);
    tap("tishi_shenghzuangtao/but_guanbi");
    waitForEnd("tishi_shenghzuangtao", 1);

    bag->give(210204006, 100);
    open("shengling");
    for (int32_t place = 1; place <= 11; ++place)
        for (int i = 0; i < 3; ++i) session<ShengLingControl>().req_ShengLingUpgrade(place);
    waitFor("tishi_taozhuangtao1", 3);
    seconds(.5);
    picture("set_spirits");
    EXPECT_FALSE(isShown("tishi_taozhuangtao1/zuida"));
}

TEST_F(Forging, InsuredEquipmentIsKept) {
    constexpr int32_t armour = 102000003, charm = 210206003;
    enter(30);
    bag->wearNew(armour);
    bag->give(charm, 10);
    seconds(1);
    Hooks::showTips(session<ItemDataManager>().getDataByPart(2), true, "juese");
    seconds(.5);
    picture("insurance_tip");
    tap("tips/but_toubao");
    seconds(.5);
    tap("toubao_1/btn_jia");
    tap("toubao_1/btn_jia");
    EXPECT_EQ(text("toubao_1/lab_jifen"), "10/4");
    tap("toubao_1/btn_toubao");
    seconds(.5);
    touch(Input::Press, {20, 420});
    touch(Input::Release, {20, 420});  // beside the question
    tap("xinxitishi/but_1");
    until(
        "it is insured", [&] { return text("toubao_1/number") == "3"; }, 3);
    picture("insurance");
    EXPECT_EQ(bag->count(charm), 6);
    EXPECT_EQ(bag->worn(2)->jianding, 3);

    ItemRecord lucky = *bag->worn(2);
    lucky.lucky = 1;
    bag->change(lucky);
    seconds(.5);
    tap("toubao_1/btn_toubao");
    seconds(.5);
    tap("xinxitishi/but_1");
    seconds(.5);
    EXPECT_EQ(bag->count(charm), 6) << "it never falls";
}

TEST_F(Forging, KernelsOfBeastsAreEaten) {
    constexpr int32_t green = 210208001, red = 210208003;
    enter();
    bag->give(green, 60);
    bag->give(red, 2);
    seconds(1);
    double life = bag->property().at(0);
    open("zb_zhuzao", 1);
    const std::string page = "zb_qianghdi/shouhun/";
    tap(page + "but_fy");
    until(
        "one is eaten", [&] { return bag->count(green) == 59; }, 3);
    seconds(1);
    picture("beastsoul");
    EXPECT_EQ(the<Clip>("shouhun/clip_la").index(), 0) << "there are more below";
    tap(page + "but_fy1");
    until(
        "he has eaten his fill", [&] { return bag->count(green) == 10; }, 3);
    EXPECT_EQ(bag->property().at(0), life + 1000);
    seconds(.5);
    EXPECT_EQ(text(page + "item2"), "赤炎兽核") << "there is no more room for the others";
    picture("beastsoul_full");
}

TEST_F(Forging, TheFurnaceEatsAndPays) {
    constexpr int32_t iron = 210300002, washStone = 210206001, rare = 210208002;
    enter();
    bag->give(iron, 60);
    bag->give(washStone, 15);
    bag->give(washStone, 5, Came::Found, 0, true);
    bag->give(rare, 2);
    seconds(1);
    int64_t before = bag->count(iron);
    open("ronglian");
    const std::string page = "ronglianlu/ronglianlu_ronglian/";
    tap(page + "but_yijian");
    seconds(.5);
    picture("furnace_full");
    tap(page + "but_ronglian");
    seconds(.5);
    EXPECT_TRUE(isSaid(the("xinxitishi"), "洗炼石x20")) << "he hasn't put it in himself";
    tap("xinxitishi/but_1");
    until(
        "it is smelted", [&] { return bag->count(iron) < before; }, 3);
    seconds(1);
    EXPECT_EQ(bag->count(rare), 2) << "only he himself puts that in";
    int32_t slot = session<ItemDataManager>().getVoByCid(rare)->id;
    auto putIn = [&](int32_t count) {
        SendEvent(Events::ronglianadd, slot - SequenceUtil::sBag + SequenceUtil::furnaceBag, count);
        seconds(.5);
        tap(page + "but_ronglian");
        seconds(.5);
    };
    putIn(1);
    EXPECT_TRUE(isSaid(the("xinxitishi"), "熔炼后就没有了"));
    picture("furnace");
    tap("xinxitishi/denglu");
    tap("xinxitishi/but_1");
    until("it is smelted", [&] { return bag->count(rare) == 1; });
    seconds(1);
    putIn(1);
    until("he isn't asked that again", [&] { return !bag->count(rare); });
    bag->give(rare, 9);
    seconds(1);
    slot = session<ItemDataManager>().getVoByCid(rare)->id;
    putIn(9);
    EXPECT_TRUE(isSaid(the("xinxitishi"), "x9（稀有）")) << "he has ticked it for one";
    tap("xinxitishi/but_2");
    tap("ronglianlu/but_sc");
    seconds(.5);
    picture("furnace_shop");
    tap("ronglianlu/ronglianlu_shangcheng/list_shang/item2/btn_queren");
    seconds(.5);
    tap("goumai/but_goumai");
    seconds(.5);
    tap("xinxitishi/but_1");
    until(
        "its shop sells", [&] { return bag->count(washStone) == 2; }, 3);
}

TEST_F(Forging, WhatLiesInOneFireIsntPutIntoTheOther) {
    constexpr int32_t iron = 210300002, ingots = 1, some = 60;
    enter();
    bag->give(iron, some);
    bag->give(ingots, 100);
    seconds(1);
    open("ronglian");
    tap("ronglianlu/ronglianlu_ronglian/" + std::to_string(iron));
    choose("添加");
    server->line.delay = 1000;
    tap("ronglianlu/ronglianlu_ronglian/but_ronglian");
    tap("ronglianlu/ronglianlu_ronglian/but_ronglian1");
    EXPECT_FALSE(isShown("xinxitishi"));
    seconds(3);
    EXPECT_EQ(bag->count(iron), 0);
    EXPECT_EQ(bag->count(ingots), 100);
}

}  // namespace
