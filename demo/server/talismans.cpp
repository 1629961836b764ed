// Talismans: with an active talisman the player finds ingots and lucky packs when he kills monsters, a limited number
// of both each day. A higher tier brings more.
#include "Bag.h"
#include "Deeds.h"
#include "features/draws/talismans/events.h"
#include "features/draws/talismans/messages.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"
#include "world/notices/events.h"

namespace talismans {

using namespace demo;

struct Luck {
    static constexpr const char* saved = "talismans";
    Talismans state;
    int32_t date = 0;
};
// The state of the player's talisman. It is the record that the client gets: `mojinId` is the highest active tier,
// `mojinum` counts the ingots that he has found today, and `listrr` the packs.
Talismans& stateOf(Role& role) {
    auto& luck = role.get<Luck>();
    if (role.server.updateDay(luck.date)) {
        luck.state.mojinum = 0;
        luck.state.listrr.clear();
    }
    return luck.state;
}
const OnCommand info(Events::send_xingdabaoinfo, [](Role& role) { return stateOf(role); });
const OnCommand packs(Events::REQ_DABAO_INFO, [](Role& role) {
    int32_t packs = 0;
    for (const auto& kind : stateOf(role).listrr) packs += kind.dnums;
    return packs;
});

const Value& rowOf(int32_t tier) { return table("mojinshenfu")[tier]; }

// Activates a tier of the talisman. The player must have reached either a certain level or a certain privilege.
const OnCommand wake(Events::send_mojindabaojihuo, [](Role& role, int32_t tier) {
    const Value& row = rowOf(tier);
    int32_t neededLevel = row.i("level"), neededPrivilege = row.i("tequan");
    bool hasLevel = neededLevel > 0 && hasReached(role, neededLevel);
    bool hasPrivilege = neededPrivilege > 0 && role.record.tequanLvl >= neededPrivilege;
    int32_t& activeTier = stateOf(role).mojinId;
    bool isHigher = tier > activeTier;
    if (!(hasLevel || hasPrivilege) || !isHigher) throw Refused{Texts::conditionsNotMet};
    activeTier = tier;
});

// How many packs of a kind the player has found today.
int32_t& packsToday(Talismans& state, int32_t kind) {
    auto known = std::ranges::find(state.listrr, kind, &Talismans::Count::dtype);
    if (known != state.listrr.end()) return known->dnums;
    return state.listrr.emplace_back(Talismans::Count{kind, 0}).dnums;
}

// Gives the player a lucky pack. Each tier has a limited number of packs a day. The pack is of his active tier, or of
// the next lower one that still has some today.
void findPack(Role& role, Talismans& state, int32_t monster) {
    constexpr size_t mostRecords = 30;
    int32_t activeTier = state.mojinId;
    for (int32_t tier = activeTier; tier > 0; --tier) {
        const Value& row = rowOf(tier);
        int32_t kind = row.i("dabao_type"), &found = packsToday(state, kind);
        if (found >= row.i("dabao_num")) continue;
        int32_t place = pick(row["items"].size());
        LuckyPack pack{row["items"][place].i(), kind, row["nums"][place].i(1)};
        role.get<Bag>().give(pack.cid, pack.count);
        ++found;
        auto& records = state.jilurr;
        records.insert(records.begin(), {kind, monster, pack.cid, pack.count, role.server.seconds()});
        records.resize(std::min(records.size(), mostRecords));
        return role.send(luckyPackCame, pack);
    }
}

// If the player has an active talisman, on average each third monster that he kills leaves ingots, and each twentieth a
// lucky pack.
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    constexpr int32_t ingot = 1;
    constexpr size_t monstersPerIngots = 3, monstersPerPack = 20;
    bool hasTalisman = role.get<Luck>().state.mojinId;
    if (deed != Deed::Killed || !hasTalisman) return;
    Talismans& state = stateOf(role);
    const Value& row = rowOf(state.mojinId);
    int32_t& ingotsToday = state.mojinum;
    int32_t ingots = std::min(row.i("gold_rate", 1), row.i("maxgold") - ingotsToday);
    bool hasIngots = ingots > 0 && pick(monstersPerIngots) == 0;
    bool hasPack = pick(monstersPerPack) == 0;
    if (hasIngots) {
        role.get<Bag>().give(ingot, ingots);
        ingotsToday += ingots;
    }
    if (hasPack) findPack(role, state, monster);
});

}  // namespace talismans
