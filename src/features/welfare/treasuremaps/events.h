#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

struct TreasureDig;

namespace Events {

inline constexpr EventOf<int32_t, int32_t> S_OpenBox{"S_OpenBox"};  // 1 if the chest costs something, and its NPC
inline constexpr EventOf<OwnSlot> S_UseCangbaotu{"S_UseCangbaotu"};
inline constexpr EventOf<bool> show_changbaopanel{"show_changbaopanel"};  // shows or hides the panel with the way

// For scripts.
inline constexpr EventOf<> CangbaotuNumChange{"CangbaotuNumChange"};
inline constexpr EventOf<> send_cangbaotu_wabao{"send_cangbaotu_wabao"};
inline constexpr EventOf<bool> up_cangbaotubtn_show{"up_cangbaotubtn_show"};

}  // namespace Events
