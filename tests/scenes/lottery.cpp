#include "Bag.h"
#include "features/opsactivities/lottery/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Mailbox.h"
#include "Play.h"

namespace {

struct Lottery : Play {};

TEST_F(Lottery, SharesAreBoughtByDayAndDrawnInTheEvening) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(1, 1000);
    seconds(1);
    openPage(XinHuoDongGanS::YunGouHaoLiId, "yungouhaoli/btn_goumai");
    tap("yungouhaoli/btn_goumai");
    waitFor("xinxitishi");
    seconds(.5);
    tap("xinxitishi/but_1");
    until("a share is his", [&] { return text("yungouhaoli/lab_yigoumai") == "我的份额 1"; });
    EXPECT_EQ(count(1), 980);
    seconds(1);
    picture("lottery");
    tap("yungouhaoli/btn_kj");
    waitFor("yungouhaoli_jili/list_jilu/item0");
    seconds(1);
    picture("lottery_buyers");

    // As many as one may have at this time of the day.
    for (int share = 1; share < 30; ++share) SendEvent(Events::send_yunhaoli_award);
    until("he has many", [&] { return text("yungouhaoli/lab_yigoumai") == "我的份额 30"; });
    SendEvent(Events::send_yunhaoli_award);
    seconds(1);
    EXPECT_EQ(text("yungouhaoli/lab_yigoumai"), "我的份额 30");

    size_t letters = role.get<demo::Mailbox>().letters.size();
    enterAt(20, 59);
    openPage(XinHuoDongGanS::YunGouHaoLiId, "yungouhaoli/btn_goumai");
    EXPECT_EQ(text("yungouhaoli/lab_xiangou"), "现在不限购，直到开奖");
    until(
        "prizes are drawn", [&] { return role.get<demo::Mailbox>().letters.size() == letters + 9; }, 90);
    tap("yungouhaoli/btn_goumai");
    seconds(1);
    EXPECT_EQ(count(1), 400);
}

}  // namespace
