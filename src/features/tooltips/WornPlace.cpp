#include "features/tooltips/WornPlace.h"

#include "base/lists.h"
#include "base/maps.h"
#include "features/character/holyspirit/ShengLingControl.h"
#include "features/character/outfits/QiLingData.h"
#include "features/forge/washing/XiLianMange.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/ViewedPlayer.h"
#include "gamedata/ZhuLingData.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int32_t medalPart = 10, lastPart = 11;

// Whether the player can improve the part on which he wears this item.
bool canBeImproved(const EquipVO& item, int32_t part) {
    constexpr int32_t forSecondClass = 101, forThirdClass = 102;  // types of equipment
    if (item.type == forSecondClass || item.type == forThirdClass) return false;
    return part >= 1 && part <= lastPart && part != medalPart;
}

// The number of gems in a part of the body. In the list of all gems each part has ten places, of which it uses seven.
// The medal (part 10) has no gems, so its places belong to part 11.
int32_t stonesAt(const UsData& wearer, int32_t part) {
    constexpr int32_t placesOfPart = 10, mostStones = 7;
    const auto& stones = wearer.baoshiPart;
    int32_t row = std::min(part, medalPart);
    auto begin = static_cast<size_t>(row * placesOfPart);
    size_t end = std::min(begin + mostStones, stones.size());
    int32_t count = 0;
    for (size_t i = begin; i < end; ++i)
        if (stones[i]) ++count;
    return count;
}

// The record of another player; null for the player himself.
const ViewedPlayer* viewed(const UsData& wearer) { return dynamic_cast<const ViewedPlayer*>(&wearer); }

int32_t enhancedTo(int32_t place, const UsData& wearer) {
    if (auto* other = viewed(wearer)) return other->partAt(place).reglvl;
    return fieldOf(session<ItemDataManager>().EquptPartArr, place, &EquptPart::part, &EquptPart::reglvl);
}

std::vector<Washed> washedAt(int32_t place, const UsData& wearer) {
    if (auto* other = viewed(wearer)) return valueIn(other->otherXilian, place);
    return session<XiLianMange>().chongzhu(place);
}

std::vector<Washed> infusedAt(int32_t place, const UsData& wearer) {
    int32_t seq = SequenceUtil::sZhenbao + place;
    auto* other = viewed(wearer);
    return other ? valueIn(other->zhulingData, seq) : session<ZhuLingData>().of(seq);
}

}  // namespace

int32_t awakenedTo(const EquipVO& item, const UsData& wearer) {
    auto* other = viewed(wearer);
    int32_t level =
        other ? valueIn(other->otherQiLingPart, item.part) : session<QiLingData>().getQlingPartLvl(item.part);
    return std::min(level, table("item")[item.cid].i("qilinglvl_max"));
}

// Finds the part of the body on which the item is worn, and the improvements of this part. An item of another player
// has its slot in `basouIndex`, because `id` is only for the player's own slots.
WornPlace placeOf(const EquipVO& item) {
    bool isOfOtherPlayer = item.other != 0;
    int32_t seq = isOfOtherPlayer ? item.basouIndex : item.id;
    const UsData* wearer = isOfOtherPlayer ? item.userData.lock().get() : &myself();
    bool isWorn = wearer && SequenceUtil::isBodySeq(seq);
    if (!isWorn) return {};
    WornPlace found{.wearer = wearer, .awakened = awakenedTo(item, *wearer)};
    int32_t slotOfFirstClass = MapUtil::getBodyFunSeq(seq);  // its last digits are the part
    int32_t part = slotOfFirstClass - SequenceUtil::sBody;
    if (!canBeImproved(item, part)) return found;
    found.index = part;
    found.reglvl = enhancedTo(part, *wearer);
    found.stones = stonesAt(*wearer, part);
    if (seq > SequenceUtil::sBody1) return found;  // the other improvements are only for the first class
    found.spirit = spiritAt(part, *wearer);
    found.washed = washedAt(part, *wearer);
    found.infused = infusedAt(part, *wearer);
    return found;
}

int32_t spiritAt(int32_t index, const UsData& wearer) {
    auto* other = viewed(wearer);
    return other ? other->partAt(index).spirit : session<ShengLingControl>().levelOf(index);
}

std::vector<std::shared_ptr<EquipVO>> wornBy(const UsData& player, size_t set) {
    if (auto* other = viewed(player); other && !set) return other->showBaseEqarr;
    if (&player != &myself()) return player.eqvoarr;
    std::vector<std::shared_ptr<EquipVO>> worn;
    for (const auto& item : session<ItemDataManager>().getEQarrByIndex(set)) worn.push_back(asEquip(item));
    return worn;
}

// Returns the levels that count for a kind of set: those of the gems, of the enhanced parts or of the awakened parts.
// For all other kinds these are the levels of the worn equipment itself.
std::vector<int32_t> levelsOf(LevelSuits::Kind kind, const UsData& player) {
    std::vector<int32_t> levels;
    if (kind == LevelSuits::Stones) {
        for (const auto& stone : player.baoshiPart)
            if (stone) levels.push_back(stone->equip_lvl);
    } else if (kind == LevelSuits::Enhanced) {
        for (int32_t part = 1; part <= lastPart; ++part)
            if (part != medalPart) levels.push_back(enhancedTo(part, player));
    } else if (kind == LevelSuits::Awakened) {
        for (const auto& worn : player.eqvoarr)
            if (worn && EqConst::isShenZhuang(worn->part)) levels.push_back(awakenedTo(*worn, player));
    } else return LevelSuits::levelsOf(kind, wornBy(player, 0));
    return levels;
}
