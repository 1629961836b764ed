#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

struct DigPrize {
    int32_t cid = 0, count = 0, isFound = 0;
};
// All players dig, and after so many draws somebody finds one of the prizes.
struct DigState {
    int32_t currnum = 0, maxnum = 0;
    std::vector<DigPrize> prizes;

    struct Told {  // as scripts know it
        std::vector<int32_t> itemArr, numArr, haveArr;
        int32_t currnum, maxnum;
    };
    Told make() const {
        Told told{{}, {}, {}, currnum, maxnum};
        for (const DigPrize& prize : prizes) {
            told.itemArr.push_back(prize.cid);
            told.numArr.push_back(prize.count);
            if (prize.isFound) told.haveArr.push_back(prize.cid);
        }
        return told;
    }
};
struct DigRecord {
    int32_t cid = 0;
    std::string name;  // of the player
};
inline constexpr Command<std::vector<DigRecord>()> listDigRecords{101407};
