#pragma once

struct LevelAward {  // 100640
    int32_t id, index, type;
};
struct KindAward {  // 100202
    int32_t isType, type, index;
};
