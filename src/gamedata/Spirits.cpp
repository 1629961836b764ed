#include "gamedata/Spirits.h"

#include "base/lists.h"
#include "base/number.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"

namespace {

int32_t qualityOf(const Spirit& piece) { return table("item")[piece.cid].i("color"); }

Value withShare(const Value& property, int32_t percent) {
    std::vector<Value> all;
    for (const Value& value : property.items()) all.push_back(value.d() + std::trunc(value.d() * (percent / 100.0)));
    return all;
}

}  // namespace

std::vector<Spirits::Parts> Spirits::groups() {
    std::vector<std::pair<int32_t, Parts>> numbered;
    for (const Value::Field& group : table("equip_illustrations").fields()) {
        Parts parts;
        for (const Value& cid : group.value["yuanshens"].items())
            if (const Value& item = table("item")[cid.i()]; !item.isNull()) parts.push_back(item.i("part"));
        numbered.emplace_back(toInt(toNumber(group.name())), std::move(parts));
    }
    sortBy(numbered, [](const auto& group) { return group.first; });
    std::vector<Parts> all;
    for (auto& [number, parts] : numbered) all.push_back(std::move(parts));
    return all;
}

const Value& Spirits::levelRow(int32_t part, int32_t level) {
    return table("equip_illustrations_level")[1000 + part][level - 1];
}
const Value& Spirits::starRow(int32_t stars) { return table("equip_illustrations_refine")[stars]; }

const Value& Spirits::tiers(Resonance kind, size_t group) {
    return table("equip_illustrations_resonance")[(kind + 1) * 1000 + static_cast<int32_t>(group) + 1];
}

// Pieces of a better quality count as well, as far as there are tiers for it.
int32_t Spirits::counted(Resonance kind, const Value& tiers, const Value& tier, const Worn& members) {
    int32_t sum = 0;
    if (kind == OfLevels)
        for (const Spirit& piece : members) sum += piece.level;
    else
        for (const Value& other : tiers.items())
            for (const Spirit& piece : members)
                sum += other.i("color") >= tier.i("color") && qualityOf(piece) == other.i("color");
    return sum;
}

int Spirits::reached(Resonance kind, const Value& tiers, const Worn& members) {
    int last = -1, place = 0;
    for (const Value& tier : tiers.items()) {
        if (counted(kind, tiers, tier, members) >= tier.i("level")) last = place;
        ++place;
    }
    return last;
}

Spirits::Worn Spirits::membersOf(const Parts& group, const Worn& worn) {
    Worn members;
    for (const Spirit& piece : worn)
        if (has(group, piece.part)) members.push_back(piece);
    return members;
}

Value Spirits::ofPieces(const Worn& worn, int32_t job) {
    Value sum;
    for (const Spirit& piece : worn) {
        const Value& row = levelRow(piece.part, std::max(piece.level, 1));
        MoreUtil::addPro(sum,
                         withShare(MoreUtil::forJob(row["property"], job), starRow(piece.stars).i("add_property")));
    }
    return sum;
}

Value Spirits::property(const Worn& worn, int32_t job) {
    Value sum = ofPieces(worn, job);
    std::vector<Parts> all = groups();
    for (size_t group = 0; group < all.size(); ++group)
        for (Resonance kind : {OfQualities, OfLevels}) {
            const Value& rows = tiers(kind, group);
            int tier = reached(kind, rows, membersOf(all[group], worn));
            if (tier >= 0) MoreUtil::addPro(sum, MoreUtil::forJob(rows[tier]["property"], job));
        }
    return sum;
}
