#pragma once
#include "base/event.h"

#include <memory>
#include <vector>

struct AwakenedPart;
struct EquipVO;

namespace Events {

inline constexpr EventOf<> qiling_chenggong{"qiling_chenggong"};
inline constexpr CommandOf<std::vector<AwakenedPart>()> sendqiling_infodata{"sendqiling_infodata", 101107};
inline constexpr EventOf<> upqiling_infodata{"upqiling_infodata"};

// For scripts.
inline constexpr EventOf<std::shared_ptr<EquipVO>> updata_qilinginfo{"updata_qilinginfo"};

}  // namespace Events
