#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>

struct EquipVO;

namespace Events {

inline constexpr EventOf<> dazao_equipvoupdata{"dazao_equipvoupdata"};
inline constexpr EventOf<int32_t, std::shared_ptr<EquipVO>> s_regeq{"s_regeq"};  // seq, equip

}  // namespace Events
