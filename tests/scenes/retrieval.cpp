#include "Dungeons.h"
#include "features/welfare/retrieval/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Play.h"
#include "velm/List.h"

namespace {

struct Retrieval : Play {};

TEST_F(Retrieval, BringsWhatWasLeftOutYesterday) {
    demo::Role& role = enterGrown(12);
    role.get<demo::Dungeons>().of(20300).runs = 1;
    SendEvent(Events::S_ZiYuanZhaoHuiData);  // the server learns that he is there today
    seconds(1);
    passDays(1);
    SendEvent(Events::S_ZiYuanZhaoHuiData);
    seconds(1);
    openPage(XinHuoDongGanS::ziyuan, "fuli_ziyuan/lite_item/item0/but_ty");
    picture("retrieval");
    EXPECT_EQ(text("fuli_ziyuan/lite_item/item0/clip_lvl1"), "哥布林营地 2次");
    int64_t coins = count(4);
    tap("fuli_ziyuan/lite_item/item0/but_ty");
    until("the coins have come", [&] { return count(4) == coins + 3000 * 2 * 7 / 10; });
    std::string next = text("fuli_ziyuan/lite_item/item0/clip_lvl1");
    EXPECT_NE(next, "哥布林营地 2次");
    tapAtOnce("fuli_ziyuan/lite_item/item0/but_ty");  // it was meant for the one before
    seconds(.25);
    EXPECT_EQ(text("fuli_ziyuan/lite_item/item0/clip_lvl1"), next);
    tap("fuli_ziyuan/lite_item/item0/but_ty");
    seconds(.5);
    EXPECT_NE(text("fuli_ziyuan/lite_item/item0/clip_lvl1"), next);
    auto& list = the<List>("fuli_ziyuan/lite_item");
    list.scrollTo(list.length() - 1);
    seconds(.5);
    picture("retrieval_tasks");
}

}  // namespace
