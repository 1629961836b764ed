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
        state = record;
        SendEvent(Events::r_rongliandata);
    });
    // The answers to these two commands don't contain the new state of the furnace, so the client asks for it.
    reply(smeltItems, [this](int32_t hasNewLevel, const Asked<Smelting>& request) {
        SendEvent(Events::r_ronglian, hasNewLevel, request->type);
        s_Data();
    });
    reply(buyFromFurnace, [this] { s_Data(); });
}

namespace {

const Controller<RongLianDataControl> rongLianDataControl;
const Offer<&RongLianDataControl::s_Data, &RongLianDataControl::duihuan> furnaceForScripts;

// For scripts.
ScriptValue toMap(const std::vector<FurnaceRecord::Count>& counts) {
    std::map<int32_t, int32_t> countByKey;
    for (const auto& [key, count] : counts) countByKey[key] = count;
    return toScript(countByKey);
}
// The state of the furnace, where the lists of counts are maps. Null until the server has sent it.
ScriptValue stateForScripts() {
    const auto& record = session<RongLianDataControl>().state;
    if (!record) return nullptr;
    ScriptValue result = toScript(*record);
    auto pages = std::make_shared<ScriptMap>();
    for (const auto& [page, bought] : record->shopDic) pages->set(std::to_string(page), toMap(bought));
    result.object()->set("shopDic", ScriptValue(std::move(pages)));
    result.object()->set("ronglianDoc", toMap(record->ronglianDoc));
    return result;
}
// An item that a script puts into the furnace. `id` is the number of a slot in the furnace, and has to be converted to
// the slot in the bag.
struct ChosenItem {
    int32_t id, counts;
};
void smelt(int32_t type, const std::vector<ChosenItem>& chosenItems) {
    constexpr int32_t distance = SequenceUtil::furnace - SequenceUtil::sBag;
    Smelting smelting{type, {}};
    for (const auto& [id, counts] : chosenItems) smelting.items.push_back({OwnSlot(id - distance), counts});
    session<RongLianDataControl>().ronglian(smelting);
}
const OfferAs moreForScripts[] = {{"RongLianDataControl.dataObj", Told{stateForScripts}},
                                  {"RongLianDataControl.ronglian", smelt}};

const Answer money(MoneyUtil::furnaceMoney, [] {
    const auto& record = session<RongLianDataControl>().state;
    return int64_t{record ? record->money : 0};
});

}  // namespace
