// Rewards that players have earned and not claimed: they are sent by mail when they can't be claimed any more.
#include "Due.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "Mailbox.h"
#include "Server.h"

#include <set>
#include <tuple>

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

// The values that identify a reward.
auto idOf(const Due& due) { return std::tie(due.source, due.row, due.period); }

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

// Updates the list of the rewards that the player can claim. Those that have expired since the last time are sent by
// mail.
void noteDue(Role& role) {
    static constexpr int32_t noPeriod = 0;  // static, because std::tie() stores a reference to it
    std::vector<Due> current = due::dueNow(role), expired = std::move(role.get<due::Earned>().all);
    role.get<due::Earned>().all = current;
    std::set<decltype(due::idOf(current[0]))> claimable;
    for (const Due& due : current) {
        claimable.insert(due::idOf(due));
        // Older files contain weekly rewards without a period. They stand for the rewards of the current week.
        claimable.insert(std::tie(due.source, due.row, noPeriod));
    }
    std::erase_if(expired, [&](const Due& due) { return claimable.contains(due::idOf(due)); });
    due::send(role, expired);
}

}  // namespace demo
