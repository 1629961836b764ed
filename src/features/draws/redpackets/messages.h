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
struct PacketPool {
    int32_t allMoney = 0;             // ingots that are in it
    std::vector<PoolShare> jiluList;  // who got some lately
};
inline constexpr Command<PacketPool()> askPacketPool{103401};

struct OwnPackets {
    int32_t money = 0;             // ingots in the next one
    int32_t cnum = 0, maxNum = 0;  // opened today, and how many he may open
    int32_t czmoney = 0;           // ingots that he has bought for it
    int32_t timenum = 0;           // second from which the next one can be opened

    Value make() const;  // as scripts know it: with the pool, and with what a day allows
};
inline constexpr Command<OwnPackets()> askOwnPackets{103402};

inline constexpr Command<void()> openRechargePacket{103404};
