#include "Bag.h"
#include "features/opsactivities/blessing/messages.h"
#include "gamedata/ItemDataManager.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"

namespace {

struct Blessing : Play {
    void open(int32_t type) {
        UIopenManager::closeDialog(MenuParams::MONEYACTIVITY);
        UIopenManager::Open({.type = MenuParams::MONEYACTIVITY, .action = MenuParams::OPEN, .tag = ActivityTag{type}});
        waitFor("yaoqianshu");
        seconds(1);
    }
    void dismiss() {
        waitFor("huodewupin");
        seconds(.5);
        tap("huodewupin/denglu");
        tap("huodewupin/btn_lq");
        seconds(.5);
    }
};

TEST_F(Blessing, TreeAndGoddessGiveMoreToWhoDrawsALot) {
    constexpr int32_t dew = 210210578, incense = 250300003, token = 210200113;
    auto& bag = enterGrown(12).get<demo::Bag>();
    bag.add(dew, 9), bag.add(incense, 9);
    seconds(1);
    open(NvShengVo::Tree);
    tap("yaoqianshu/btn_cf2");
    dismiss();
    picture("money_tree");
    EXPECT_EQ(text("yaoqianshu/lab_zhufuzhi"), "10");
    int64_t coins = session<ItemDataManager>().getItemCntByItemCid(4);
    tap("yaoqianshu/list_leiji/item0/btn_lq");
    until("the coins have come", [&] { return session<ItemDataManager>().getItemCntByItemCid(4) == coins + 5000; });

    open(NvShengVo::Goddess);
    tap("yaoqianshu/btn_cf2");
    until("she is pleased", [&] { return text("yaoqianshu/lab_zijin") == "60"; });
    int64_t tokens = session<ItemDataManager>().getItemCntByItemCid(token);
    tap("yaoqianshu/list_leiji/item0/btn_lq");
    until("the tokens have come", [&] { return session<ItemDataManager>().getItemCntByItemCid(token) == tokens + 2; });
    seconds(1);
    picture("goddess");
}

}  // namespace
