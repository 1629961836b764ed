#include "features/forge/ronglian/RongLianDataControl.h"

#include "features/forge/ronglian/events.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/SequenceUtil.h"
#include "script/Offer.h"

#include <map>

static const Refusal smelting(ByCode, {smeltItems, buyFromFurnace});
static const Refusal furnace(Never, {askFurnace});

RongLianDataControl::RongLianDataControl() {
    reply(askFurnace, [this](const FurnaceRecord& record) {
        dataObj = record;
        SendEvent(Events::r_rongliandata);
    });
    // Neither says how the record stands now.
    reply(smeltItems, [this](int32_t hasRisen, const Asked<Smelting>& asked) {
        SendEvent(Events::r_ronglian, hasRisen, asked->type);
        s_Data();
    });
    reply(buyFromFurnace, [this] { s_Data(); });
}

namespace {

const Controller<RongLianDataControl> rongLianDataControl;
const Offer<&RongLianDataControl::s_Data, &RongLianDataControl::duihuan> furnaceForScripts;

// Scripts count by the numbers of pages and wares, and know what is chosen by the furnace's own slots.
ScriptValue byNumber(const std::vector<FurnaceRecord::Count>& counts) {
    std::map<int32_t, int32_t> all;
    for (const auto& [number, count] : counts) all[number] = count;
    return toScript(all);
}
ScriptValue dataObj() {
    const auto& record = session<RongLianDataControl>().dataObj;
    if (!record) return nullptr;
    ScriptValue shown = toScript(*record);
    auto pages = std::make_shared<ScriptMap>();
    for (const auto& [page, bought] : record->shopDic) pages->set(std::to_string(page), byNumber(bought));
    shown.object()->set("shopDic", ScriptValue(std::move(pages)));
    shown.object()->set("ronglianDoc", byNumber(record->ronglianDoc));
    return shown;
}
struct Chosen {
    int32_t id, counts;
};
void smelt(int32_t type, const std::vector<Chosen>& chosen) {
    Smelting wanted{type, {}};
    for (const auto& [id, counts] : chosen)
        wanted.items.push_back({OwnSlot(id - (SequenceUtil::furnace - SequenceUtil::sBag)), counts});
    session<RongLianDataControl>().ronglian(wanted);
}
const OfferAs moreOfFurnace[] = {{"RongLianDataControl.dataObj", Told{dataObj}},
                                 {"RongLianDataControl.ronglian", smelt}};
const Answer money(MoneyUtil::furnaceMoney, [] {
    const auto& record = session<RongLianDataControl>().dataObj;
    return int64_t{record ? record->money : 0};
});

}  // namespace
