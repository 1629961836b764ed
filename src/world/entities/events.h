#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

namespace Events {

// on, id, seconds
inline constexpr EventOf<int32_t, int32_t, std::optional<int32_t>> player1attackbuf{"player1attackbuf"};
inline constexpr EventOf<bool> fubenAnimalNumChange{"fubenAnimalNumChange"};  // isBoss
inline constexpr EventOf<> herofuhuo{"herofuhuo"};
inline constexpr EventOf<> playerlvlup{"playerlvlup"};
inline constexpr EventOf<> tongtianbossdied{"tongtianbossdied"};
inline constexpr EventOf<int32_t> upteshu_dabaomoster{"upteshu_dabaomoster"};  // boss

}  // namespace Events
