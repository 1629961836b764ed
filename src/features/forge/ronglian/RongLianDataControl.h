#pragma once
#include "features/forge/ronglian/messages.h"
#include "gamedata/Definitions.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <optional>

// The smelting furnace (熔炼炉). Items that the player smelts give points for the furnace's next level, and money for
// its shop.
struct RongLianDataControl : BaseControl {
    RongLianDataControl();
    void s_Data() { con.Send(askFurnace); }
    void ronglian(const Smelting& items) { con.Send(smeltItems, items); }
    void duihuan(const FurnacePurchase& purchase) { con.Send(buyFromFurnace, purchase); }

    // A part of the furnace's table: "level", "fire" (the two types of smelting) or "shop".
    static const Value& rules(const char* part) { return table("back_ronglian")[part]; }
    static int32_t highestLevel() { return static_cast<int32_t>(rules("level").size()) - 1; }

    std::optional<FurnaceRecord> state;  // empty until the server has sent it
};
