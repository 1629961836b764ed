#include "features/character/outfits/QiLingData.h"

#include "base/maps.h"
#include "features/character/outfits/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"

QiLingData::QiLingData() {
    request(Events::sendqiling_infodata, 101107);
    reply(501107, [this](const std::vector<AwakenedPart>& parts) {
        auto before = std::exchange(levels_, {});
        for (const AwakenedPart& part : parts) levels_[part.part] = part.lvl;
        SendEvent(Events::upqiling_infodata);
        for (auto [part, level] : levels_)
            if (auto piece = wornAt(part); piece && before[part] != level) SendEvent(Events::updata_qilinginfo, piece);
    });
    reply(501104, [] { SendEvent(Events::qiling_chenggong), SendEvent(Events::sendqiling_infodata); });
    reply(501114, [] { SendEvent(Events::sendqiling_infodata); });  // handed over
}

int32_t QiLingData::getQlingPartLvl(int32_t part) const { return valueIn(levels_, part); }
const Value& QiLingData::getLevelObJ(int32_t level) { return table("qiling")["level"][level]; }
bool QiLingData::canQlingBoo(const PropsVO* piece) { return piece && table("item")[piece->cid].i("qilinglvl_max"); }

Value QiLingData::gainOf(const PropsVO& piece, int32_t level) {
    return ItemUtil::awakened(piece.property, piece.part, std::min(level, table("item")[piece.cid].i("qilinglvl_max")));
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
const Offer<&QiLingData::getQlingPartLvl, &QiLingData::getLevelObJ, &QiLingData::SingRed, &QiLingData::qilingRedBoo>
    awakenings;

}  // namespace
