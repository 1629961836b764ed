#include "Bag.h"
#include "features/opsactivities/window/messages.h"
#include "gamedata/ItemDataManager.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"

namespace {

struct Operations : Play {
    static int64_t count(int32_t cid) { return session<ItemDataManager>().getItemCntByItemCid(cid); }
    void open(int32_t type, const char* row) {
        UIopenManager::closeDialog(MenuParams::MONEYACTIVITY);
        UIopenManager::Open({.type = MenuParams::MONEYACTIVITY, .action = MenuParams::OPEN, .tag = ActivityTag{type}});
        waitFor(row);
        seconds(1);
    }
    // What tells of things that have come.
    void closeNotices() {
        if (isShown("huodewupin")) tap("huodewupin/btn_lq");
        seconds(.5);
    }
};

// Whoever buys ingots finds it counted in each of the pages about it.
TEST_F(Operations, WhatOneBuysAndSpendsIsCounted) {
    demo::Role& role = enterGrown(12);
    auto& bag = role.get<demo::Bag>();
    bag.add(210210602);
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
    waitFor("tehui_backtishi");
    seconds(.5);
    tap("tehui_backtishi/but_1");
    until("five boxes are paid for", [&] { return count(1) == ingots - 90; });
    seconds(1);
    closeNotices();
    EXPECT_EQ(text("jierishengdian_mohe/lab_dq"), "已开启5次");
    picture("operations_box");

    const std::pair<int32_t, const char*> others[] = {{ActivityVO::Outfits, "houtai_shizhuang"},
                                                      {ActivityVO::RankByRecharge, "kuafuxiaofei"},
                                                      {ActivityVO::Hints, "nianshou"},
                                                      {ActivityVO::RechargeDays, "huodong"}};
    for (auto [type, page] : others) {
        open(type, page);
        picture("operations_" + std::to_string(type));
    }
}

TEST_F(Operations, GoalsExchangesAndOffersBringTheirThings) {
    demo::Role& role = enterGrown(12);
    auto& bag = role.get<demo::Bag>();
    bag.add(1, 500);
    for (int32_t word : {250300213, 250300214, 250300215}) bag.add(word);
    seconds(1);
    UIopenManager::Open({.type = MenuParams::MONEYACTIVITY, .action = MenuParams::OPEN});
    waitFor("huodong");
    seconds(1);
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
    waitFor("xinxitishi");
    seconds(.5);
    tap("xinxitishi/but_1");
    until("it is bought", [&] { return count(210200113) == 6; });
    EXPECT_EQ(count(1), 440);
    EXPECT_FALSE(isShown("choujiang_huodong"));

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
    open(ActivityVO::Shop, "shenmishangdian");
    picture("operations_shop");
    open(ActivityVO::Notice, "gengxingonggao");
    picture("operations_notice");
}

}  // namespace
