/*
 * Keeps the awakening level of each body part in `qilingPart`, and combines it with the tables to
 * tell what a level gives and whether the next one is within reach. Only the message with all
 * levels changes the map here; the answers to awakening and transferring just ask for that message
 * again. The red dot and the functions for scripts read the same map, so they follow it without a
 * state of their own.
 */
#include "features/character/outfits/QiLingData.h"

#include "base/maps.h"
#include "features/character/outfits/events.h"
#include "features/forge/inheritance/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"
#include "gamedata/ViewedPlayer.h"
#include "screens/panels/rules.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"
#include "world/notices/events.h"

QiLingData::QiLingData() {
    // The server has sent the levels of all parts. Scripts are told about each worn piece whose level has changed.
    reply(Events::sendqiling_infodata, [this](const std::vector<AwakenedPart>& parts) {
        // The map is emptied first, so parts that the message leaves out don't keep a level. The
        // old levels are needed below to find the changes.
        auto oldLevels = std::exchange(qilingPart, {});
        for (const AwakenedPart& part : parts) qilingPart[part.part] = part.lvl;
        // This is sent once the map is complete, so that listeners already read the new levels.
        SendEvent(Events::upqiling_infodata);
        for (auto [part, level] : qilingPart) {
            auto piece = wornAt(part);
            // A part without an old level counts as 0 here. After the first message, each worn
            // piece with a level other than 0 is therefore reported.
            if (piece && oldLevels[part] != level) SendEvent(Events::updata_qilinginfo, piece);
        }
    });
    // The player has awakened a part. The answer doesn't contain its new level, so the client asks for all levels.
    reply(Events::s_qilinginfo, [] {
        SendEvent(Events::qiling_chenggong);
        SendEvent(Events::sendqiling_infodata);
    });
    // The player has transferred the level of a part to another one, so the client asks for all levels.
    reply(inheritAwakening, [] { SendEvent(Events::sendqiling_infodata); });
}

int32_t QiLingData::getQlingPartLvl(int32_t part) const { return valueIn(qilingPart, part); }
const Value& QiLingData::getLevelObJ(int32_t level) { return table("qiling")["level"][level]; }
int32_t QiLingData::limitOf(int32_t cid) { return table("item")[cid].i("qilinglvl_max"); }
// A limit of 0 in the item table marks a piece that can't be awakened.
bool QiLingData::canBeAwakened(const PropsVO* piece) { return piece && limitOf(piece->cid); }

Value QiLingData::gainOf(const PropsVO& piece, int32_t level) {
    // The level belongs to the body part, but the piece limits how much of it counts: level 7 on a
    // piece with the limit 5 gives the gain of level 5.
    int32_t effectiveLevel = std::min(level, limitOf(piece.cid));
    return ItemUtil::awakened(getproperArrByFac(piece.property), piece.part, effectiveLevel);
}

int32_t QiLingData::pieceFor(int32_t part, int32_t level) {
    // Factions and levels count from 1 and the lists from 0, so faction 2 at level 3 reads entry 1
    // and then entry 2. Neither may be 0.
    const Value& piecesOfClass = table("qiling")["shuxing"][part]["item_id"][myself().faction - 1];
    return piecesOfClass[level - 1].i();
}

bool QiLingData::canRise(int32_t part) const {
    auto worn = wornAt(part);
    int32_t level = getQlingPartLvl(part);
    // With nothing worn, or with a piece that is already at its limit, the part can't rise, and
    // the material isn't looked at.
    bool holdsNextLevel = worn && level < limitOf(worn->cid);
    // The row of a level holds what it takes to reach it: at level 3, row 4 is checked.
    return holdsNextLevel && Needed(getLevelObJ(level + 1)).isThere();
}

bool QiLingData::SingRed(int32_t part) const {
    // Besides the material, the next level needs its day to have come. If kfDayNum() is 6, a level
    // with `kaifu_day` 7 is open.
    return canRise(part) && DateUtil::kfDayNum() + 1 >= getLevelObJ(getQlingPartLvl(part) + 1).i("kaifu_day");
}

bool QiLingData::qilingRedBoo() const {
    return any(table("qiling")["shuxing"].fields(), [&](const Value::Field& row) { return SingRed(row.key.i()); });
}

namespace {

const RedDot outfitsWait("rongzhuang", 0, [] { return session<QiLingData>().qilingRedBoo(); });
const Controller<QiLingData> qiLingData;

// For scripts.
int32_t currQilvlBycidPart(int32_t part, int32_t cid) {
    int32_t limit = QiLingData::limitOf(cid);
    return limit ? limit : session<QiLingData>().getQlingPartLvl(part);
}
// The awakening levels (启灵) of the player whose equipment has been viewed last.
std::map<int32_t, int32_t> otherQiLingPart() {
    // Until a player has been viewed, the map is empty.
    const auto& otherPlayer = session<LastViewed>().player;
    return otherPlayer ? otherPlayer->otherQiLingPart : std::map<int32_t, int32_t>();
}
std::vector<int32_t> suitLevels() { return rowIds(table("qiling")["taozhuang"]); }
using Piece = std::shared_ptr<const DragVO>;

const Offer<&QiLingData::getQlingPartLvl, &QiLingData::getLevelObJ, &QiLingData::SingRed, &QiLingData::qilingRedBoo,
            &QiLingData::qilingPart>
    awakenings;
const Offer<currQilvlBycidPart> ofKind("QiLingData");
const OfferAs awakeningsByTables[] = {
    {"QiLingData.qilingList", Told{[] {
         // Scripts get the map as a list of pairs of part and level.
         std::vector<AwakenedPart> parts;
         for (auto [part, level] : session<QiLingData>().qilingPart) parts.push_back({part, level});
         return parts;
     }}},
    {"QiLingData.getPartArr", [] { return rowIds(table("qiling")["shuxing"]); }},
    {"QiLingData.TaoZhuanID", Told{suitLevels}},
    {"QiLingData.getNextTzIndex",
     [](int32_t level) {
         auto levels = suitLevels();
         // Finds the first suit level above the given one, which needs the ids in ascending order.
         // With the levels 3, 6 and 9, level 6 gives index 2. Level 9 gives 0 because nothing
         // follows, and level 2 gives 0 as the index of the first suit.
         auto next = std::ranges::upper_bound(levels, level);
         return next == levels.end() ? 0 : static_cast<int32_t>(next - levels.begin());
     }},
    {"QiLingData.QiTaoz", [](int32_t level) { return table("qiling")["taozhuang"][level]; }},
    {"QiLingData.IsMaxs",
     [](int32_t part) {
         int32_t level = session<QiLingData>().getQlingPartLvl(part);
         // The highest level is the one that has a row while the next has none. If the rows end at
         // 10, this holds for 10, but neither for 9 nor for 11.
         return !QiLingData::getLevelObJ(level).isNull() && QiLingData::getLevelObJ(level + 1).isNull();
     }},
    {"QiLingData.otherQiLingPart", Told{otherQiLingPart}},
    {"QiLingData.getOtherQLPartLvl", [](int32_t part) { return valueIn(otherQiLingPart(), part); }},
    {"QiLingData.canQlingBoo", [](Piece piece) { return piece && QiLingData::limitOf(piece->cid); }},
    {"QiLingData.currQilvl",
     [](Piece piece) {
         // Items that aren't equipment have no part to look up, so they give 0.
         auto* equip = dynamic_cast<const EquipVO*>(piece.get());
         return equip ? currQilvlBycidPart(equip->part, equip->cid) : 0;
     }},
    {"QiLingData.getSiglelvl",
     [](Piece piece, bool isOther) {
         auto* equip = dynamic_cast<const EquipVO*>(piece.get());
         if (!equip) return 0;
         // One branch returns a temporary map, so the result is a copy in both cases, and the
         // reference keeps it alive until the end of the function.
         const auto& levels = isOther ? otherQiLingPart() : session<QiLingData>().qilingPart;
         // As in gainOf(), the piece caps the level of its part.
         return std::min(valueIn(levels, equip->part), QiLingData::limitOf(equip->cid));
     }},
    {"QiLingData.addQiling",
     [](Piece piece) {
         auto* equip = dynamic_cast<const EquipVO*>(piece.get());
         // Scripts get an empty value for other items and for equipment of other parts.
         return equip && EqConst::isShenZhuang(equip->part) ? table("qiling")["shuxing"][equip->part] : Value();
     }},
};

}  // namespace
