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

int32_t enhancedTo(int32_t place, bool isOther) {
    if (isOther) {
        const auto& places = session<ViewedPlayer>().qianhuaPart;
        return static_cast<size_t>(place) <= places.size() ? places[place - 1].reglvl : 0;
    }
    return fieldOf(session<ItemDataManager>().EquptPartArr, place, &EquptPart::part, &EquptPart::reglvl);
}

int32_t awakenedTo(const EquipVO& item, bool isOther) {
    int32_t most = table("item")[item.cid].i("qilinglvl_max");
    if (!isOther) return std::min(session<QiLingData>().getQlingPartLvl(item.part), most);
    return std::min(valueIn(session<ViewedPlayer>().otherQiLingPart, item.part), most);
}

std::vector<Washed> washedAt(int32_t place, bool isOther) {
    if (isOther) return valueIn(session<ViewedPlayer>().otherXilian, place);
    std::vector<Washed> washed;
    if (auto* rows = session<XiLianMange>().getPartPropose(place))
        for (const WashRow& row : *rows) washed.push_back({row.zsuo, row.zzhi});
    return washed;
}

std::vector<Washed> infusedAt(int32_t place, bool isOther) {
    int32_t seq = SequenceUtil::sZhenbao + place;
    if (!isOther) return session<ZhuLingData>().of(seq);
    return valueIn(session<ViewedPlayer>().zhulingData, seq);
}

}  // namespace

WornPlace placeOf(const EquipVO& item) {
    bool isOther = item.other != 0;
    int32_t seq = isOther ? item.basouIndex : item.id;
    const UsData* wearer = isOther ? session<ViewedPlayer>().data.get() : &myself();
    if (!wearer || !SequenceUtil::isBodySeq(seq) || (isOther && item.userData.lock().get() != wearer)) return {};
    WornPlace found{.wearer = wearer, .isOther = isOther, .awakened = awakenedTo(item, isOther)};
    int32_t place = MapUtil::getBodyFunSeq(seq) - SequenceUtil::sBody;
    if (!grows(item, place)) return found;
    found.index = place, found.reglvl = enhancedTo(place, isOther), found.stones = stonesAt(*wearer, place);
    if (seq > SequenceUtil::sBody1) return found;  // the rest is for what the first class wears
    found.spirit = spiritAt(place, isOther), found.washed = washedAt(place, isOther);
    found.infused = infusedAt(place, isOther);
    return found;
}

int32_t spiritAt(int32_t index, bool isOther) {
    if (!isOther) return session<ShengLingControl>().levelOf(index);
    const auto& places = session<ViewedPlayer>().qianhuaPart;
    return static_cast<size_t>(index) <= places.size() ? places[index - 1].spirit : 0;
}

std::vector<std::shared_ptr<EquipVO>> wornBy(const UsData& player, size_t set) {
    const auto& viewed = session<ViewedPlayer>();
    if (&player == viewed.data.get() && !set) return viewed.showBaseEqarr;
    if (&player != &myself()) return player.eqvoarr;
    std::vector<std::shared_ptr<EquipVO>> worn;
    for (const auto& item : session<ItemDataManager>().getEQarrByIndex(set)) worn.push_back(asEquip(item));
    return worn;
}

std::vector<int32_t> levelsOf(LevelSuits::Kind kind, const UsData& player) {
    bool isOther = player.id != myself().id;
    std::vector<int32_t> levels;
    if (kind == LevelSuits::Stones) {
        for (const auto& stone : player.baoshiPart)
            if (stone) levels.push_back(stone->equip_lvl);
    } else if (kind == LevelSuits::Enhanced) {
        for (int32_t place = 1; place <= lastPlace; ++place)
            if (place != medalPlace) levels.push_back(enhancedTo(place, isOther));
    } else if (kind == LevelSuits::Awakened) {
        for (const auto& worn : player.eqvoarr)
            if (worn && EqConst::isShenZhuang(worn->part)) levels.push_back(awakenedTo(*worn, isOther));
    } else return LevelSuits::levelsOf(kind, wornBy(player, 0));
    return levels;
}
