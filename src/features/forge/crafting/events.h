#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

#include <optional>

struct EquipVO;

namespace Events {

inline constexpr EventOf<> dazao_equipvoupdata{"dazao_equipvoupdata"};
inline constexpr EventOf<OwnSlot, std::optional<std::shared_ptr<EquipVO>>> s_regeq{"s_regeq"};

}  // namespace Events
