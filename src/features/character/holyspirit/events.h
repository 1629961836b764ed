#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

namespace Events {

inline constexpr EventOf<> r_zhenbaoshuju{"r_zhenbaoshuju"};
inline constexpr CommandOf<int32_t(int32_t place, OwnSlot stone)> s_zhulingxq{"s_zhulingxq", 100255};
inline constexpr EventOf<int32_t, int32_t> ShengLingUpgradeInfo_ShengLingEquipView{
    "ShengLingUpgradeInfo_ShengLingEquipView"};
inline constexpr EventOf<> updateShengLingLvInfo_ZhuKongView{"updateShengLingLvInfo_ZhuKongView"};

}  // namespace Events
