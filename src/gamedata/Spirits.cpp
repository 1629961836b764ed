#include "gamedata/Spirits.h"

#include "base/lists.h"
#include "base/number.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"

namespace {

int32_t qualityOf(const Spirit& piece) { return table("item")[piece.cid].i("color"); }

// Raises each attribute by a percentage.
Value raised(const Value& property, int32_t percent) {
    std::vector<Value> attributes;
    for (const Value& value : property.items()) {
        double gain = std::trunc(value.d() * (percent / 100.0));
        attributes.push_back(value.d() + gain);
    }
    return attributes;
}

}  // namespace

// Returns the parts of the body that belong to each group, in the order of the numbers of the groups.
std::vector<Spirits::Parts> Spirits::groups() {
    std::vector<std::pair<int32_t, Parts>> numbered;
    for (const Value::Field& group : table("equip_illustrations").fields()) {
        Parts parts;
        for (const Value& cid : group.value["yuanshens"].items())
            if (const Value& item = table("item")[cid.i()]; !item.isNull()) parts.push_back(item.i("part"));
        numbered.emplace_back(toInt(toNumber(group.name())), std::move(parts));
    }
    sortBy(numbered, [](const auto& group) { return group.first; });
    std::vector<Parts> groups;
    for (auto& [number, parts] : numbered) groups.push_back(std::move(parts));
    return groups;
}

const Value& Spirits::levelRow(int32_t part, int32_t level) {
    return table("equip_illustrations_level")[1000 + part][level - 1];
}
const Value& Spirits::starRow(int32_t stars) { return table("equip_illustrations_refine")[stars]; }

const Value& Spirits::tiers(Resonance kind, size_t group) {
    return table("equip_illustrations_resonance")[(kind + 1) * 1000 + static_cast<int32_t>(group) + 1];
}

int32_t Spirits::counted(Resonance kind, const Value& tiers, const Value& tier, const Worn& members) {
    int32_t sum = 0;
    if (kind == OfLevels) {
        for (const Spirit& piece : members) sum += piece.level;
        return sum;
    }
    // A piece with a higher quality than that of the tier also counts, but only if there is a tier for its quality.
    for (const Value& other : tiers.items()) {
        int32_t quality = other.i("color");
        if (quality < tier.i("color")) continue;
        for (const Spirit& piece : members)
            if (qualityOf(piece) == quality) ++sum;
    }
    return sum;
}

int Spirits::reached(Resonance kind, const Value& tiers, const Worn& members) {
    int highest = -1, index = 0;
    for (const Value& tier : tiers.items()) {
        if (counted(kind, tiers, tier, members) >= tier.i("level")) highest = index;
        ++index;
    }
    return highest;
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
        int32_t percent = starRow(piece.stars).i("add_property");
        MoreUtil::addPro(sum, raised(MoreUtil::forJob(row["property"], job), percent));
    }
    return sum;
}

// Returns the attributes that the worn spirits give to a class, together with those for groups whose pieces have a high
// quality or high levels.
Value Spirits::property(const Worn& worn, int32_t job) {
    Value sum = ofPieces(worn, job);
    std::vector<Parts> partsOfGroups = groups();
    for (size_t group = 0; group < partsOfGroups.size(); ++group) {
        Worn members = membersOf(partsOfGroups[group], worn);
        for (Resonance kind : {OfQualities, OfLevels}) {
            const Value& rows = tiers(kind, group);
            int tier = reached(kind, rows, members);
            if (tier >= 0) MoreUtil::addPro(sum, MoreUtil::forJob(rows[tier]["property"], job));
        }
    }
    return sum;
}
