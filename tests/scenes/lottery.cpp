#include "Bag.h"
#include "features/opsactivities/lottery/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Mailbox.h"
#include "Play.h"

namespace {

// Players buy shares of a lottery (云购豪礼). The prizes are drawn in the evening.
struct Lottery : Play {
    // Components of the windows that the tests use
    static constexpr auto buyShareButton = "yungouhaoli/btn_goumai";
    static constexpr auto winnersButton = "yungouhaoli/btn_kj";
    static constexpr auto ownSharesLabel = "yungouhaoli/lab_yigoumai";
    static constexpr auto limitLabel = "yungouhaoli/lab_xiangou";
    static constexpr auto firstWinner = "yungouhaoli_jili/list_jilu/item0";
};

TEST_F(Lottery, ThePlayerBuysSharesAndTheWinnersGetLetters) {
    constexpr int32_t price = 20, shareLimit = 30, prizes = 9;
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(ingot, 1000);
    seconds(1);
    openPage(XinHuoDongGanS::YunGouHaoLiId, buyShareButton);
    tap(buyShareButton);
    waitFor(messageWindow);
    seconds(.5);
    tap(yesButton);
    until("the player has a share", [&] { return text(ownSharesLabel) == "我的份额 1"; });
    EXPECT_EQ(count(ingot), 1000 - price);
    seconds(1);
    picture("lottery");
    tap(winnersButton);
    waitFor(firstWinner);
    seconds(1);
    picture("lottery_buyers");

    // The player buys as many shares as a player may have at this time of the day. More are refused.
    for (int share = 1; share < shareLimit; ++share) SendEvent(Events::send_yunhaoli_award);
    until("the player has 30 shares", [&] { return text(ownSharesLabel) == "我的份额 30"; });
    SendEvent(Events::send_yunhaoli_award);  // buys a share
    seconds(1);
    EXPECT_EQ(text(ownSharesLabel), "我的份额 30");  // "my shares: 30"

    // Just before the draw there is no limit. All nine prizes go to this player, who gets a letter for each of them.
    size_t letters = role.get<demo::Mailbox>().letters.size();
    enterAt(20, 59);
    openPage(XinHuoDongGanS::YunGouHaoLiId, buyShareButton);
    EXPECT_EQ(text(limitLabel), "现在不限购，直到开奖");  // "no limit until the draw"
    until(
        "the prizes are drawn", [&] { return role.get<demo::Mailbox>().letters.size() == letters + prizes; }, 90);
    tap(buyShareButton);
    seconds(1);
    EXPECT_EQ(count(ingot), 1000 - shareLimit * price);
}

}  // namespace
