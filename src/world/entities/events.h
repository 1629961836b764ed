#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

namespace Events {

// The player has got the buff of a special attack, or has used it up. The values are 1 if he has got it and 0 if he has
// used it up, the id of the buff, and the seconds that it lasts.
inline constexpr EventOf<int32_t, int32_t, std::optional<int32_t>> player1attackbuf{"player1attackbuf"};
// A monster has died in a dungeon. The value is true for a boss.
inline constexpr EventOf<bool> fubenAnimalNumChange{"fubenAnimalNumChange"};
inline constexpr EventOf<> herofuhuo{"herofuhuo"};                // one of the player's heroes is alive again
inline constexpr EventOf<> playerlvlup{"playerlvlup"};            // the player has reached another level
inline constexpr EventOf<> tongtianbossdied{"tongtianbossdied"};  // the boss of a floor of the tower (通天塔) has died
// A monster has died on a special floor of a temple. The number is the id of its row.
inline constexpr EventOf<int32_t> upteshu_dabaomoster{"upteshu_dabaomoster"};

}  // namespace Events
