#pragma once

struct LevelAward {  // 100640
    int32_t id = 0, index = 0, type = 0;
};
struct KindAward {  // 100202
    int32_t isType = 0, type = 0, index = 0;
};
