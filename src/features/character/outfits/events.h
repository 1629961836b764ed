#pragma once
#include "base/event.h"

#include <memory>
#include <vector>

struct AwakenedPart;
struct EquipVO;

namespace Events {

inline constexpr EventOf<> qiling_chenggong{"qiling_chenggong"};  // the player has awakened a part
inline constexpr CommandOf<std::vector<AwakenedPart>()> sendqiling_infodata{"sendqiling_infodata", 101107};
inline constexpr EventOf<> upqiling_infodata{"upqiling_infodata"};  // the server has sent the levels of all parts

// For scripts: the awakening of a worn piece has changed.
inline constexpr EventOf<std::shared_ptr<EquipVO>> updata_qilinginfo{"updata_qilinginfo"};

}  // namespace Events
