/*
 * Two events, named like the script commands that send the inheritance requests.
 */
#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t, int32_t> send_chuanchengdata{"send_chuanchengdata"};
inline constexpr EventOf<int32_t, int32_t> send_qiling_chuan{"send_qiling_chuan"};

}  // namespace Events
