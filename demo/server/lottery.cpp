// The lottery (云购): all players buy shares of a grand prize. Each evening one of the shares wins it, and some others
// win small prizes.
#include "Bag.h"
#include "Deeds.h"
#include "features/opsactivities/lottery/events.h"
#include "features/opsactivities/lottery/messages.h"
#include "Hours.h"
#include "Lots.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "screens/texts.h"

namespace lottery {

using namespace demo;

using Activity = XinHuoDongGanS;

enum Refusal { soldOut = -3707, alreadyDrawn = 215436 };

// The lottery of one day.
struct Lottery {
    static constexpr const char* saved = "lottery";
    template <class S> void body(S& s) { s(date, day, shares, isDrawn); }

    int32_t date = 0;             // days since 1970
    int32_t day = 0;              // the day of the activity, beginning with 1
    std::vector<int64_t> shares;  // for each share the id of the role that has bought it
    int32_t isDrawn = 0;
};

const OnActivity runs(Activity::YunGouHaoLiId, OnActivity::never);

// Returns the present day of the activity, beginning with 1; 0 while it doesn't run. It runs in the first week of the
// server, and again when the operator starts it.
int32_t activityDay(const Role& role) {
    if (isActivityOn(role, Activity::YunGouHaoLiId)) return role.server.day();
    const Value& operation = runningOperationOf(role, ActivityVO::Shares);
    if (operation.isNull()) return 0;
    int32_t firstDay = operation["days"][0].i();
    return role.server.day() - firstDay + 1;
}

const Value& awardOf(int32_t day) { return table("lucky_award")[day]; }
// Returns the seconds until the time of day in this column; 0 when it has passed.
int32_t secondsUntil(const Server& server, const Value& award, const char* column) {
    return leftOf(server, 0, award.i(column));
}

// Returns the index of the first item that the winner's class can use.
int usablePlace(const Role& winner, const Value& items) {
    for (int place = 0; place < static_cast<int>(items.size()); ++place)
        if (isFor(winner, items[place].i())) return place;
    return 0;
}
void mailPrize(Role& winner, const char* title, const Value& items, const Value& counts, int place) {
    winner.get<Mailbox>().send(
        {.title = title, .text = "恭喜你在云购豪礼中获奖！", .items = {{items[place].i(), counts[place].i(1)}}});
}

// Draws the winning shares. The first one wins the grand prize, and each of the others a random small prize.
void drawPrizes(Server& server, Lottery& lottery) {
    const Value& award = awardOf(lottery.day);
    const Value &grandItems = award["end_item"], &smallItems = award["award_item"];
    lottery.isDrawn = 1;
    std::erase_if(lottery.shares, [&](int64_t buyer) { return !server.accounts.findRole(buyer); });
    size_t winners = static_cast<size_t>(award.i("open_award")) + 1;
    bool isGrandPrize = true;
    for (int32_t share : pickSome(lottery.shares.size(), winners)) {
        Role& winner = *server.accounts.findRole(lottery.shares[static_cast<size_t>(share)]);
        if (isGrandPrize) mailPrize(winner, "云购大奖", grandItems, award["end_num"], usablePlace(winner, grandItems));
        else mailPrize(winner, "云购幸运奖", smallItems, award["award_num"], pick(smallItems.size()));
        isGrandPrize = false;
    }
}

void drawUnlessDrawn(Server& server) {
    auto& lottery = server.get<Lottery>();
    if (!lottery.isDrawn) drawPrizes(server, lottery);
}

// Returns the lottery of today. A timer draws its prizes in the evening. If the server wasn't running then, the prizes
// are drawn as soon as somebody logs in or opens the lottery.
Lottery& lotteryOf(Role& role) {
    Server& server = role.server;
    auto& lottery = server.get<Lottery>();
    bool isOfToday = lottery.date == server.date();
    int32_t secondsUntilDraw = isOfToday ? secondsUntil(server, awardOf(lottery.day), "open_time") : 0;
    if (!secondsUntilDraw) drawUnlessDrawn(server);
    if (!isOfToday) {
        lottery.date = server.date();
        lottery.day = activityDay(role);
        lottery.shares.clear();
        lottery.isDrawn = 0;
    }
    if (secondsUntilDraw) server.after(int64_t{secondsUntilDraw} * 1000, drawUnlessDrawn);
    return lottery;
}

const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) lotteryOf(role);
});

// The number of all shares and of the player's own ones, and the names of the last buyers.
const OnCommand info(askLottery, [](Role& role) {
    constexpr size_t mostNames = 50;
    const std::vector<int64_t>& shares = lotteryOf(role).shares;
    XinHaoLiVo state{.allnum = static_cast<int32_t>(shares.size()),
                     .mynum = static_cast<int32_t>(std::ranges::count(shares, role.record.id))};
    for (size_t i = shares.size(); i > 0 && state.listrr.size() < mostNames; --i)
        if (auto buyer = role.server.accounts.findRole(shares[i - 1])) state.listrr.push_back(buyer->record.nickname);
    return state;
});

// The player buys one share. Until `limit_time` each player can only buy some of them.
const OnCommand buy(Events::send_yunhaoli_award, [](Role& role) {
    constexpr int32_t ingots = 1;
    auto& lottery = lotteryOf(role);
    const Value& award = awardOf(activityDay(role));
    if (award.isNull()) throw Refused{Texts::conditionsNotMet};
    if (lottery.isDrawn || !secondsUntil(role.server, award, "open_time")) throw Refused{alreadyDrawn};
    bool isLimited = secondsUntil(role.server, award, "limit_time") > 0;
    auto ownShares = std::ranges::count(lottery.shares, role.record.id);
    if (isLimited && ownShares >= award.i("limit_num")) throw Refused{Texts::conditionsNotMet};
    if (std::ssize(lottery.shares) >= award.i("buy_max")) throw Refused{soldOut};
    role.get<Bag>().spend(ingots, award.i("buy_gold"));
    lottery.shares.push_back(role.record.id);
});

}  // namespace lottery
