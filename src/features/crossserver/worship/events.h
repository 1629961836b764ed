#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>

struct UsData;

namespace Events {

inline constexpr EventOf<std::shared_ptr<UsData>> refreshChengZhuView{"refreshChengZhuView"};
inline constexpr CommandOf<void(int32_t)> S_moBaiChengZhu{"S_moBaiChengZhu", 100636};

// For scripts.
inline constexpr EventOf<> S_moBaiRefreshAward{"S_moBaiRefreshAward"};
inline constexpr EventOf<> S_moBaiShiBei{"S_moBaiShiBei"};
inline constexpr EventOf<> s_tequansuccess{"s_tequansuccess"};  // the hours of the worship may have changed
// The number of participants has changed: above 0 for a player who worships the lord, otherwise for one who despises
// him.
inline constexpr EventOf<int32_t> updateMoBaiRenShu{"updateMoBaiRenShu"};

}  // namespace Events
