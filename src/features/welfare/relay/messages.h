#pragma once

struct LevelAward {
    int32_t id = 0, index = 0, type = 0;
};
struct KindAward {
    int32_t isType = 0, type = 0, index = 0;
};
