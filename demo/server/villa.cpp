// What the villa's people do: a pearl that grows, and things for other things.
#include "Asked.h"
#include "Bag.h"
#include "base/lists.h"
#include "Deeds.h"
#include "features/chat/messages.h"
#include "features/social/rankings/messages.h"
#include "features/tasks/exchange/messages.h"
#include "features/tasks/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

namespace villa {

using namespace demo;

constexpr int32_t pearlPart = 53;

const OnCommand raise(raisePearl, [](Role& role, int32_t) {
    const ItemRecord* pearl = role.get<Bag>().worn(pearlPart);
    const Value& row = table("baozhu")[pearl ? pearl->cid : pearlPart];
    int32_t next = row.i("next_id");
    if (next <= 0) throw Refused{Texts::highestLevel};
    role.get<Bag>().spend(row["sub_item"][0].i(), row["sub_num"][0].i());
    role.get<Bag>().grow(next);
    return next;
});

struct Exchanges {
    static constexpr const char* saved = "exchanges";
    explicit Exchanges(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, done); }
    int32_t& of(int32_t npc) {
        if (role.server.updateDay(day)) done.clear();
        return done[npc];
    }
    Role& role;
    int32_t day = 0;
    std::map<int32_t, int32_t> done;  // today, by the NPCs
};

// Without an item he only asks.
const OnCommand exchange(exchangeAtVilla, [](Role& role, Known<"change"> npc, int32_t wanted) {
    const Value& row = npc.row();
    int32_t& done = role.get<Exchanges>().of(npc);
    if (!wanted) return ExchangeCount{npc, done};
    auto& bag = role.get<Bag>();
    for (int64_t i = 0; i < std::ssize(row["item_list"].items()); ++i) {
        if (row["item_list"][i].i() != wanted) continue;
        if (done >= row.i("day_num")) throw Refused{Texts::noneLeft};
        if (!bag.hasRoom()) throw Refused{Texts::bagFull};
        bag.spend(row["sub_item"][i].i(), row["sub_num"][i].i());
        bag.give(wanted, row["item_num"][i].i(), Came::Reward);
        return ExchangeCount{npc, ++done};
    }
    throw Refused{Texts::noneLeft};
});

// The strongest of each class have statues.
std::vector<TopPlayer> strongest(const Server& server) {
    std::map<int32_t, TopPlayer> best;
    for (int32_t faction = 1; faction <= 3; ++faction) best[faction].faction = faction;  // each has its statue
    server.accounts.eachRole([&](const Role& other) {
        const PlayerRecord& record = other.record;
        TopPlayer& first = best[record.faction];
        if (!first.id || record.zhandou > first.zhanli)
            first = {record.id, record.zhandou, record.gender, record.faction, record.nickname, record.familyName};
    });
    std::vector<TopPlayer> all;
    for (const auto& [faction, player] : best) all.push_back(player);
    return all;
}
struct Statues {
    static constexpr bool passes = true;
    std::vector<int64_t> ids;
};
const OnDeed changes([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Returned && deed != Deed::Reached) return;
    recount(role);  // with the new level
    std::vector<TopPlayer> all = strongest(role.server);
    std::vector<int64_t> ids;
    for (const TopPlayer& player : all) ids.push_back(player.id);
    std::vector<int64_t> before = std::exchange(role.server.get<Statues>().ids, ids);
    role.server.accounts.eachRole([&](Role& other) {
        if (!other.gate || !other.gate->isReady) return;  // a client that only begins isn't told
        bool isNews = before != ids || has(ids, role.record.id);
        if (isNews || (&other == &role && deed == Deed::Returned)) other.send(newTopPlayers, all);
        for (size_t i = 0; i < before.size(); ++i) {
            bool isOutdone = before[i] && ids[i] && before[i] != ids[i];
            if (isOutdone) other.send(outdoneInVilla, all[i].name);
        }
    });
});

}  // namespace villa
