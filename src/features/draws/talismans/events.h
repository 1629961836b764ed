/*
 * Names the events and commands through which DabaoData, the views of the talismans and the server
 * reach one another.
 */
#pragma once
#include "base/event.h"

#include <cstdint>

struct Talismans;

namespace Events {

inline constexpr EventOf<> return_mojindabaojihuo{"return_mojindabaojihuo"};
inline constexpr CommandOf<void(int32_t)> send_mojindabaojihuo{"send_mojindabaojihuo", 103007};
inline constexpr CommandOf<Talismans()> send_xingdabaoinfo{"send_xingdabaoinfo", 103006};
inline constexpr EventOf<> up_xingdabaonums{"up_xingdabaonums"};

}  // namespace Events
