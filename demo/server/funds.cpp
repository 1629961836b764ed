// Funds: the player pays once, and gets rewards on several days. There are the growth fund (投资计划), and cards for a
// week or a month (周卡, 月卡).
#include "Bag.h"
#include "gamedata/Definitions.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

namespace funds {

using namespace demo;

using Activities = XinHuoDongGanS;

constexpr int32_t ingot = 1, stillValid = -3704;

// The player's purchases: tiers of the growth fund, and cards. Both are identified by numbers. Dates are days since
// 1970.
struct Funds {
    static constexpr const char* saved = "funds";
    std::map<int32_t, int32_t> tiers, cards;  // the dates of the purchases
    std::map<int32_t, int32_t> taken;         // the last date for which a card has paid
};

// Returns 1 on the day of the purchase, 2 on the next one and so on. 0 stands for something that wasn't bought.
int32_t dayOf(const Role& role, const std::map<int32_t, int32_t>& purchases, int32_t number) {
    auto purchase = purchases.find(number);
    return purchase == purchases.end() ? 0 : role.server.date() - purchase->second + 1;
}
// The number of the tier or card to which a row of the table belongs.
int32_t numberOf(const Value& row) { return row.i("special_condition"); }

// Tiers of the growth fund are sold for some time after the opening of the server.
bool isSold(const Role& role) {
    int32_t openingDate = role.server.date() - role.server.day() + 1;
    int32_t saleSeconds = table("activity_info")[Activities::tzYueKaId].i("duration_elapse");
    return role.server.seconds() < Server::startOf(openingDate) + saleSeconds;
}
// Each tier of the fund has a row for each day on which it pays a reward. The player buys the tier by claiming the row
// of day 1.
constexpr int32_t purchaseDay = 1;
// True if the player can claim this row: the row of day 1 while he can buy the tier, and the others from their day on.
bool isTierDue(const Role& role, int32_t, const Value& row) {
    int32_t day = dayOf(role, role.get<Funds>().tiers, numberOf(row)), rowDay = row.i("get_condition1");
    if (rowDay > purchaseDay) return day >= rowDay;
    bool wasBought = day != 0;
    return !wasBought && isSold(role);
}
// Takes the price when the player claims the row of day 1, and stores the date of the purchase. The rewards of the
// other days cost nothing.
void payForTier(Role& role, int32_t, const Value& row) {
    if (row.i("get_condition1") > purchaseDay) return;
    role.get<Bag>().spend(ingot, row.i("get_condition1_num"));
    role.get<Funds>().tiers[numberOf(row)] = role.server.date();
}
const OnActivity growth(Activities::tzYueKaId, isTierDue, payForTier);

// The rows of the table that belong to a card: one for each day.
Activities::Rows daysOf(int32_t card) {
    Activities::Rows days;
    int32_t index = 0;
    for (const Value& row : table("other_activity")[Activities::tzilc].items()) {
        if (numberOf(row) == card) days.push_back({row, index});
        ++index;
    }
    return days;
}
// The day of a card, from 1 on. 0 stands for a card that the player doesn't have or that has expired.
int32_t dayOfCard(Role& role, int32_t card) {
    int32_t day = dayOf(role, role.get<Funds>().cards, card);
    auto lastDay = static_cast<int32_t>(daysOf(card).size());
    return day <= lastDay ? day : 0;
}
// Gives the player the reward of a card for this day, and stores that he has it. Throws Refused{} if he already has
// today's reward or no room in the bag.
void payToday(Role& role, int32_t card, const Activities::Row& day) {
    Award award = awardFor(role, day.row);
    role.get<Bag>().claim(role.get<Funds>().taken[card], role.server.date(), award.items, award.counts);
}

// Sends the rewards of all earlier days that the player hasn't claimed, in one letter. `date` runs through the days of
// the card, from the day of the purchase on.
void payMissedDays(Role& role, int32_t card, int32_t purchaseDate) {
    int32_t& lastPaidDate = role.get<Funds>().taken[card];
    Mailbox::Letter letter{.title = "周卡月卡奖励", .text = "你没有上线的日子，奖励都在这里。"};
    int32_t date = purchaseDate;
    for (const Activities::Row& day : daysOf(card)) {
        bool isUnpaid = date > lastPaidDate && date < role.server.date();
        if (isUnpaid) {
            Award award = awardFor(role, day.row);
            for (size_t i = 0; i < award.items.size(); ++i)
                letter.items.push_back({award.items[i].i(), award.counts[i].i()});
            lastPaidDate = date;
        }
        ++date;
    }
    if (!letter.items.empty()) role.get<Mailbox>().send(letter);
}
// The state of the cards as the client expects it. It gets two rows for each valid card. The first one, that of the
// card's first day, contains the number of the present day plus 1. The second one, that of the present day, tells
// whether the reward of today can be claimed. On the first day there is only the first row.
XinHuoDong stateOfCards(Role& role) {
    XinHuoDong activity{Activities::tzilc, {}, {}};
    for (const auto& [card, purchaseDate] : role.get<Funds>().cards) {
        payMissedDays(role, card, purchaseDate);
        int32_t today = dayOfCard(role, card);
        if (!today) continue;
        Activities::Rows days = daysOf(card);
        activity.state.push_back({days[0].kindex, today + 1});
        if (today <= 1) continue;
        bool isTaken = role.get<Funds>().taken[card] == role.server.date();
        int32_t state = isTaken ? XinHuoDong::Taken : XinHuoDong::Claimable;
        activity.state.push_back({days[today - 1].kindex, state});
    }
    return activity;
}
const OnActivity cards(Activities::tzilc, stateOfCards, [](Role& role, int32_t index) {
    if (stateOfCards(role).stateOf(index) != XinHuoDong::Claimable) throw Refused{Texts::notClaimable};
    int32_t card = numberOf(table("other_activity")[Activities::tzilc][index]);
    int32_t today = dayOfCard(role, card);
    payToday(role, card, daysOf(card)[today - 1]);
});

// Cards are items in the local server, which has no payments with money. Using a card pays for the first day at once.
const OnUse use("card", OnUse::once, [](Role& role, const Value& effect, int32_t) {
    int32_t card = effect.i("value");
    if (dayOfCard(role, card)) throw Refused{stillValid};
    payToday(role, card, daysOf(card)[0]);
    role.get<Funds>().cards[card] = role.server.date();
    tellActivity(role, Activities::tzilc);
});

}  // namespace funds
