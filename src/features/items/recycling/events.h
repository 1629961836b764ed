#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>
#include <vector>

struct EquipVO;
struct SlotCount;

namespace Events {

inline constexpr EventOf<int32_t> dismantleAgreed{"dismantleAgreed"};  // the player gives up the item in this slot
inline constexpr EventOf<> mobileReceiveCG{"mobileReceiveCG"};
inline constexpr EventOf<std::vector<std::shared_ptr<EquipVO>>, int32_t> recover_equ{"recover_equ"};
inline constexpr EventOf<int32_t> recycleAgreed{"recycleAgreed"};  // the player agrees to recycle the item in this slot

}  // namespace Events
