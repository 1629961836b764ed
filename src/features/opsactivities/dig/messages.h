#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

struct DigPrize {
    int32_t cid = 0, count = 0;
    int32_t isFound = 0;  // 1 when a player has already found this prize
};
// The common dig of all players: after every `maxnum` treasure hunts one of them finds one of the prizes.
struct DigState {
    int32_t currnum = 0;  // the hunts since the last prize
    int32_t maxnum = 0;
    std::vector<DigPrize> prizes;

    struct Told {                                       // the record for scripts
        std::vector<int32_t> itemArr, numArr, haveArr;  // `haveArr` has the ids of the prizes that were found
        int32_t currnum, maxnum;
    };
    Told make() const {
        Told record{{}, {}, {}, currnum, maxnum};
        for (const DigPrize& prize : prizes) {
            record.itemArr.push_back(prize.cid);
            record.numArr.push_back(prize.count);
            if (prize.isFound) record.haveArr.push_back(prize.cid);
        }
        return record;
    }
};
struct DigRecord {
    int32_t cid = 0;
    std::string name;  // the player who has found the item
};
inline constexpr Command<std::vector<DigRecord>()> listDigRecords{101407};
