#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

#include <optional>

struct EquipVO;

namespace Events {

inline constexpr EventOf<> dazao_equipvoupdata{"dazao_equipvoupdata"};  // a piece of equipment has been refined
// Refines a piece of equipment. The second value is the piece itself, for scripts.
inline constexpr EventOf<OwnSlot, std::optional<std::shared_ptr<EquipVO>>> s_regeq{"s_regeq"};

}  // namespace Events
