#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// How far the player is with each achievement. They stand in categories, and there in groups.
struct AchievementState {
    int32_t id = 0;
    int64_t progress = 0;  // -1: it is done
    int32_t state = 0;     // 0 not yet, 1 there is a reward to take, 2 it was taken
};
struct AchievementGroup {
    int32_t subtype = 0;
    std::vector<AchievementState> entries;
};
struct AchievementCategory {
    int32_t id = 0;
    int32_t award = 0;  // of the whole category, as above
    std::vector<AchievementGroup> groups;
};
// An entry has come further, or the reward of a whole category can be taken; that has no group and no entry.
struct AchievementProgress {
    int32_t category = 0, subtype = 0, id = 0;
    int64_t progress = 0;
};
inline constexpr Push<void(AchievementProgress)> newAchievementProgress{800701};

struct Achievements {
    int32_t points = 0;
    std::vector<AchievementCategory> categories;
};
inline constexpr Command<Achievements()> listAchievements{102504};

inline constexpr Command<int32_t(int32_t)> raiseMedal{102503};
inline constexpr Command<void(int32_t category, int32_t subtype, int32_t id)> claimAchievement{102505};
inline constexpr Push<void(int32_t points)> newMedal{800906};
