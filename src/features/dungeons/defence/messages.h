/*
 * Ties each message of the defence to its number and values: the client sends commands, the server
 * pushes progress, waves and the end.
 */
#pragma once
#include "net/Message.h"

#include <cstdint>

struct DefenceProgress {
    int32_t exp = 0, losses = 0, kills = 0;
};
inline constexpr Push<void(DefenceProgress)> newDefenceProgress{801017};

/* Kills come before exp here, unlike in DefenceProgress, so values listed by position don't fit
   both. */
struct DefenceOver {
    int32_t kills = 0, exp = 0, reserved = 0;
};
inline constexpr Push<void(DefenceOver)> defenceEnded{801016};

inline constexpr Command<void()> startDefence{102002};
inline constexpr Command<void(int32_t item)> summonDefender{102006};
inline constexpr Command<void()> finishDefence{102114};
inline constexpr Command<void(int32_t type)> skipDefenceWaves{102115};
inline constexpr Push<void(int32_t wave)> newDefenceWave{801002};
