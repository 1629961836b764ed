#include "Bag.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"

namespace {

struct TreasureHunt : Play {};

TEST_F(TreasureHunt, DrawsFillTheWarehouseAndTheirPointsBuy) {
    demo::Role& role = enterGrown(30);
    role.get<demo::Bag>().add(BaozangGan::token, 60);
    seconds(1);
    UIopenManager::Open({.type = MenuParams::Baozang, .action = MenuParams::OPEN});
    waitFor("baozhang");
    seconds(1);
    picture("treasure");

    tap("baozang_wabao/btn_yici1");
    waitFor("baozang_wabaojl");
    seconds(.5);
    picture("treasure_found");
    tap("baozang_wabaojl/btn_lq");
    EXPECT_EQ(BaozangGan::tokens(), 50);
    EXPECT_EQ(myself().ChoujiangJifen, 100);
    EXPECT_TRUE(BaozangGan::isCangBoo());

    tap("baozhang/btn_duihuan");
    seconds(1);
    picture("treasure_exchange");
    tap("baozhang/btn_3");
    seconds(1);
    picture("treasure_records");

    tap("baozhang/btn_bwck");
    seconds(1);
    picture("treasure_warehouse");
    tap("baozang_cangku/but_kuaijie");
    until("the warehouse is empty", [] { return !BaozangGan::isCangBoo(); });

    tap("baozhang/btn_mibao");
    seconds(1);
    picture("treasure_secret");
    tap("baozhang_mibao/btn_cj");
    until("the wheel has stopped", [] { return MibaoMangeMain::mibao()->awarAll.size() == 1; });
    seconds(2);
    picture("treasure_won");
    EXPECT_EQ(MibaoMangeMain::cnums(), 0);
}

}  // namespace
