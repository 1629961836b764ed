#pragma once
#include <cstdint>
#include <vector>

// How far the player is with each achievement. They stand in categories, and there in groups.
struct AchievementState {
    int32_t id;
    int64_t progress;
    int32_t state;  // 0 not yet, 1 there is a reward to take, 2 it was taken
};
struct AchievementGroup {
    int32_t subtype;
    std::vector<AchievementState> entries;
};
struct AchievementCategory {
    int32_t id;
    int32_t award;  // of the whole category, as above
    std::vector<AchievementGroup> groups;
};
struct Achievements {
    int32_t points;
    std::vector<AchievementCategory> categories;
};
