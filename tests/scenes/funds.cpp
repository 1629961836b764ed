/*
 * Plays through the offers for buyers of ingots by tapping as a player would, and compares
 * balances, labels and the client's own data with what each step should bring. The demo server
 * supplies what isn't tapped: purchases, a used card, a killed dragon and the passing of days. A
 * test's steps build on each other, because later amounts are counted from the balance that
 * earlier claims left.
 */
#include "Bag.h"
#include "Deeds.h"
#include "gamedata/Recharges.h"
#include "Play.h"
#include "Recharged.h"
#include "screens/panels/UIopenManager.h"

namespace {

using RunningActivities = XinHuoDongGanS;  // the client's list of activities

// Offers for players who buy ingots: funds, weekly cards, red packets and titles.
struct Funds : Play {
    // The activities
    static constexpr auto rechargeDays = RunningActivities::leijiCZId2;
    static constexpr auto rechargeCalendar = RunningActivities::ChongZhiQianDaoId;
    static constexpr auto dragonTitle = RunningActivities::ChengHaoId;

    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto fundWindow = "czjijin";
    static constexpr auto privilegesWindow = "quanli";
    static constexpr auto lastDayNotice = "backtishi";
    static constexpr auto goToCardButton = "backtishi/but_1";
    static constexpr auto signCalendarButton = "chongzhi_qiandao/btn_lq";
    static constexpr auto takePacketButton = "chongzhihongbao/btn_c";
    static constexpr auto nextPacketLabel = "chongzhihongbao/lab_time";
    static constexpr auto packetWindow = "hongbao";
    static constexpr auto openPacketButton = "hongbao/btn_c";
    static constexpr auto nextPacketButton = "hongbao/btn_qianwang";
    static constexpr auto packetPrize = "hongbao/item";
    static constexpr auto packetsLeftLabel = "hongbao/lab_num";
    static constexpr auto titleTimeLabel = "huodong_chenghao/lab_cx";
    static constexpr auto rechargeDaysPage = "kaifu_lianxuchongzhi2";
    static constexpr auto secondTierTab = "kaifu_yueka/btnbox/item1";
    static constexpr auto investButton = "kaifu_yueka/but_jl";
    static constexpr auto claimFirstDayButton = "kaifu_yueka/list_item/item0/btn_lq";
    static constexpr auto fundPriceLabel = "kaifu_yueka/yb_lab";
    static constexpr auto nextCardButton = "tequan/btn_you";
    static constexpr auto cardLevelLabel = "tequan_list/lab_dj";
    static constexpr auto previewWindow = "yugao";
    static constexpr auto closePreviewButton = "yugao/but_guanbi";
    static constexpr auto claimCardButton = "zhouka/btn_gm";
    // This button lies on the main screen, so the test of the red packets needs no open() before
    // it.
    static constexpr auto packetsButton = "zhukong/but_hongbao";

    // Static, so that conditions passed to until() can call it without capturing the test.
    static int64_t ingots() { return count(ingot); }
};

TEST_F(Funds, AnInvestmentIsPaidBackDayByDay) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(ingot, 600);
    seconds(1);
    open(fundWindow);
    picture("fund");
    tap(investButton);
    confirm();
    // 200 is the balance after the price has gone out and the first part has come in, not the size
    // of that part.
    until("the first part is paid back at once", [] { return ingots() == 200; });
    seconds(.5);
    picture("fund_invested");
    passDays(1);
    EXPECT_TRUE(Recharges::tzYueKaBoo()) << "the player can claim something";
    tap(claimFirstDayButton);
    // The balance rises from 200 to 280, so this part is 80 ingots.
    until("the second day's part is paid", [] { return ingots() == 280; });
    tap(secondTierTab);
    seconds(.5);
    EXPECT_EQ(text(fundPriceLabel), "300") << "the second tier of the fund is still for sale";
    setDay(role, 20);
    until("the fund can't be bought any more", [] { return !Recharges::timeToInvest(); });
    // The end of the sale and the end of the fund are separate: timeToInvest() is false by now,
    // but tzYueKaOverBoo() must not be true yet.
    EXPECT_FALSE(Recharges::tzYueKaOverBoo()) << "the player can still claim what he has invested";
}

TEST_F(Funds, TwoQuickTapsTurnTwoPages) {
    enterGrown(20);
    open(privilegesWindow);
    // Each tap has to count. If the second were swallowed, the label would show the second card
    // instead of the third.
    tapTwice(nextCardButton);
    seconds(.5);
    EXPECT_EQ(text(cardLevelLabel), "特权5级") << "the last of three cards is shown";
}

TEST_F(Funds, AWeeklyCardPaysEachDay) {
    demo::Role& role = enterGrown(20);
    constexpr int cardsTab = 3;
    open(privilegesWindow, cardsTab);
    picture("cards");
    // Runs the server's effect of using a card directly, so the player needs no such item in his
    // bag.
    demo::OnUse::all().at("card").does(role, Value::object({{"value", 1}}), 1);
    // The day on which the card starts counts as 1; 0 means that there is no running card.
    until("the player has a weekly card", [] { return Recharges::dayOf(Recharges::Weekly) == 1; });
    EXPECT_FALSE(Recharges::LicaiTouBoo()) << "the first day's part came with the card";
    // Read after the first day's part has come, so the differences below count only later claims.
    int64_t before = ingots();
    passDays(1);
    picture("cards_due");
    tap(claimCardButton);
    until("the second day's part is paid", [&] { return ingots() == before + 20; });
    EXPECT_FALSE(Recharges::LicaiTouBoo()) << "there is nothing more to claim today";

    // On the last day a notice reminds the player of the card, after another window is closed.
    passDays(5);
    // The card is in its seventh day now: 1 + 1 + 5. The preview comes up before the notice and
    // has to be closed first.
    UIopenManager::closeDialog(privilegesWindow);
    waitFor(previewWindow);
    tap(closePreviewButton);
    waitFor(lastDayNotice);
    picture("cards_last");
    tap(goToCardButton);
    seconds(.5);
    tap(claimCardButton);
    // 20 of these 60 came on the second day, so this claim adds 40. It isn't a sum of 20 for each
    // day since then, which would be 100.
    until("the last day's part is paid", [&] { return ingots() == before + 60; });
    passDays(1);
    // On the eighth day the card has run out.
    EXPECT_EQ(Recharges::dayOf(Recharges::Weekly), 0);
}

TEST_F(Funds, BuyingIngotsBringsRedPackets) {
    demo::Role& role = enterGrown(20);
    demo::recharge(role, 100);
    seconds(1);
    tap(packetsButton);
    picture("rechargepackets");
    tap(takePacketButton);
    waitFor(openPacketButton);
    seconds(.5);
    picture("rechargepacket");
    // Read after the purchase, so the bought ingots aren't mistaken for the prize.
    int64_t before = ingots();
    tap(openPacketButton);
    waitFor(packetPrize);
    EXPECT_GT(ingots(), before);
    seconds(.5);
    picture("rechargepacket_opened");
    // The 400 come on top of the 100 bought above, which makes 500 for the day.
    EXPECT_EQ(text(packetsLeftLabel), "再充值400元宝，今日还可拆4个")
        << "for 400 more ingots the player can open four more packets today";

    // The next packet can be taken a minute later. It is empty, because the player has bought too few ingots today.
    tap(nextPacketButton);
    tap(packetsButton);
    EXPECT_TRUE(isShown(nextPacketLabel));
    // One second longer than the minute that the player has to wait.
    seconds(61);
    tap(takePacketButton);
    before = ingots();
    tap(openPacketButton);
    // The first packet was followed by a prize in the window. An empty one closes the window, so
    // that is what the test waits for.
    waitForEnd(packetWindow);
    EXPECT_EQ(ingots(), before);
}

TEST_F(Funds, PlayersWhoBuyIngotsHaveActivitiesOfTheirOwn) {
    demo::Role& role = enterGrown(20);
    demo::recharge(role, 100);
    seconds(1);
    open(privilegesWindow, rechargeDays);
    EXPECT_TRUE(isShown(rechargeDaysPage));
    picture("sponsor_days");

    // The player signs a calendar, which is the first activity on its tab.
    constexpr int activitiesTab = 4;
    open(privilegesWindow, activitiesTab);
    waitFor(signCalendarButton);
    seconds(.5);
    picture("recharge_calendar");
    tap(signCalendarButton);
    const auto& activities = session<RunningActivities>();
    // The index comes from the client's list, so the test doesn't depend on how the days are
    // numbered.
    int32_t firstDay = activities.getOtherHDArr(rechargeCalendar)[0].kindex;
    until("the day is signed", [&] { return activities.stateOf(rechargeCalendar, firstDay) == XinHuoDong::Taken; });
    UIopenManager::closeDialog(privilegesWindow);

    // Killing a dragon brings a title for some days.
    constexpr int32_t dragon = 500910009;
    open("fuli", dragonTitle);
    // This window may or may not be in the way, so the test only looks for it and doesn't wait.
    if (isShown(rewardsWindow)) tap(closeRewardsButton);
    seconds(.5);
    picture("title");
    EXPECT_EQ(text(titleTimeLabel), "未激活");  // "not active"
    // Reports the deed to the demo server without a fight.
    demo::did(role, demo::Deed::Killed, dragon);
    // The label changes from "not active" to a time that ends with the word for days. The number
    // of days is left open.
    until("the player has the title", [&] { return text(titleTimeLabel).ends_with("天"); });
    seconds(1);
    picture("title_earned");
}

}  // namespace
