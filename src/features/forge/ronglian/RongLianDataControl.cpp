#include "features/forge/ronglian/RongLianDataControl.h"

#include "features/forge/ronglian/events.h"
#include "gamedata/MoneyUtil.h"
#include "script/Offer.h"

static const Refusal smelting(ByCode, {503025, 503026});
static const Refusal furnace(Never, {503024});

RongLianDataControl::RongLianDataControl() {
    reply(503024, [this](const FurnaceRecord& record) {
        dataObj = record;
        SendEvent(Events::r_rongliandata);
    });
    // Neither says how the record stands now.
    reply(503025, [this](int32_t hasRisen, const Asked<Smelting>& asked) {
        SendEvent(Events::r_ronglian, hasRisen, asked->type);
        s_Data();
    });
    reply(503026, [this] { s_Data(); });
}

namespace {

const Controller<RongLianDataControl> rongLianDataControl;
const Offer<&RongLianDataControl::s_Data, &RongLianDataControl::ronglian, &RongLianDataControl::duihuan,
            &RongLianDataControl::dataObj>
    furnaceForScripts;
const Answer money(MoneyUtil::furnaceMoney, [] {
    const auto& record = session<RongLianDataControl>().dataObj;
    return int64_t{record ? record->money : 0};
});

}  // namespace
