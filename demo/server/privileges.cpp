// VIP levels and privileges. The player raises his VIP level by killing certain bosses, and his privilege level by
// recharging. Both levels bring rewards, and a VIP level also makes the role stronger.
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

constexpr int32_t vipTooLow = -3603, privilegeNeeded = -3610, cantActNow = -1373;  // the texts of refusals
constexpr int32_t ingots = 1;
constexpr int32_t lentVipState = 127;  // the state of a player with a VIP level to try; its value is the level
struct Standing {
    static constexpr const char* saved = "privileges";
    template <class S> void body(S& s) { s(vip, kills, privilege, bought, day, lentLevel, lentUntil); }

    std::vector<int32_t> vip;          // 1 for each VIP level whose reward was claimed; the first element is level 1
    std::vector<int32_t> privilege;    // 1 for each privilege level whose daily reward was claimed on the day `day`
    std::map<int32_t, int32_t> kills;  // by boss
    std::vector<int32_t> bought;       // 1 for each VIP level whose gift pack was bought
    int32_t day = 0;
    int32_t lentLevel = 0;  // the VIP level of the trial card that was used last
    int32_t lentUntil = 0;  // the second in which this trial ends
};

const Value& vipRow(int32_t level) { return table("VIP")["vip_item"][level - 1]; }

// Gives the player the reward of a level, and marks it in `claimedLevels`. The command is refused if the player has
// claimed it before.
void take(Role& role, std::vector<int32_t>& claimedLevels, int32_t level, const Value& items, const Value& counts) {
    auto place = static_cast<size_t>(level - 1);
    if (claimedLevels.size() <= place) claimedLevels.resize(place + 1);
    role.get<Bag>().claim(claimedLevels[place], 1, items, counts);
}

const OnCommand vipStates(Events::s_vipdata, [](Role& role) {
    auto& standing = role.get<Standing>();
    VipStates states{standing.vip, {}};
    for (auto [boss, count] : standing.kills) states.kills.push_back({boss, count});
    return states;
});
// Claims the reward of a VIP level. `place` is 0 for level 1.
const OnCommand vipReward(claimVipReward, [](Role& role, int32_t place) {
    if (place < 0 || place >= role.record.vip) throw Refused{vipTooLow};
    int32_t level = place + 1;
    const Value& row = vipRow(level);
    take(role, role.get<Standing>().vip, level, row["award_item"], row["award_num"]);
});
// Buys the gift pack of a VIP level. `place` is 0 for level 1. With a negative place the client only asks which packs
// the player has bought.
const OnCommand gift(Events::sendvip_libaoinfo, [](Role& role, int32_t place) {
    auto& standing = role.get<Standing>();
    if (place < 0) return standing.bought;
    if (place >= role.record.vip) throw Refused{vipTooLow};
    int32_t level = place + 1;
    const Value& row = vipRow(level);
    int32_t price = row["xianjia"][1].i();
    role.get<Bag>().mustHave(ingots, price);
    take(role, standing.bought, level, row["vip_item"], row["vip_num"]);
    role.get<Bag>().spend(ingots, price);
    return standing.bought;
});

// When the VIP level has changed, the client claims free treasure hunts for the new level. This server gives none, so
// the answer is always 0.
const OnCommand hunts(Events::S_receiveBenyuan, [](Role&, int32_t) { return int32_t{0}; });

// The privilege levels whose daily reward was claimed today.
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
    if (level <= 0) throw Refused{privilegeNeeded};
    take(role, takenToday(role), level, privilegeRow(level)["award_item"], privilegeRow(level)["award_num"]);
});
// Lists the daily reward of the player's privilege level if it wasn't claimed today. Each level has its own reward, so
// a player who reaches the next level can claim a second one on that day.
void listDue(const Role& role, DueList& due) {
    int32_t level = role.record.tequanLvl;
    if (level <= 0) return;
    const auto& claimedLevels = role.get<Standing>().privilege;
    bool isClaimed = level <= std::ssize(claimedLevels) && claimedLevels[static_cast<size_t>(level) - 1];
    const Value& row = privilegeRow(level);
    if (!isClaimed) due.add(level, role.server.date(), row["award_item"], row["award_num"]);
}
const OnDue daily("特权奖励", {.list = listDue, .begin = [](Role& role) { takenToday(role); }});

// A trial card lends the player a VIP level for some time. Only a player without a VIP level of his own can use it, and
// a second card begins when the first is over. If he reaches a lower level of his own meanwhile, the lent one stays.
void lend(Role& role) {
    const auto& standing = role.get<Standing>();
    Player& player = role.get<Player>();
    int32_t secondsLeft = standing.lentUntil - role.server.seconds();
    if (secondsLeft > 0 && role.record.vip < standing.lentLevel)
        affect(player, lentVipState, standing.lentLevel, secondsLeft, player);
}
int64_t usefulTrialCards(Role& role, const Value&) { return role.record.vip ? 0 : INT32_MAX; }
const OnUse trial("vip_trial", usefulTrialCards, [](Role& role, const Value& effect, int32_t count) {
    Player& player = role.get<Player>();
    if (!player.scene) throw Refused{cantActNow};
    auto& standing = role.get<Standing>();
    standing.lentLevel = effect.i("value");
    int32_t secondsOfCard = table("state")[lentVipState].i("last");
    standing.lentUntil = std::max(standing.lentUntil, role.server.seconds()) + secondsOfCard * count;
    lend(role);
});
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) lend(role);
});

const Value& benefitsOf(const Role& role) { return vipRow(vipOf(role)); }
const OnExpRate learnsFaster([](Role& role) { return benefitsOf(role).i("exp_rate"); });
// The tables promise an amount of combat power for each VIP level. The player gets it as life, converted by the combat
// power that one point of life has for his class.
const OnProperty stronger([](Role& role) {
    constexpr int32_t combatPower = 3;
    double promisedPower = benefitsOf(role)["property"][combatPower].d();
    if (!promisedPower) return Value();
    double powerOfLife = table("down_level")[role.record.faction]["property"][Strength::Life].d();
    return Value(std::vector<Value>{std::ceil(promisedPower / powerOfLife)});
});

// Raises the VIP level when the player has killed the boss of the next level often enough. Each level opens on its own
// day of the server.
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t count) {
    constexpr int32_t vipChanged = 20;           // the message appearanceChanged reports this kind of change
    bool isKill = shared(deed) == Deed::Killed;  // also if another member of the team has killed the monster
    if (!isKill) return;
    const Value& nextLevel = vipRow(role.record.vip + 1);
    int32_t boss = nextLevel["boss_num"][0].i(), neededKills = nextLevel["boss_num"][1].i();
    if (monster != boss || role.server.day() < nextLevel.i("kaifu_day")) return;
    auto& standing = role.get<Standing>();
    int32_t& kills = standing.kills[boss];
    kills += count;
    if (kills < neededKills) return;
    kills = 0;
    ++role.record.vip;
    bool needsNoTrial = role.record.vip >= standing.lentLevel;
    if (needsNoTrial) endState(role.get<Player>(), lentVipState);
    role.send(appearanceChanged, role.record.id, vipChanged, role.record.vip);
});

}  // namespace privileges

// The player's VIP level, or the one that he has for a trial if that is higher.
int32_t vipOf(const Role& role) {
    int32_t lentLevel = valueIn(role.get<Player>().states, privileges::lentVipState).value;
    return std::max(role.record.vip, lentLevel);
}

}  // namespace demo
