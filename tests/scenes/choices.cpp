#include "Bag.h"
#include "base/number.h"
#include "config/ServerConfig.h"
#include "gamedata/events.h"
#include "log.h"
#include "Play.h"
#include "Reincarnations.h"
#include "screens/panels/ItemTag.h"
#include "velm/TextInput.h"
#include "world/map/MapData.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

// While a window is open, things come into the bag all the time. What the player has chosen there stays.
struct Choices : Play {
    demo::Role& role = enterGrown(60);
    demo::Bag& bag = role.get<demo::Bag>();
    void findSomething() {
        bag.give(210200001);
        seconds(1);
    }
    void loseLink() {
        expectLog("连接错误");
        server->drop(demo::Door::Gate);
        until("he has noticed", [] { return ServerConfig::serverErr; });
        until("he is back", [] { return !ServerConfig::serverErr && session<MapData>().sceneReady; });
        seconds(3);
    }
};

TEST_F(Choices, AStoneToInlay) {
    bag.give(210204006, 10);
    bag.give(210204013, 50);
    bag.give(210204023, 2);
    bag.give(210204025);
    open("shengling");
    tap("shengling1/btn_tp1");
    seconds(1);
    picture("shengling_risen");
    tap("shengling_di/btn_chenghao");
    seconds(1);
    tap("zhuling_xq/beibao/zhuling_list/item2");
    findSomething();
    tap("zhuling_xq/btn_tp7");
    until(
        "it is inlaid", [&] { return !bag.count(210204025); }, 3);
    EXPECT_EQ(bag.count(210204023), 2);
}

TEST_F(Choices, HowManyToExchange) {
    bag.give(210204007, 5);
    open("rongzhuang", 3);
    seconds(1);
    for (int i = 0; i < 3; ++i) tap("shenzhuang_duihuan/btn_jia");
    findSomething();
    EXPECT_EQ(the<TextInput>("shenzhuang_duihuan/lab_bangding").text(), "4");
}

TEST_F(Choices, APlaceOfTheCollection) {
    open("shoucang");
    bag.give(104000002);
    seconds(1);
    tap("shoucang/9");
    findSomething();
    EXPECT_TRUE(isShown("shoucang/btn_jihuo"));
    tap("shoucang/btn_jihuo");
    seconds(.3);
    EXPECT_FALSE(isShown("xinxitishi")) << "he has nothing for that place, and isn't asked for another one";
    picture("shoucang_place");
}

TEST_F(Choices, WhatIsPickedUpAndRecycledByItself) {
    constexpr int32_t useless = 101000001, collected = 101100001, forAllClasses = 102000003;
    role.record.tequanLvl = myself().tequanLvl = 3;
    FuzhuDatacontrol::arr[FuzhuDatacontrol::HuiShouIndex] = 1;
    for (int32_t piece : {collected, forAllClasses, useless}) bag.give(piece, 1, Came::Picked);
    until(
        "nobody needs it", [&] { return !bag.count(useless); }, 3);
    for (int32_t piece : {collected, forAllClasses}) EXPECT_EQ(bag.count(piece), 1) << "a collection wants it";
}

TEST_F(Choices, WhatIsNotToBeRecycled) {
    bag.give(101100001);
    bag.give(102000001);
    open("beibao", 2);
    seconds(1);
    auto money = [&] { return text("huishou/lab_qb"); };
    std::string all = money();
    picture("recycling_choice");
    tap("huishou/grid/item2");
    std::string less = money();
    EXPECT_NE(less, all);
    findSomething();
    EXPECT_EQ(money(), less);
    loseLink();
    EXPECT_EQ(money(), less);
}

TEST_F(Choices, AnOutfitToRaise) {
    bag.give(104501111);
    bag.give(104501121);
    open("yichu");
    seconds(1);
    std::string first = text("yichu_shizhuang/lab_name");
    tap("yichu_shizhuang/list_sd/item1");
    std::string second = text("yichu_shizhuang/lab_name");
    EXPECT_NE(second, first);
    SendEvent(Events::r_shizhuang);  // somebody near him has changed his own
    seconds(1);
    EXPECT_EQ(text("yichu_shizhuang/lab_name"), second);
}

TEST_F(Choices, ANewPasswordThatIsTypedTwice) {
    open("PassWordTwo");
    seconds(1);
    for (int i = 0; i < 6; ++i) tap("mima_erji/jian_1");
    seconds(1);
    std::string again = text("mima_erji/lab_tishi");
    loseLink();
    EXPECT_EQ(text("mima_erji/lab_tishi"), again);
}

TEST_F(Choices, ATierToLookAt) {
    bag.wearNew(600100003);
    open("zuoqi");
    seconds(1);
    EXPECT_EQ(text("juese_zuoqi/clip_jj"), "4阶");
    tap("juese_zuoqi/btn_zuo");
    tap("juese_zuoqi/btn_zuo");
    findSomething();
    EXPECT_EQ(text("juese_zuoqi/clip_jj"), "2阶");
    picture("mount_second");
}

TEST_F(Choices, APriceThatIsCorrected) {
    constexpr int32_t potion = 210200001;
    UIopenManager::Open({.type = "paimaihang",
                         .index = 1,
                         .action = MenuParams::OPEN,
                         .tag = ItemTag{session<ItemDataManager>().getVoByCid(potion)}});
    seconds(1);
    type("paimaihang_chushou1/text_money", "999999999");
    tap("paimaihang_chushou1/btn_jianhao");
    seconds(.3);
    double price = toNumber(text("paimaihang_chushou1/text_money"));
    EXPECT_LT(price, 999999999);
    EXPECT_EQ(toNumber(text("paimaihang_chushou1/lab_zj")), (bag.count(potion) - 1) * price);
    tap("paimaihang_chushou1/text_money");
    tap("paimaihang_chushou1/btn_jiahao");
    seconds(.3);
    EXPECT_EQ(toNumber(text("paimaihang_chushou1/text_money")), price) << "he hasn't named another one";
}

TEST_F(Choices, PointsToGiveOut) {
    auto& own = role.get<demo::Reincarnations>().now;
    own.points = 3;
    open("juese");
    tap("juese/btn_lunhui");
    seconds(1);
    tap("juese_lunhui/btn_fenpei");
    tap("lunhui_fenpei/btn_jia1");
    tap("lunhui_fenpei/btn_jia1");
    demo::OnUse::all().at("lunhui").does(role, Value::object({{"value", 1}}), 1);  // as if a boss had fallen
    seconds(1);
    EXPECT_EQ(text("lunhui_fenpei/lab_11"), "2");
    server->line.delay = 1000;
    tap("lunhui_fenpei/but_paiming");
    tap("lunhui_fenpei/btn_jia1");
    until(
        "they are given out", [&] { return own.points == 1; }, 3);
    seconds(3);
    EXPECT_EQ(text("lunhui_fenpei/lab_11"), "3") << "what he has added since stays";
    EXPECT_EQ(text("lunhui_fenpei/yongyou"), "0") << "and the first two are not given out once more";
    server->line.delay = 0;
    bag.give(1, 50);  // its price
    seconds(1);
    tap("lunhui_fenpei/but_haoyou");
    tap("xinxitishi/but_1");
    seconds(1);
    EXPECT_EQ(text("lunhui_fenpei/lab_11"), "0") << "a reset takes all back";
    EXPECT_EQ(text("lunhui_fenpei/yongyou"), "3");
}

}  // namespace
