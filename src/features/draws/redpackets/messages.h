#pragma once
#include "base/value.h"
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

struct PoolShare {
    std::string name;
    int32_t money = 0;
};
// The pool of ingots from which the packets are filled.
struct PacketPool {
    int32_t allMoney = 0;             // the ingots in the pool
    std::vector<PoolShare> jiluList;  // players who have recently got ingots from it
};
inline constexpr Command<PacketPool()> askPacketPool{103401};

// The player's packets of today.
struct OwnPackets {
    int32_t money = 0;    // the ingots in the next packet
    int32_t cnum = 0;     // how many packets he has opened
    int32_t maxNum = 0;   // how many he can open with the ingots that he has bought
    int32_t czmoney = 0;  // these ingots
    int32_t timenum = 0;  // the time from which he can open the next packet, in seconds of the server's clock

    Value make() const;  // the record for scripts, which also has the pool and the limits of a day
};
inline constexpr Command<OwnPackets()> askOwnPackets{103402};

inline constexpr Command<void()> openRechargePacket{103404};
