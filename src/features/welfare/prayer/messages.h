#pragma once
#include <cstdint>

// The reward for which the player prays: money or experience.
enum class Prayer : int32_t { Money, Experience };

// How often the player has prayed today.
struct PrayerCounts {
    int32_t moneyNum = 0, expNum = 0;
    int32_t of(Prayer kind) const { return kind == Prayer::Money ? moneyNum : expNum; }
    void add(Prayer kind) { ++(kind == Prayer::Money ? moneyNum : expNum); }
};
