#pragma once
#include "base/event.h"

#include <cstdint>
#include <string>

namespace Events {

inline constexpr CommandOf<void(int32_t, int32_t)> send_zhengfu_award{"send_zhengfu_award", 102502};
inline constexpr EventOf<> updata_zhengfu_infos{"updata_zhengfu_infos"};

// For scripts.
inline constexpr EventOf<std::string> up_zhengfuzhilu_botton{"up_zhengfuzhilu_botton"};  // skin

}  // namespace Events
