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
    reply(Events::sendqiling_infodata, [this](const std::vector<AwakenedPart>& parts) {
        auto before = std::exchange(qilingPart, {});
        for (const AwakenedPart& part : parts) qilingPart[part.part] = part.lvl;
        SendEvent(Events::upqiling_infodata);
        for (auto [part, level] : qilingPart)
            if (auto piece = wornAt(part); piece && before[part] != level) SendEvent(Events::updata_qilinginfo, piece);
    });
    reply(Events::s_qilinginfo, [] {
        SendEvent(Events::qiling_chenggong);
        SendEvent(Events::sendqiling_infodata);
    });
    reply(inheritAwakening, [] { SendEvent(Events::sendqiling_infodata); });  // handed over
}

int32_t QiLingData::getQlingPartLvl(int32_t part) const { return valueIn(qilingPart, part); }
const Value& QiLingData::getLevelObJ(int32_t level) { return table("qiling")["level"][level]; }
bool QiLingData::canQlingBoo(const PropsVO* piece) { return piece && table("item")[piece->cid].i("qilinglvl_max"); }

Value QiLingData::gainOf(const PropsVO& piece, int32_t level) {
    int32_t held = std::min(level, table("item")[piece.cid].i("qilinglvl_max"));
    return ItemUtil::awakened(getproperArrByFac(piece.property), piece.part, held);
}

int32_t QiLingData::pieceFor(int32_t part, int32_t level) {
    return table("qiling")["shuxing"][part]["item_id"][myself().faction - 1][level - 1].i();
}

bool QiLingData::canRise(int32_t part) const {
    auto worn = wornAt(part);
    int32_t level = getQlingPartLvl(part);
    return canQlingBoo(worn.get()) && level < table("item")[worn->cid].i("qilinglvl_max") &&
           Needed(getLevelObJ(level + 1)).isThere();
}

bool QiLingData::SingRed(int32_t part) const {
    return canRise(part) && DateUtil::kfDayNum() + 1 >= getLevelObJ(getQlingPartLvl(part) + 1).i("kaifu_day");
}

bool QiLingData::qilingRedBoo() const {
    return any(table("qiling")["shuxing"].fields(), [&](const Value::Field& row) { return SingRed(row.key.i()); });
}

namespace {

const RedDot outfitsWait("rongzhuang", 0, [] { return session<QiLingData>().qilingRedBoo(); });
const Controller<QiLingData> qiLingData;

// For scripts.
int32_t mostOf(int32_t cid) { return table("item")[cid].i("qilinglvl_max"); }
int32_t currQilvlBycidPart(int32_t part, int32_t cid) {
    return mostOf(cid) ? mostOf(cid) : session<QiLingData>().getQlingPartLvl(part);
}
std::map<int32_t, int32_t> otherQiLingPart() {
    const auto& other = session<LastViewed>().player;
    return other ? other->otherQiLingPart : std::map<int32_t, int32_t>();
}
std::vector<int32_t> suitLevels() { return rowIds(table("qiling")["taozhuang"]); }
using Piece = std::shared_ptr<const DragVO>;

const Offer<&QiLingData::getQlingPartLvl, &QiLingData::getLevelObJ, &QiLingData::SingRed, &QiLingData::qilingRedBoo,
            &QiLingData::qilingPart>
    awakenings;
const Offer<currQilvlBycidPart> ofKind("QiLingData");
const OfferAs awakeningsByTables[] = {
    {"QiLingData.qilingList", Told{[] {
         std::vector<AwakenedPart> all;
         for (auto [part, level] : session<QiLingData>().qilingPart) all.push_back({part, level});
         return all;
     }}},
    {"QiLingData.getPartArr", [] { return rowIds(table("qiling")["shuxing"]); }},
    {"QiLingData.TaoZhuanID", Told{suitLevels}},
    {"QiLingData.getNextTzIndex",
     [](int32_t level) {
         auto all = suitLevels();
         auto next = std::ranges::upper_bound(all, level);
         return next == all.end() ? 0 : static_cast<int32_t>(next - all.begin());
     }},
    {"QiLingData.QiTaoz", [](int32_t level) { return table("qiling")["taozhuang"][level]; }},
    {"QiLingData.IsMaxs",
     [](int32_t part) {
         int32_t level = session<QiLingData>().getQlingPartLvl(part);
         return !QiLingData::getLevelObJ(level).isNull() && QiLingData::getLevelObJ(level + 1).isNull();
     }},
    {"QiLingData.otherQiLingPart", Told{otherQiLingPart}},
    {"QiLingData.getOtherQLPartLvl", [](int32_t part) { return valueIn(otherQiLingPart(), part); }},
    {"QiLingData.canQlingBoo", [](Piece piece) { return piece && mostOf(piece->cid); }},
    {"QiLingData.currQilvl",
     [](Piece piece) {
         auto* equip = dynamic_cast<const EquipVO*>(piece.get());
         return equip ? currQilvlBycidPart(equip->part, equip->cid) : 0;
     }},
    {"QiLingData.getSiglelvl",
     [](Piece piece, bool isOther) {
         auto* equip = dynamic_cast<const EquipVO*>(piece.get());
         if (!equip) return 0;
         const auto& levels = isOther ? otherQiLingPart() : session<QiLingData>().qilingPart;
         return std::min(valueIn(levels, equip->part), mostOf(equip->cid));
     }},
    {"QiLingData.addQiling",
     [](Piece piece) {
         auto* equip = dynamic_cast<const EquipVO*>(piece.get());
         return equip && EqConst::isShenZhuang(equip->part) ? table("qiling")["shuxing"][equip->part] : Value();
     }},
};

}  // namespace
