#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

namespace Events {

inline constexpr EventOf<> r_dhuihuan{"r_dhuihuan"};
// Synthesizes items: the kind of the recipe, the produced item, and the count.
inline constexpr EventOf<int32_t, int32_t, std::optional<int32_t>> s_reghc{"s_reghc"};

// For scripts.
inline constexpr EventOf<> achievement_info{"achievement_info"};
inline constexpr EventOf<> r_dhuihuan_baoshi{"r_dhuihuan_baoshi"};
inline constexpr EventOf<int32_t> r_dhuihuan_jineng{"r_dhuihuan_jineng"};  // kind

}  // namespace Events
