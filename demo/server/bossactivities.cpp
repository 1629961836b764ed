// Activities about bosses: rewards for the number of bosses that the player or all players of the server have killed,
// for certain bosses, and for being the first one who kills a boss. In the boss hunt trophies are exchanged for
// rewards.
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Deeds.h"
#include "features/bosses/activities/messages.h"
#include "features/opsactivities/bosses/events.h"
#include "features/opsactivities/bosses/messages.h"
#include "features/opsactivities/window/messages.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "screens/texts.h"

namespace bossactivities {

using namespace demo;

// How many bosses the player has killed, and the rewards that he has claimed: those for his own number, and those for
// the number of all players.
struct Hunter {
    static constexpr const char* saved = "hunter";
    int32_t kills = 0;
    std::vector<int32_t> taken, takenOfAll;
};
// How many bosses all players have killed.
struct Hunt {
    static constexpr const char* saved = "hunt";
    int32_t kills = 0;
};

// The goals of one of the two activities, and how many bosses count for them.
struct KillGoals {
    int32_t type;  // ActivityVO::PlayerBoss or ServerBoss
    const Value& rows;
    int32_t kills;

    bool isReached(int32_t row) const { return kills >= rows[row].i("boss_num"); }
};
KillGoals ownGoals(const Role& role) {
    return {ActivityVO::PlayerBoss, table("back_boss")["player"][1], role.get<Hunter>().kills};
}
KillGoals sharedGoals(const Role& role) {
    return {ActivityVO::ServerBoss, table("back_boss")["server"][1], role.server.get<Hunt>().kills};
}

BossProgress progressOf(const KillGoals& goals, const std::vector<int32_t>& claimedRows) {
    BossProgress progress;
    for (int32_t row : claimedRows) progress.taken.push_back({row, 1});
    for (int32_t row = 0; row < static_cast<int32_t>(goals.rows.size()); ++row)
        progress.kills.push_back({row, goals.kills});
    return progress;
}
const OnCommand ownInfo(Events::send_geren_boss,
                        [](Role& role) { return progressOf(ownGoals(role), role.get<Hunter>().taken); });
const OnCommand sharedInfo(Events::send_quanfu_boss,
                           [](Role& role) { return progressOf(sharedGoals(role), role.get<Hunter>().takenOfAll); });

void claim(Role& role, const KillGoals& goals, std::vector<int32_t>& claimedRows, int32_t row) {
    bool isRunning = !runningOperationOf(role, goals.type).isNull();
    bool isRow = row >= 0 && row < static_cast<int32_t>(goals.rows.size());
    if (!isRunning || !isRow || !goals.isReached(row)) throw Refused{Texts::conditionsNotMet};
    role.get<Bag>().claim(claimedRows, row, goals.rows[row]["award_item"], goals.rows[row]["award_num"]);
}
const OnCommand claimOwn(claimOwnBossReward,
                         [](Role& role, int32_t row) { claim(role, ownGoals(role), role.get<Hunter>().taken, row); });
const OnCommand claimShared(claimSharedBossReward, [](Role& role, int32_t row) {
    claim(role, sharedGoals(role), role.get<Hunter>().takenOfAll, row);
});

void listDue(const Role& role, DueList& due, const KillGoals& goals, const std::vector<int32_t>& claimedRows) {
    if (runningOperationOf(role, goals.type).isNull()) return;
    for (int32_t row = 0; row < static_cast<int32_t>(goals.rows.size()); ++row)
        if (goals.isReached(row) && !has(claimedRows, row))
            due.add(goals.type * 100 + row, noPeriod, goals.rows[row]["award_item"], goals.rows[row]["award_num"]);
}
void listKillRewards(const Role& role, DueList& due) {
    const auto& hunter = role.get<Hunter>();
    listDue(role, due, ownGoals(role), hunter.taken);
    listDue(role, due, sharedGoals(role), hunter.takenOfAll);
}
const OnDue unclaimedKillRewards("首领奖励", {listKillRewards});

// The player's kills for two activities that ask for certain bosses, by activity and row. QuanBossId stores a bit for
// each boss, because all of them must be killed. QuanBossXiYouId stores the number of kills.
struct Goals {
    static constexpr const char* saved = "bossgoals";
    int32_t& of(int32_t activity, int32_t row) { return kills[activity * 100 + row]; }
    std::map<int32_t, int32_t> kills;
};
// Returns the player's kills for the row that is at this place among the rows of today. They are stored by the row's
// index in the whole table.
template <int32_t activity> int32_t killsFor(const Role& role, int32_t place) {
    int32_t row = rowsOf(role, activity)[static_cast<size_t>(place)].kindex;
    return valueIn(role.get<Goals>().kills, activity * 100 + row);
}
bool areAllKilled(const Role& role, int32_t place, const Value& row) {
    int32_t allBits = (1 << row["get_condition1"].size()) - 1;
    return killsFor<XinHuoDongGanS::QuanBossId>(role, place) == allBits;
}
bool areEnoughKilled(const Role& role, int32_t place, const Value& row) {
    return killsFor<XinHuoDongGanS::QuanBossXiYouId>(role, place) >= row.i("get_condition1_num");
}
const OnActivity groups(XinHuoDongGanS::QuanBossId,
                        {.isDue = areAllKilled, .count = killsFor<XinHuoDongGanS::QuanBossId>});
const OnActivity trials(XinHuoDongGanS::QuanBossXiYouId,
                        {.isDue = areEnoughKilled, .count = killsFor<XinHuoDongGanS::QuanBossXiYouId>});

// Adds a killed monster to the rows of the activity that ask for it.
void countFor(Role& role, int32_t activity, int32_t monster) {
    bool storesBits = activity == XinHuoDongGanS::QuanBossId;
    for (const auto& [row, index] : rowsOf(role, activity)) {
        int32_t& kills = role.get<Goals>().of(activity, index);
        const Value& bosses = row["get_condition1"];
        for (int place = 0; place < static_cast<int>(bosses.size()); ++place) {
            if (bosses[place].i() != monster) continue;
            if (storesBits) kills |= 1 << place;
            else ++kills;
        }
    }
    tellActivity(role, activity);
}

// The first player of the server who kills a certain boss gets a reward by mail.
struct FirstKills {
    static constexpr const char* saved = "firstkills";
    std::vector<FirstKill> all;
};
const OnActivity firstKills(XinHuoDongGanS::ssBossId, OnActivity::never);
const OnCommand firstKillers(listFirstKillers, [](Role& role) { return role.server.get<FirstKills>().all; });

void rewardFirstKill(Role& role, int32_t monster) {
    auto& kills = role.server.get<FirstKills>().all;
    bool wasKilledBefore = std::ranges::count(kills, monster, &FirstKill::mid) > 0;
    if (wasKilledBefore || !isActivityOn(role, XinHuoDongGanS::ssBossId)) return;
    for (const Value& row : table("other_activity")[XinHuoDongGanS::ssBossId].items()) {
        if (row.i("get_condition1") != monster) continue;
        kills.push_back({monster, role.record.nickname});
        std::string text = "你是全服第一个击败" + table("robot")[monster].s("name") + "的勇士！";
        role.get<Mailbox>().reward("首领首杀", text, row["award_items"], row["award_num"]);
    }
}

// The boss hunt: bosses drop trophies, which the player exchanges for items. That also brings points, which open
// chests.
struct Trophies {
    static constexpr const char* saved = "trophies";
    XinBosslieVo hunt{.tier = 1};
    int32_t day = 0;
};
// Returns the player's progress. Each day he can exchange trophies again.
XinBosslieVo& huntOf(Role& role) {
    auto& trophies = role.get<Trophies>();
    if (role.server.updateDay(trophies.day)) trophies.hunt.exchanged.clear();
    return trophies.hunt;
}
const OnActivity trophyHunt(XinHuoDongGanS::BossShouLieId, OnActivity::never);
const OnCommand huntInfo(askBossHunt, [](Role& role) { return huntOf(role); });

// Returns a reference to the value of the row with this index. A missing row is added with the value 0.
int32_t& entryOf(std::vector<BossRow>& rows, int32_t index) {
    auto known = std::ranges::find(rows, index, &BossRow::index);
    return known == rows.end() ? rows.emplace_back(BossRow{index, 0}).value : known->value;
}
int placeOf(const Value& list, int32_t wanted) {
    for (int i = 0; i < static_cast<int>(list.size()); ++i)
        if (list[i].i() == wanted) return i;
    throw Refused{Texts::conditionsNotMet};
}

// Exchanges trophies for an item. Each trophy also brings a point for the chests.
const OnCommand exchangeTrophies(handInForHunt, [](Role& role, int32_t item) {
    auto& hunt = huntOf(role);
    const Value& tier = table("exchange_award")[hunt.tier];
    int row = placeOf(tier["item_id"], item);
    int32_t trophy = tier["sub_item"][row].i(), trophyCount = tier["sub_num"][row].i();
    int32_t itemCount = tier["item_num"][row].i(), exchangesPerDay = tier["day_count"][row].i();
    int32_t& exchangesToday = entryOf(hunt.exchanged, item);
    bool isRunning = isActivityOn(role, XinHuoDongGanS::BossShouLieId);
    if (!isRunning || exchangesToday >= exchangesPerDay) throw Refused{Texts::conditionsNotMet};
    auto& bag = role.get<Bag>();
    bag.checkRoom(std::vector<Value>{item}, std::vector<Value>{itemCount});
    bag.spend(trophy, trophyCount);
    bag.give(item, itemCount, Came::Reward);
    ++exchangesToday;
    hunt.allnum += trophyCount;  // the points for the chests
});
const OnCommand openChest(openHuntChest, [](Role& role, int32_t neededPoints) {
    auto& hunt = huntOf(role);
    const Value& tier = table("exchange_award")[hunt.tier];
    int chest = placeOf(tier["max_num"], neededPoints);
    bool isRunning = isActivityOn(role, XinHuoDongGanS::BossShouLieId);
    if (!isRunning || hunt.allnum < neededPoints) throw Refused{Texts::conditionsNotMet};
    std::vector<Value> items{tier["award_item"][chest]}, counts{1};
    role.get<Bag>().claim(entryOf(hunt.boxes, neededPoints), 1, items, counts);
});

void listChests(const Role& role, DueList& due) {
    const auto& hunt = role.get<Trophies>().hunt;
    const Value& tier = table("exchange_award")[hunt.tier];
    if (!isActivityOn(role, XinHuoDongGanS::BossShouLieId)) return;
    for (int chest = 0; chest < static_cast<int>(tier["max_num"].size()); ++chest) {
        int32_t neededPoints = tier["max_num"][chest].i();
        bool isOpened = valueOf(hunt.boxes, neededPoints) > 0;
        if (hunt.allnum < neededPoints || isOpened) continue;
        due.add(neededPoints, noPeriod, {{tier["award_item"][chest].i(), 1}});
    }
}
const OnDue chests("首领狩猎", {listChests});

// True if the last kills have reached a goal that wasn't reached before them.
bool isNewGoalReached(const KillGoals& goals, int32_t newKills) {
    return any(goals.rows.items(), [&](const Value& row) {
        int32_t goal = row.i("boss_num");
        return goals.kills - newKills < goal && goal <= goals.kills;
    });
}

// The final boss (终极首领) brings an extra reward when the player kills it for the first time. The field "info" of the
// activity ends with the id of this boss, behind a "|".
void rewardFinalBoss(Role& role, int32_t monster) {
    std::string info = runningOperationOf(role, ActivityVO::FinalBoss).s("info");
    if (!info.ends_with("|" + std::to_string(monster))) return;
    int32_t& kills = role.get<Goals>().of(ActivityVO::FinalBoss, 0);
    ++kills;
    if (kills > 1) return;
    Award award = awardFor(role, table("backstage_award_info")[ActivityVO::FinalBoss][0]);
    role.get<Bag>().reward(award.items, award.counts);
}

// Counts killed bosses for the two activities that ask for certain bosses. They also count a boss that another member
// of the player's team has killed.
const OnDeed killedWithTeam([](Role& role, Deed deed, int32_t monster, int32_t) {
    bool isKill = shared(deed) == Deed::Killed;  // by the player or his team
    if (!isKill || !table("robot")[monster].i("boss")) return;
    countFor(role, XinHuoDongGanS::QuanBossId, monster);
    countFor(role, XinHuoDongGanS::QuanBossXiYouId, monster);
});
// Counts a killed boss for the player and for the whole server, and tells the clients when a goal is reached.
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t count) {
    constexpr int32_t trophy = 210204113, levelsPerTrophy = 10;
    const Value& row = table("robot")[monster];
    if (deed != Deed::Killed || !row.i("boss")) return;
    role.get<Hunter>().kills += count;
    role.server.get<Hunt>().kills += count;
    if (isNewGoalReached(ownGoals(role), count)) role.send(operationsChanged, int32_t{ActivityVO::PlayerBoss});
    if (isNewGoalReached(sharedGoals(role), count))
        role.server.accounts.eachRole(
            [](Role& other) { other.send(operationsChanged, int32_t{ActivityVO::ServerBoss}); });
    rewardFirstKill(role, monster);
    rewardFinalBoss(role, monster);
    if (isActivityOn(role, XinHuoDongGanS::BossShouLieId))
        role.get<Bag>().give(trophy, 1 + row.i("lvl") / levelsPerTrophy);
});

}  // namespace bossactivities
