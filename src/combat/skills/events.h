#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct BreakGroup;

namespace Events {

inline constexpr EventOf<> return_jinengtupo{"return_jinengtupo"};  // the state of secret books has changed
inline constexpr CommandOf<void(int32_t)> send_jinengtupo{"send_jinengtupo", 100205};  // breaks through to a book
inline constexpr CommandOf<std::vector<BreakGroup>()> send_mijineng_infos{"send_mijineng_infos", 102506};
inline constexpr EventOf<> skill_tupo_showgan{"skill_tupo_showgan"};  // the progress of their conditions has changed

}  // namespace Events
