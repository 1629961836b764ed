#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct DigPrize {
    int32_t cid = 0, count = 0, isFound = 0;
};
// 501405: all players dig, and after so many draws somebody finds one of the prizes.
struct DigState {
    int32_t currnum = 0, maxnum = 0;
    std::vector<DigPrize> prizes;
};
struct DigRecord {  // 501407, as a list
    int32_t cid = 0;
    std::string name;  // of the player
};
