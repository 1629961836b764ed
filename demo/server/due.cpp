#include "Due.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "Mailbox.h"
#include "Server.h"

#include <set>
#include <tuple>

namespace demo {

namespace due {

struct Earned {
    static constexpr const char* saved = "due";
    template <class S> void body(S& s) {
        int32_t day = 0, level = 0;  // on which it was noted, as older files have it
        s(all, day, level);
    }
    std::vector<Due> all;
};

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

auto idOf(const Due& due) { return std::tie(due.source, due.row, due.period); }

void send(Role& role, const std::vector<Due>& passed) {
    std::map<std::string, std::map<int32_t, int32_t>> letters;
    for (const Due& due : passed) {
        for (const ItemCount& item : due.items) letters[due.title][item.cid] += item.count;
        if (auto rules = OnDue::find(due.source); rules && rules->sent) rules->sent(role, due);
    }
    for (const auto& [title, items] : letters) {
        Mailbox::Letter letter{.title = title, .text = "这些奖励你还没有领取，请查收。"};
        for (auto [cid, count] : items) letter.items.push_back({cid, count});
        role.get<Mailbox>().send(std::move(letter));
    }
}

// Most of it passes with the day, and is noted before he can earn the same again.
void watch(Role& role) {
    constexpr int32_t pause = 60;
    if (!role.gate) return;
    noteDue(role);
    int32_t left = Server::startOf(role.server.date() + 1) - 1 - role.server.seconds();
    role.server.after(std::clamp(left, 1, pause) * int64_t{1000}, role, watch);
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

// Older files name no period for what comes each week by now: it is the same as what is due.
void noteDue(Role& role) {
    static constexpr int32_t once = 0;
    std::vector<Due> now = due::dueNow(role), passed = std::exchange(role.get<due::Earned>().all, now);
    std::set<decltype(due::idOf(now[0]))> left;
    for (const Due& due : now) {
        left.insert(due::idOf(due));
        left.insert(std::tie(due.source, due.row, once));
    }
    std::erase_if(passed, [&](const Due& due) { return left.contains(due::idOf(due)); });
    due::send(role, passed);
}

}  // namespace demo
