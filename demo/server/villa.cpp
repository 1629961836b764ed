// The villa: its people improve the player's pearl and exchange items, and the strongest player of each class has a
// statue there.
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

// Improves the worn pearl by one level. A player without a pearl gets the first one.
const OnCommand raise(raisePearl, [](Role& role, int32_t) {
    const ItemRecord* pearl = role.get<Bag>().worn(pearlPart);
    const Value& row = table("baozhu")[pearl ? pearl->cid : pearlPart];  // pearlPart: the row for the first pearl
    int32_t next = row.i("next_id");
    if (next <= 0) throw Refused{Texts::highestLevel};
    role.get<Bag>().spend(row["sub_item"][0].i(), row["sub_num"][0].i());
    role.get<Bag>().grow(next);
    return next;
});

struct Exchanges {
    static constexpr const char* saved = "exchanges";
    explicit Exchanges(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, exchangesToday); }
    // How often the player has exchanged something with this NPC today.
    int32_t& of(int32_t npc) {
        if (role.server.updateDay(day)) exchangesToday.clear();
        return exchangesToday[npc];
    }
    Role& role;
    int32_t day = 0;
    std::map<int32_t, int32_t> exchangesToday;  // by NPC
};

// Exchanges an item with an NPC. With an item of 0 the client only asks how often the player has done so today.
const OnCommand exchange(exchangeWithNpc, [](Role& role, Known<"change"> npc, int32_t wanted) {
    const Value& row = npc.row();
    int32_t& exchangesToday = role.get<Exchanges>().of(npc);
    if (!wanted) return ExchangeCount{npc, exchangesToday};
    auto& bag = role.get<Bag>();
    const Value& items = row["item_list"];
    for (int64_t i = 0; i < std::ssize(items.items()); ++i) {
        if (items[i].i() != wanted) continue;
        if (exchangesToday >= row.i("day_num")) throw Refused{Texts::noneLeft};
        if (!bag.hasRoom()) throw Refused{Texts::bagFull};
        bag.spend(row["sub_item"][i].i(), row["sub_num"][i].i());
        bag.give(wanted, row["item_num"][i].i(), Came::Reward);
        ++exchangesToday;
        return ExchangeCount{npc, exchangesToday};
    }
    throw Refused{Texts::noneLeft};
});

// The strongest player of each class. For a class without players the list has an empty entry, because the client shows
// a statue for each class.
std::vector<TopPlayer> strongest(const Server& server) {
    constexpr int32_t classes = 3;
    std::map<int32_t, TopPlayer> best;
    for (int32_t faction = 1; faction <= classes; ++faction) best[faction].faction = faction;
    server.accounts.eachRole([&](const Role& role) {
        const PlayerRecord& record = role.record;
        TopPlayer& top = best[record.faction];
        if (!top.id || record.zhandou > top.zhanli)
            top = {record.id, record.zhandou, record.gender, record.faction, record.nickname, record.familyName};
    });
    std::vector<TopPlayer> topPlayers;
    for (const auto& [faction, player] : best) topPlayers.push_back(player);
    return topPlayers;
}
// The players who had a statue when the client was told last.
struct Statues {
    static constexpr bool passes = true;
    std::vector<int64_t> ids;
};
// The statues can change when a player enters the game or reaches a level. All players are told about a change, also
// about a new level of a player with a statue. The player who enters the game is always told.
const OnDeed changes([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Returned && deed != Deed::Reached) return;
    recount(role);  // so that his combat power includes the new level
    std::vector<TopPlayer> topPlayers = strongest(role.server);
    std::vector<int64_t> ids;
    for (const TopPlayer& player : topPlayers) ids.push_back(player.id);
    std::vector<int64_t> previousIds = std::exchange(role.server.get<Statues>().ids, ids);
    bool haveChanged = previousIds != ids || has(ids, role.record.id);
    role.server.accounts.eachRole([&](Role& other) {
        bool isReady = other.gate && other.gate->isReady;  // its first scene is loaded
        if (!isReady) return;
        bool hasJustEntered = &other == &role && deed == Deed::Returned;
        if (haveChanged || hasJustEntered) other.send(newTopPlayers, topPlayers);
        for (size_t i = 0; i < previousIds.size(); ++i) {
            bool isReplaced = previousIds[i] && ids[i] && previousIds[i] != ids[i];
            if (isReplaced) other.send(outdoneInVilla, topPlayers[i].name);
        }
    });
});

}  // namespace villa
