#include "Bag.h"
#include "base/maps.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "Due.h"
#include "features/mall/privileges/events.h"
#include "features/mall/privileges/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Strength.h"
#include "OnCommand.h"
#include "Recharged.h"
#include "Scene.h"
#include "Tasks.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

namespace demo {

namespace privileges {

// VIP levels come with the bosses that one kills, privileges with what one buys.
struct Standing {
    static constexpr const char* saved = "privileges";
    template <class S> void body(S& s) { s(vip, kills, privilege, bought, day, lentLevel, lentUntil); }

    std::vector<int32_t> vip, privilege;  // what was taken, by level; of privileges only what was taken on this day
    std::map<int32_t, int32_t> kills;     // by boss
    std::vector<int32_t> bought;          // gifts, by VIP level
    int32_t day = 0;
    int32_t lentLevel = 0, lentUntil = 0;  // to try, and the second when that ends
};

const Value& vipRow(int32_t level) { return table("VIP")["vip_item"][level - 1]; }

// Gives what a row has once, and remembers it.
void take(Role& role, std::vector<int32_t>& taken, int32_t level, const Value& items, const Value& counts) {
    auto place = static_cast<size_t>(level - 1);
    if (taken.size() <= place) taken.resize(place + 1);
    role.get<Bag>().claim(taken[place], 1, items, counts);
}

const OnCommand vipStates(Events::s_vipdata, [](Role& role) {
    auto& standing = role.get<Standing>();
    VipStates states{standing.vip, {}};
    for (auto [boss, count] : standing.kills) states.kills.push_back({boss, count});
    return states;
});
const OnCommand vipReward(claimVipReward, [](Role& role, int32_t place) {
    if (place < 0 || place >= role.record.vip) throw Refused{-3603};
    take(role, role.get<Standing>().vip, place + 1, vipRow(place + 1)["award_item"], vipRow(place + 1)["award_num"]);
});
const OnCommand gift(Events::sendvip_libaoinfo, [](Role& role, int32_t place) {
    auto& standing = role.get<Standing>();
    if (place >= 0) {
        if (place >= role.record.vip) throw Refused{-3603};
        int32_t price = vipRow(place + 1)["xianjia"][1].i();
        role.get<Bag>().mustHave(1, price);
        take(role, standing.bought, place + 1, vipRow(place + 1)["vip_item"], vipRow(place + 1)["vip_num"]);
        role.get<Bag>().spend(1, price);
    }
    return standing.bought;
});

const OnCommand hunts(Events::S_receiveBenyuan,
                      [](Role&, int32_t) { return int32_t{0}; });  // none of them waits for a VIP

std::vector<int32_t>& takenToday(Role& role) {
    auto& standing = role.get<Standing>();
    if (role.server.updateDay(standing.day)) standing.privilege.clear();
    return standing.privilege;
}
const OnCommand privileges(Events::s_tequandata, [](Role& role) {
    return PrivilegeStates{role.get<Recharged>().all(), takenToday(role)};
});
const Value& privilegeRow(int32_t level) { return table("VIP")["vip_month"][level - 1]; }
const OnCommand privilegeReward(Events::s_tequanaward, [](Role& role) {
    int32_t level = role.record.tequanLvl;
    if (level <= 0) throw Refused{-3610};
    take(role, takenToday(role), level, privilegeRow(level)["award_item"], privilegeRow(level)["award_num"]);
});
// Each level has one of its own, also on the day on which he comes to the next.
void listDue(const Role& role, DueList& due) {
    int32_t level = role.record.tequanLvl;
    const auto& taken = role.get<Standing>().privilege;
    if (level > std::ssize(taken) || (level > 0 && !taken[static_cast<size_t>(level) - 1]))
        due.add(level, role.server.date(), privilegeRow(level)["award_item"], privilegeRow(level)["award_num"]);
}
const OnDue daily("特权奖励", {.list = listDue, .begin = [](Role& role) { takenToday(role); }});

// A level to try for a while. Only a player without a level of his own can use such a card, and a second card begins
// when the first is over. The lent level goes on beside a lower one that he reaches meanwhile.
constexpr int32_t lent = 127;
void lend(Role& role) {
    const auto& standing = role.get<Standing>();
    Player& player = role.get<Player>();
    int32_t left = standing.lentUntil - role.server.seconds();
    if (left > 0 && role.record.vip < standing.lentLevel) affect(player, lent, standing.lentLevel, left, player);
}
int64_t helps(Role& role, const Value&) { return role.record.vip ? 0 : INT32_MAX; }
const OnUse trial("vip_trial", helps, [](Role& role, const Value& effect, int32_t count) {
    constexpr int32_t notNow = -1373;
    Player& player = role.get<Player>();
    if (!player.scene) throw Refused{notNow};
    auto& standing = role.get<Standing>();
    standing.lentLevel = effect.i("value");
    standing.lentUntil = std::max(standing.lentUntil, role.server.seconds()) + table("state")[lent].i("last") * count;
    lend(role);
});
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) lend(role);
});

const Value& benefitsOf(const Role& role) { return vipRow(vipOf(role)); }
const OnExpRate learnsFaster([](Role& role) { return benefitsOf(role).i("exp_rate"); });
// Each level promises combat power, which he gets as life.
const OnProperty stronger([](Role& role) {
    double power = benefitsOf(role)["property"][3].d();
    if (!power) return Value();
    double worth = table("down_level")[role.record.faction]["property"][Strength::Life].d();
    return Value(std::vector<Value>{std::ceil(power / worth)});
});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t count) {
    const Value &step = vipRow(role.record.vip + 1), &next = step["boss_num"];
    if (shared(deed) != Deed::Killed || next[0].i() != monster || role.server.day() < step.i("kaifu_day")) return;
    auto& standing = role.get<Standing>();
    int32_t& kills = standing.kills[monster];
    kills += count;
    if (kills < next[1].i()) return;
    kills = 0;
    ++role.record.vip;
    if (role.record.vip >= standing.lentLevel) endState(role.get<Player>(), lent);
    role.send(appearanceChanged, role.record.id, int32_t{20}, role.record.vip);
});

}  // namespace privileges

int32_t vipOf(const Role& role) {
    return std::max(role.record.vip, valueIn(role.get<Player>().states, privileges::lent).value);
}

}  // namespace demo
