#pragma once
#include "base/event.h"

#include <cstdint>
#include <string>

namespace Events {

// Claims the reward of a task, or a prize. One of the two numbers is always 0.
inline constexpr CommandOf<void(int32_t task, int32_t prize)> send_zhengfu_award{"send_zhengfu_award", 102502};
inline constexpr EventOf<> updata_zhengfu_infos{"updata_zhengfu_infos"};  // the player's progress has changed

// For scripts: the button on the main screen has this picture now.
inline constexpr EventOf<std::string> up_zhengfuzhilu_botton{"up_zhengfuzhilu_botton"};

}  // namespace Events
