// Everybody buys shares of a grand prize. In the evening one of them wins it, and some others win a little.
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

namespace lottery {

using namespace demo;

using All = XinHuoDongGanS;

enum Refusal { notYet = -2222, soldOut = -3707, over = 215436 };

struct Lottery {
    static constexpr const char* saved = "lottery";
    template <class S> void body(S& s) { s(date, day, shares, isDrawn); }

    int32_t date = 0, day = 0;    // since 1970, and of the activity
    std::vector<int64_t> shares;  // the roles that bought them
    int32_t isDrawn = 0;
};

const OnActivity runs(All::YunGouHaoLiId, OnActivity::never);
// Of the activity, from 1; 0 when it doesn't run.
int32_t today(const Role& role) {
    if (isActivityOn(role, All::YunGouHaoLiId)) return role.server.day();
    const Value& operation = runningOperationOf(role, ActivityVO::Shares);
    return operation.isNull() ? 0 : role.server.day() - operation["days"][0].i() + 1;
}

const Value& awardOf(int32_t day) { return table("lucky_award")[day]; }
// Seconds that the day goes on before this time.
int32_t secondsTo(const Server& server, const Value& award, const char* when) {
    return leftOf(server, 0, award.i(when));
}

// The first item that is for all classes or for the winner's own.
int placeFor(const Role& role, const Value& items) {
    for (int place = 0; place < static_cast<int>(items.size()); ++place)
        if (isFor(role, items[place].i())) return place;
    return 0;
}
void mail(Role& winner, const char* title, const Value& items, const Value& counts, int place) {
    winner.get<Mailbox>().send(
        {.title = title, .text = "恭喜你在云购豪礼中获奖！", .items = {{items[place].i(), counts[place].i(1)}}});
}

void drawPrizes(Server& server, Lottery& lottery) {
    const Value& award = awardOf(lottery.day);
    lottery.isDrawn = 1;
    std::erase_if(lottery.shares, [&](int64_t buyer) { return !server.accounts.findRole(buyer); });
    bool isGrand = true;
    for (int32_t share : pickSome(lottery.shares.size(), static_cast<size_t>(award.i("open_award")) + 1)) {
        auto winner = server.accounts.findRole(lottery.shares[static_cast<size_t>(share)]);
        if (std::exchange(isGrand, false))
            mail(*winner, "云购大奖", award["end_item"], award["end_num"], placeFor(*winner, award["end_item"]));
        else mail(*winner, "云购幸运奖", award["award_item"], award["award_num"], pick(award["award_item"].size()));
    }
}

// Prizes are drawn in the evening, or when somebody is there for the first time after it.
Lottery& lotteryOf(Role& role) {
    Server& server = role.server;
    auto& lottery = server.get<Lottery>();
    bool isToday = lottery.date == server.date();
    int32_t left = isToday ? secondsTo(server, awardOf(lottery.day), "open_time") : 0;
    if (!left && !lottery.isDrawn) drawPrizes(server, lottery);
    if (!isToday) {
        lottery.date = server.date();
        lottery.day = today(role);
        lottery.shares.clear();
        lottery.isDrawn = 0;
    }
    if (left)
        server.after(int64_t{left} * 1000, [](Server& server) {
            if (auto& lottery = server.get<Lottery>(); !lottery.isDrawn) drawPrizes(server, lottery);
        });
    return lottery;
}

const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) lotteryOf(role);
});

XinHaoLiVo stateOf(Role& role) {
    constexpr size_t shown = 50;
    const std::vector<int64_t>& shares = lotteryOf(role).shares;
    XinHaoLiVo state{
        static_cast<int32_t>(shares.size()), static_cast<int32_t>(std::ranges::count(shares, role.record.id)), {}};
    for (size_t i = shares.size(); i-- > 0 && state.listrr.size() < shown;)
        if (auto buyer = role.server.accounts.findRole(shares[i])) state.listrr.push_back(buyer->record.nickname);
    return state;
}
const OnCommand info(askLottery, [](Role& role) { return stateOf(role); });

const OnCommand buy(Events::send_yunhaoli_award, [](Role& role) {
    auto& lottery = lotteryOf(role);
    const Value& award = awardOf(today(role));
    if (award.isNull()) throw Refused{notYet};
    if (lottery.isDrawn || !secondsTo(role.server, award, "open_time")) throw Refused{over};
    bool isLimited = secondsTo(role.server, award, "limit_time");
    if (isLimited && std::ranges::count(lottery.shares, role.record.id) >= award.i("limit_num")) throw Refused{notYet};
    if (static_cast<int32_t>(lottery.shares.size()) >= award.i("buy_max")) throw Refused{soldOut};
    role.get<Bag>().spend(1, award.i("buy_gold"));
    lottery.shares.push_back(role.record.id);
});

}  // namespace lottery
