// Rewards that players have earned and not claimed: they are sent by mail when they can't be claimed any more.
#include "Due.h"
#include "base/lists.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "Mailbox.h"
#include "Server.h"

namespace demo {

namespace due {

// The rewards that the player could claim when they were listed last.
struct Earned {
    static constexpr const char* saved = "due";
    template <class S> void body(S& s) {
        int32_t day = 0, level = 0;  // only older files have these two numbers
        s(all, day, level);
    }
    std::vector<Due> all;
};

// Returns the rewards that the player can claim now, of all features.
std::vector<Due> dueNow(Role& role) {
    DueList due;
    if (table("activity_info").isNull()) return {};  // a server without tables
    for (const auto& [source, rules] : OnDue::all()) {
        if (rules.begin) rules.begin(role);
        due.source = source;
        rules.list(role, due);
    }
    return std::move(due.all);
}

// True if a reward of an earlier list is also in the list `current`. Older files have weekly rewards without the number
// of the week: their period is 0, and they are compared without it.
bool isStillClaimable(const Due& earlier, const std::vector<Due>& current) {
    return any(current, [&](const Due& due) {
        bool isSameReward = due.source == earlier.source && due.row == earlier.row;
        return isSameReward && (!earlier.period || due.period == earlier.period);
    });
}

// Sends rewards by mail, with one letter for all rewards of the same title.
void send(Role& role, const std::vector<Due>& expired) {
    std::map<std::string, std::map<int32_t, int32_t>> itemsByTitle;  // the numbers of the items
    for (const Due& due : expired) {
        for (const ItemCount& item : due.items) itemsByTitle[due.title][item.cid] += item.count;
        if (auto rules = OnDue::find(due.source); rules && rules->sent) rules->sent(role, due);
    }
    for (const auto& [title, items] : itemsByTitle) {
        Mailbox::Letter letter{.title = title, .text = "这些奖励你还没有领取，请查收。"};
        for (auto [cid, count] : items) letter.items.push_back({cid, count});
        role.get<Mailbox>().send(std::move(letter));
    }
}

// Lists the rewards every minute, and once more in the last second of the day, because many of them expire at midnight.
void watch(Role& role) {
    constexpr int32_t pauseSeconds = 60;
    if (!role.gate) return;
    noteDue(role);
    int32_t tomorrow = Server::startOf(role.server.date() + 1);
    int32_t untilLastSecond = tomorrow - 1 - role.server.seconds();
    role.server.after(std::clamp(untilLastSecond, 1, pauseSeconds) * int64_t{1000}, role, watch);
}

// Updates the list when the player enters or leaves the game, buys ingots or reaches a level. In the last two cases
// this happens a millisecond later, when all features have counted the ingots or the level.
const OnDeed changes([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) watch(role);
    if (deed == Deed::Lost) noteDue(role);
    if (deed == Deed::Charged || deed == Deed::Reached) role.server.after(1, role, noteDue);
});

}  // namespace due

Due& DueList::add(int32_t row, int32_t period, const std::vector<ItemCount>& items) {
    return all.emplace_back(Due{source, row, period, source, items});
}
Due& DueList::add(int32_t row, int32_t period, const Value& items, const Value& counts) {
    Due& due = add(row, period, {});
    for (int i = 0; i < static_cast<int>(items.size()); ++i) due.items.push_back({items[i].i(), counts[i].i(1)});
    return due;
}

void noteWon(Role& role, const std::string& source) {
    DueList due{source, {}};
    OnDue::find(source)->list(role, due);
    std::ranges::move(due.all, std::back_inserter(role.get<due::Earned>().all));
}

void renewDue(Role& role) { role.get<due::Earned>().all = due::dueNow(role); }

// Replaces the stored list of claimable rewards by the current one. Rewards of the previous list that can't be claimed
// any more are sent by mail.
void noteDue(Role& role) {
    std::vector<Due> current = due::dueNow(role);
    std::vector<Due> previous = std::move(role.get<due::Earned>().all);
    role.get<due::Earned>().all = current;
    std::erase_if(previous, [&](const Due& earlier) { return due::isStillClaimable(earlier, current); });
    due::send(role, previous);
}

}  // namespace demo
