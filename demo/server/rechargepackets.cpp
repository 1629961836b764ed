// Red packets for those who recharge. All of them fill the pool that these come from.
#include "Bag.h"
#include "Deeds.h"
#include "features/draws/redpackets/messages.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnCommand.h"
#include "Recharged.h"
#include "Server.h"

namespace rechargepackets {

using namespace demo;

constexpr int32_t ingot = 1, notYet = -3703;

struct Pool {
    static constexpr const char* saved = "rechargepool";
    PacketPool shown{8888, {{"剑舞春秋", 36}, {"落霞孤鹜", 18}, {"青衫旧客", 52}}};
};
PacketPool& poolOf(const Role& role) { return role.server.get<Pool>().shown; }

struct Opened {
    static constexpr const char* saved = "rechargepackets";
    int32_t day = 0;
    OwnPackets own;
};

int32_t nextIngots() {
    constexpr int32_t least = 8, more = 50;
    return least + pick(more);
}

// The first ingots that are bought on a day bring a packet, and so many bring all of them.
OwnPackets& packetsOf(Role& role) {
    const Value& limits = table("recharge_bag");
    Opened& opened = role.get<Opened>();
    OwnPackets& own = opened.own;
    if (role.server.updateDay(opened.day)) own = {.money = nextIngots()};
    own.czmoney = role.get<Recharged>().today();
    int32_t all = limits.i("day_count"), enough = std::max(1, limits.i("max_gold"));
    own.maxNum = own.czmoney ? 1 + (all - 1) * std::min(own.czmoney, enough) / enough : 0;
    return own;
}

const OnCommand total(askPacketPool, [](Role& role) { return poolOf(role); });
const OnCommand state(askOwnPackets, [](Role& role) { return packetsOf(role); });
const OnCommand unpack(openRechargePacket, [](Role& role) {
    constexpr size_t kept = 30;
    constexpr int32_t rest = 1000;  // the operator sees to it that there is something for everybody
    OwnPackets& own = packetsOf(role);
    PacketPool& pool = poolOf(role);
    if (own.cnum >= own.maxNum || role.server.seconds() < own.timenum) throw Refused{notYet};
    int32_t ingots = own.money;
    pool.allMoney = std::max(pool.allMoney - ingots, rest);
    pool.jiluList.insert(pool.jiluList.begin(), {role.record.nickname, ingots});
    pool.jiluList.resize(std::min(pool.jiluList.size(), kept));
    takeDue(role, [&] {
        ++own.cnum;
        own.money = nextIngots();
    });
    own.timenum = role.server.seconds() + table("recharge_bag").i("time");
    role.get<Bag>().give(ingot, ingots, Came::Reward);
});

const OnDeed charged([](Role& role, Deed deed, int32_t, int32_t ingots) {
    if (deed == Deed::Charged) poolOf(role).allMoney += ingots / 10;
});

// Between two of them he has to wait.
void listDue(const Role& role, DueList& due) {
    const OwnPackets& own = role.get<Opened>().own;
    for (int32_t packet = own.cnum; packet < own.maxNum; ++packet)
        due.add(packet, role.server.date(), {{ingot, own.money}});
}
const OnDue left("充值红包", {.list = listDue, .begin = [](Role& role) { packetsOf(role); }});

}  // namespace rechargepackets
