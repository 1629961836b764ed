// Red packets with ingots for players who recharge. The client shows them as shares of a common pool, which grows with
// each recharge.
#include "Bag.h"
#include "Deeds.h"
#include "features/draws/redpackets/messages.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnCommand.h"
#include "Recharged.h"
#include "screens/texts.h"
#include "Server.h"

namespace rechargepackets {

using namespace demo;

constexpr int32_t ingot = 1;

struct Pool {
    static constexpr const char* saved = "rechargepool";
    PacketPool shown{8888, {{"剑舞春秋", 36}, {"落霞孤鹜", 18}, {"青衫旧客", 52}}};  // names of other servers' players
};
PacketPool& poolOf(const Role& role) { return role.server.get<Pool>().shown; }

struct Opened {
    static constexpr const char* saved = "rechargepackets";
    int32_t day = 0;
    OwnPackets ownPackets;
};

// Draws the ingots of the next packet.
int32_t nextIngots() {
    constexpr int32_t least = 8, more = 50;
    return least + pick(more);
}

// The player's packets of today. The first recharge of a day brings one packet. The others come in proportion to the
// ingots that he buys. When he has bought "max_gold" ingots he has all "day_count" packets.
OwnPackets& packetsOf(Role& role) {
    const Value& limits = table("recharge_bag");
    Opened& opened = role.get<Opened>();
    OwnPackets& ownPackets = opened.ownPackets;
    if (role.server.updateDay(opened.day)) ownPackets = {.money = nextIngots()};
    int32_t bought = role.get<Recharged>().today();
    int32_t mostPackets = limits.i("day_count"), ingotsForAll = std::max(1, limits.i("max_gold"));
    ownPackets.czmoney = bought;
    ownPackets.maxNum = 0;
    if (bought) ownPackets.maxNum = 1 + (mostPackets - 1) * std::min(bought, ingotsForAll) / ingotsForAll;
    return ownPackets;
}

const OnCommand total(askPacketPool, [](Role& role) { return poolOf(role); });
const OnCommand state(askOwnPackets, [](Role& role) { return packetsOf(role); });
// Opens a packet. Of the player's packets `cnum` are open and `maxNum` can be opened today, and `timenum` is the second
// from which he can open the next one.
const OnCommand unpack(openRechargePacket, [](Role& role) {
    constexpr size_t mostShares = 30;
    constexpr int32_t leastInPool = 1000;  // so that the pool never looks empty
    OwnPackets& ownPackets = packetsOf(role);
    PacketPool& pool = poolOf(role);
    bool hasPacket = ownPackets.cnum < ownPackets.maxNum, mustWait = role.server.seconds() < ownPackets.timenum;
    if (!hasPacket || mustWait) throw Refused{Texts::notClaimable};
    int32_t ingots = ownPackets.money;
    pool.allMoney = std::max(pool.allMoney - ingots, leastInPool);
    pool.jiluList.insert(pool.jiluList.begin(), {role.record.nickname, ingots});
    pool.jiluList.resize(std::min(pool.jiluList.size(), mostShares));
    takeDue(role, [&] {
        ++ownPackets.cnum;
        ownPackets.money = nextIngots();
    });
    ownPackets.timenum = role.server.seconds() + table("recharge_bag").i("time");
    role.get<Bag>().give(ingot, ingots, Came::Reward);
});

// A tenth of the bought ingots goes into the pool.
const OnDeed charged([](Role& role, Deed deed, int32_t, int32_t ingots) {
    if (deed == Deed::Charged) poolOf(role).allMoney += ingots / 10;
});

// Lists all packets that the player may still open today, also those for which he has to wait.
void listDue(const Role& role, DueList& due) {
    const OwnPackets& ownPackets = role.get<Opened>().ownPackets;
    for (int32_t packet = ownPackets.cnum; packet < ownPackets.maxNum; ++packet)
        due.add(packet, role.server.date(), {{ingot, ownPackets.money}});
}
const OnDue unopened("充值红包", {.list = listDue, .begin = [](Role& role) { packetsOf(role); }});

}  // namespace rechargepackets
