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
    std::string row;
    for (int i = 0; i < 4 && row.empty(); ++i)
        if (std::string cell = "fuli_ziyuan/lite_item/item" + std::to_string(i);
            text(cell + "/clip_lvl1") == "哥布林营地 2次")
            row = cell;
    int64_t coins = count(4);
    tap(row + "/but_ty");
    until("the coins have come", [&] { return count(4) == coins + 3000 * 2 * 7 / 10; });
    std::string next = text(row + "/clip_lvl1");
    EXPECT_NE(next, "哥布林营地 2次");
    tapAtOnce(row + "/but_ty");  // it was meant for the one before
    seconds(.25);
    EXPECT_EQ(text(row + "/clip_lvl1"), next);
    tap(row + "/but_ty");
    seconds(.5);
    EXPECT_NE(text(row + "/clip_lvl1"), next);
    auto& list = the<List>("fuli_ziyuan/lite_item");
    list.scrollTo(list.length() - 1);
    seconds(.5);
    picture("retrieval_tasks");
}

}  // namespace
