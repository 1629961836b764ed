#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

namespace Events {

inline constexpr EventOf<> r_zhenbaoshuju{"r_zhenbaoshuju"};
// Inlays an infused stone in a place. The answer is the kind of the stone.
inline constexpr CommandOf<int32_t(int32_t place, OwnSlot stone)> s_zhulingxq{"s_zhulingxq", 100255};
// The holy spirit of a place has got a new level. The values are the place and the level.
inline constexpr EventOf<int32_t, int32_t> ShengLingUpgradeInfo_ShengLingEquipView{
    "ShengLingUpgradeInfo_ShengLingEquipView"};
// The levels of the holy spirits have changed.
inline constexpr EventOf<> updateShengLingLvInfo_ZhuKongView{"updateShengLingLvInfo_ZhuKongView"};

}  // namespace Events
