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

constexpr int32_t medalPlace = 10, lastPlace = 11;  // the medal's place never grows
constexpr int32_t ofSecond = 101, ofThird = 102;
constexpr int32_t slots = 7;  // for stones, in each place

bool grows(const EquipVO& item, int32_t place) {
    return place != medalPlace && place >= 1 && place <= lastPlace && item.type != ofSecond && item.type != ofThird;
}

// The last place follows behind the ninth: there are no stones in the medal.
int32_t stonesAt(const UsData& wearer, int32_t place) {
    auto first = static_cast<size_t>(std::min(place, medalPlace) * 10), count = wearer.baoshiPart.size();
    return static_cast<int32_t>(std::count_if(wearer.baoshiPart.begin() + std::min(first, count),
                                              wearer.baoshiPart.begin() + std::min(first + slots, count),
                                              [](const auto& stone) { return stone != nullptr; }));
}

// Nothing for the player himself.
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
    return std::min(
        other ? valueIn(other->otherQiLingPart, item.part) : session<QiLingData>().getQlingPartLvl(item.part),
        table("item")[item.cid].i("qilinglvl_max"));
}

WornPlace placeOf(const EquipVO& item) {
    bool isOther = item.other != 0;
    int32_t seq = isOther ? item.basouIndex : item.id;
    const UsData* wearer = isOther ? item.userData.lock().get() : &myself();
    if (!wearer || !SequenceUtil::isBodySeq(seq)) return {};
    WornPlace found{.wearer = wearer, .awakened = awakenedTo(item, *wearer)};
    int32_t place = MapUtil::getBodyFunSeq(seq) - SequenceUtil::sBody;
    if (!grows(item, place)) return found;
    found.index = place;
    found.reglvl = enhancedTo(place, *wearer);
    found.stones = stonesAt(*wearer, place);
    if (seq > SequenceUtil::sBody1) return found;  // the rest is for what the first class wears
    found.spirit = spiritAt(place, *wearer);
    found.washed = washedAt(place, *wearer);
    found.infused = infusedAt(place, *wearer);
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

std::vector<int32_t> levelsOf(LevelSuits::Kind kind, const UsData& player) {
    std::vector<int32_t> levels;
    if (kind == LevelSuits::Stones) {
        for (const auto& stone : player.baoshiPart)
            if (stone) levels.push_back(stone->equip_lvl);
    } else if (kind == LevelSuits::Enhanced) {
        for (int32_t place = 1; place <= lastPlace; ++place)
            if (place != medalPlace) levels.push_back(enhancedTo(place, player));
    } else if (kind == LevelSuits::Awakened) {
        for (const auto& worn : player.eqvoarr)
            if (worn && EqConst::isShenZhuang(worn->part)) levels.push_back(awakenedTo(*worn, player));
    } else return LevelSuits::levelsOf(kind, wornBy(player, 0));
    return levels;
}
