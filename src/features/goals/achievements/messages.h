#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// The player's progress with one achievement. The achievements are ordered in categories, and inside of them in groups.
struct AchievementState {
    int32_t id = 0;
    int64_t progress = 0;  // -1 if the achievement is done
    int32_t state = 0;     // of the reward: 0 not earned yet, 1 earned, 2 taken
};
struct AchievementGroup {
    int32_t subtype = 0;
    std::vector<AchievementState> entries;
};
struct AchievementCategory {
    int32_t id = 0;
    int32_t award = 0;  // of the reward for the whole category: 0 not earned yet, 1 earned, 2 taken
    std::vector<AchievementGroup> groups;
};
// New progress with an achievement. If subtype and id are 0, the reward of the whole category has been earned.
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

// Raises the medal with this id. For the first medal, the client sends the number of the body part. The answer is the
// id of the new medal.
inline constexpr Command<int32_t(int32_t)> raiseMedal{102503};
// Claims the reward of an achievement, or with 0 for subtype and id the reward of the whole category.
inline constexpr Command<void(int32_t category, int32_t subtype, int32_t id)> claimAchievement{102505};
inline constexpr Push<void(int32_t points)> achievementPointsChanged{
    800906};  // the player's achievement points, not his medal
