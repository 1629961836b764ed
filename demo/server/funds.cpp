// Ingots that one puts in once and that pay day by day: the growth fund, and cards for a week or a month.
#include "Bag.h"
#include "gamedata/Definitions.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Server.h"

namespace funds {

using namespace demo;

using All = XinHuoDongGanS;

constexpr int32_t ingot = 1, notYet = -3703, stillRuns = -3704;

// On which days they were bought, by the number of the tier and of the card.
struct Funds {
    static constexpr const char* saved = "funds";
    std::map<int32_t, int32_t> tiers, cards;
    std::map<int32_t, int32_t> taken;  // the last day on which a card has paid
};

int32_t dayOf(const Role& role, const std::map<int32_t, int32_t>& bought, int32_t number) {
    auto found = bought.find(number);
    return found == bought.end() ? 0 : role.server.date() - found->second + 1;
}
int32_t numberOf(const Value& row) { return row.i("special_condition"); }

// Tiers are sold for some time after the opening.
bool isSold(const Role& role) {
    int32_t opening = Server::startOf(role.server.date() - role.server.day() + 1);
    return role.server.seconds() < opening + table("activity_info")[All::tzYueKaId].i("duration_elapse");
}
const OnActivity growth(
    All::tzYueKaId,
    [](const Role& role, int32_t, const Value& row) {
        int32_t day = dayOf(role, role.get<Funds>().tiers, numberOf(row)), due = row.i("get_condition1");
        return due > 1 ? day >= due : !day && isSold(role);
    },
    [](Role& role, int32_t, const Value& row) {
        if (row.i("get_condition1") > 1) return;
        role.get<Bag>().spend(ingot, row.i("get_condition1_num"));
        role.get<Funds>().tiers[numberOf(row)] = role.server.date();
    });

// The rows of a card are its days.
All::Rows daysOf(int32_t card) {
    All::Rows days;
    int32_t index = 0;
    for (const Value& row : table("other_activity")[All::tzilc].items()) {
        if (numberOf(row) == card) days.push_back({row, index});
        ++index;
    }
    return days;
}
// 0 when it is over.
int32_t dayOfCard(Role& role, int32_t card) {
    int32_t day = dayOf(role, role.get<Funds>().cards, card);
    return day <= static_cast<int32_t>(daysOf(card).size()) ? day : 0;
}
void payDay(Role& role, int32_t card, const All::Row& day) {
    Award award = awardFor(role, day.row);
    role.get<Bag>().claim(role.get<Funds>().taken[card], role.server.date(), award.items, award.counts);
}

// Days on which he didn't come are paid by letter.
void payMissed(Role& role, int32_t card, int32_t bought) {
    int32_t& taken = role.get<Funds>().taken[card];
    Mailbox::Letter letter{.title = "周卡月卡奖励", .text = "你没有上线的日子，奖励都在这里。"};
    for (const All::Row& day : daysOf(card)) {
        int32_t date = bought++;
        if (date <= taken || date >= role.server.date()) continue;
        Award award = awardFor(role, day.row);
        for (size_t i = 0; i < award.items.size(); ++i)
            letter.items.push_back({award.items[i].i(), award.counts[i].i()});
        taken = date;
    }
    if (!letter.items.empty()) role.get<Mailbox>().send(letter);
}
// The state of the first day tells which one it is.
XinHuoDong stateOfCards(Role& role) {
    XinHuoDong shown{All::tzilc, {}, {}};
    for (const auto& [card, bought] : role.get<Funds>().cards) {
        payMissed(role, card, bought);
        int32_t today = dayOfCard(role, card);
        if (!today) continue;
        All::Rows days = daysOf(card);
        shown.state.push_back({days[0].kindex, today + 1});
        bool isTaken = role.get<Funds>().taken[card] == role.server.date();
        if (today > 1)
            shown.state.push_back({days[today - 1].kindex, isTaken ? XinHuoDong::Taken : XinHuoDong::Claimable});
    }
    return shown;
}
const OnActivity cards(All::tzilc, stateOfCards, [](Role& role, int32_t index) {
    if (stateOfCards(role).stateOf(index) != XinHuoDong::Claimable) throw Refused{notYet};
    int32_t card = numberOf(table("other_activity")[All::tzilc][index]);
    payDay(role, card, daysOf(card)[dayOfCard(role, card) - 1]);
});

// A card stands for money here. It pays for the first day at once.
const OnUse use("card", OnUse::once, [](Role& role, const Value& effect, int32_t) {
    int32_t card = effect.i("value");
    if (dayOfCard(role, card)) throw Refused{stillRuns};
    payDay(role, card, daysOf(card)[0]);
    role.get<Funds>().cards[card] = role.server.date();
    tellActivity(role, All::tzilc);
});

}  // namespace funds
