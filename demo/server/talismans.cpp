// Who has woken a talisman finds ingots and lucky packs with monsters, so many a day.
#include "Bag.h"
#include "Deeds.h"
#include "features/draws/talismans/events.h"
#include "features/draws/talismans/messages.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnCommand.h"
#include "Server.h"
#include "world/notices/events.h"

namespace talismans {

using namespace demo;

enum Refusal { notYet = -2222 };

struct Luck {
    static constexpr const char* saved = "talismans";
    Talismans state;
    int32_t date = 0;
};
Talismans& stateOf(Role& role) {
    auto& own = role.get<Luck>();
    if (role.server.updateDay(own.date)) {
        own.state.mojinum = 0;
        own.state.listrr.clear();
    }
    return own.state;
}
const OnCommand info(Events::send_xingdabaoinfo, [](Role& role) { return stateOf(role); });
const OnCommand packs(Events::REQ_DABAO_INFO, [](Role& role) {
    int32_t all = 0;
    for (const auto& kind : stateOf(role).listrr) all += kind.dnums;
    return all;
});

const Value& rowOf(int32_t tier) { return table("mojinshenfu")[tier]; }

const OnCommand wake(Events::send_mojindabaojihuo, [](Role& role, int32_t tier) {
    const Value& row = rowOf(tier);
    int32_t level = row.i("level"), privilege = row.i("tequan");
    bool mayWake = (level > 0 && hasReached(role, level)) || (privilege > 0 && role.record.tequanLvl >= privilege);
    if (!mayWake || tier <= stateOf(role).mojinId) throw Refused{notYet};
    stateOf(role).mojinId = tier;
});

int32_t& cameOf(Talismans& state, int32_t packs) {
    auto known = std::ranges::find(state.listrr, packs, &Talismans::Count::dtype);
    return known == state.listrr.end() ? state.listrr.emplace_back(Talismans::Count{packs, 0}).dnums : known->dnums;
}

void findPack(Role& role, Talismans& state, int32_t monster) {
    constexpr size_t kept = 30;
    for (int32_t tier = state.mojinId; tier > 0; --tier) {
        const Value& row = rowOf(tier);
        int32_t packs = row.i("dabao_type"), &came = cameOf(state, packs);
        if (came >= row.i("dabao_num")) continue;
        int32_t place = pick(row["items"].size());
        LuckyPack pack{row["items"][place].i(), packs, row["nums"][place].i(1)};
        role.get<Bag>().give(pack.cid, pack.count);
        ++came;
        state.jilurr.insert(state.jilurr.begin(), {packs, monster, pack.cid, pack.count, role.server.seconds()});
        state.jilurr.resize(std::min(state.jilurr.size(), kept));
        return role.send(luckyPackCame, pack);
    }
}

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    constexpr size_t ingotsEach = 3, packEach = 20;  // monsters
    if (deed != Deed::Killed || !role.get<Luck>().state.mojinId) return;
    Talismans& state = stateOf(role);
    const Value& row = rowOf(state.mojinId);
    int32_t ingots = std::min(row.i("gold_rate", 1), row.i("maxgold") - state.mojinum);
    bool hasIngots = ingots > 0 && !pick(ingotsEach), hasPack = !pick(packEach);
    if (hasIngots) {
        role.get<Bag>().give(1, ingots);
        state.mojinum += ingots;
    }
    if (hasPack) findPack(role, state, monster);
});

}  // namespace talismans
