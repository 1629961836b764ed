#pragma once
#include "features/forge/ronglian/messages.h"
#include "gamedata/Definitions.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <optional>

// The smelting furnace: it turns items into points for its levels, and into money for its own shop.
struct RongLianDataControl : BaseControl {
    RongLianDataControl();
    void s_Data() { con.Send(askFurnace); }
    void ronglian(const Smelting& wanted) { con.Send(smeltItems, wanted); }
    void duihuan(const FurnacePurchase& wanted) { con.Send(buyFromFurnace, wanted); }

    static const Value& rules(const char* part) { return table("back_ronglian")[part]; }
    static int32_t maxlvl() { return static_cast<int32_t>(rules("level").size()) - 1; }

    std::optional<FurnaceRecord> dataObj;
};
