#include "Bag.h"
#include "Dungeons.h"
#include "features/welfare/retrieval/messages.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"

namespace {

struct Retrieval : Play {};

TEST_F(Retrieval, BringsWhatWasLeftOutYesterday) {
    demo::Role& role = enterGrown(12);
    role.get<demo::Dungeons>().of(20300).runs = 1;
    server->advance(86400'000);
    SendEvent("S_ZiYuanZhaoHuiData");
    seconds(1);
    UIopenManager::Open({.type = "fuli", .action = MenuParams::OPEN, .tag = ActivityTag{XinHuoDongGanS::ziyuan}});
    waitFor("fuli_ziyuan/lite_item/item0/but_ty");
    seconds(1);
    picture("retrieval");
    EXPECT_EQ(text("fuli_ziyuan/lite_item/item0/clip_lvl1"), "哥布林营地 2次");
    int64_t coins = session<ItemDataManager>().getItemCntByItemCid(4);
    tap("fuli_ziyuan/lite_item/item0/but_ty");
    until("the coins have come",
          [&] { return session<ItemDataManager>().getItemCntByItemCid(4) == coins + 3000 * 2 * 7 / 10; });
}

}  // namespace
