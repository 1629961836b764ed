// The battle pass (战令): experience for daily tasks raises its level, and each level brings a reward. Players with a
// privilege get a second reward for each level.
#include "Pass.h"
#include "screens/texts.h"
#include "world/replication/messages.h"

#include "Bag.h"
#include "base/lists.h"
#include "features/goals/liveness/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Period.h"
#include "OnCommand.h"
#include "Server.h"

namespace demo {

namespace battlepass {

constexpr int32_t noReward = -2809, ingots = 1;
constexpr int32_t passExpChanged = 36;  // the message valuesChanged reports this kind of change

// The levels of the pass in the current season, from the lowest to the highest.
const Value& levels(const Role& role) { return Period::rows(table("fighting_exp"), role.server.day()); }

struct Pass {
    static constexpr const char* saved = "battlepass";
    int32_t season = -1;
    int64_t exp = 0;
    std::vector<int32_t> taken, takenSecond;  // the levels whose first or second reward was claimed
    int32_t bought = 0;                       // how often the player has bought levels
};

// Returns the player's pass. A new season begins with an empty one.
Pass& passOf(Role& role) {
    auto& pass = role.get<Pass>();
    int32_t season = (role.server.day() - 1) / Period::length(levels(role));
    if (pass.season != season) pass = {.season = season};
    return pass;
}

// True if the player gets the second rewards.
bool isUnlocked(const Role& role) { return role.record.tequanLvl > 0; }

void tellExp(Role& role) {
    role.send(valuesChanged, role.record.id, passExpChanged, int32_t{0}, int32_t{0}, int32_t{isUnlocked(role)},
              passOf(role).exp);
}

const OnCommand state(askBattlePass, [](Role& role) {
    const Pass& pass = passOf(role);
    return PassState{pass.exp, isUnlocked(role), pass.taken, pass.takenSecond, pass.bought};
});

// The first and the second reward for a level of the pass: items, and how many of each.
struct LevelRewards {
    explicit LevelRewards(const Value& row)
        : items(row["brave_award_item"]),
          counts(row["brave_award_item_num"]),
          secondItems(row["legend_award_item"]),
          secondCounts(row["legend_award_item_num"]) {}
    const Value &items, &counts, &secondItems, &secondCounts;
};

// Claims the reward of one level, or the rewards of all levels that the player has reached. Rewards for which the bag
// has no room stay claimable.
const OnCommand claim(claimFromPass, [](Role& role, const PassClaim& claim) {
    Pass& pass = passOf(role);
    bool isAnyClaimed = false, isBagFull = false;
    auto claimReward = [&](std::vector<int32_t>& taken, int32_t level, const Value& items, const Value& counts) {
        if (has(taken, level)) return;
        if (!role.get<Bag>().hasRoomFor(items, counts)) {
            isBagFull = true;
            return;
        }
        role.get<Bag>().claim(taken, level, items, counts);
        isAnyClaimed = true;
    };
    for (int32_t level = 0; level < Period::reached(levels(role), pass.exp); ++level) {
        bool isWanted = claim.type == PassClaim::All || (claim.type == PassClaim::Row && claim.level == level);
        if (!isWanted) continue;
        LevelRewards rewards(levels(role)[level]);
        claimReward(pass.taken, level, rewards.items, rewards.counts);
        if (isUnlocked(role)) claimReward(pass.takenSecond, level, rewards.secondItems, rewards.secondCounts);
    }
    if (!isAnyClaimed) throw Refused{isBagFull ? Texts::bagFull : noReward};
});

void listDue(const Role& role, DueList& due) {
    constexpr int32_t secondReward = 1000;  // is added to the level, so that each reward has its own number
    const auto& pass = role.get<Pass>();
    for (int32_t level = 0; level < Period::reached(levels(role), pass.exp); ++level) {
        LevelRewards rewards(levels(role)[level]);
        if (!has(pass.taken, level)) due.add(level, pass.season, rewards.items, rewards.counts);
        if (isUnlocked(role) && !has(pass.takenSecond, level))
            due.add(level + secondReward, pass.season, rewards.secondItems, rewards.secondCounts);
    }
}
const OnDue awards("战令", {.list = listDue, .begin = [](Role& role) { passOf(role); }});

// Buys some levels of the pass. The pass gets the experience that lies between its present level and the new one, and
// keeps what it has beyond its present level.
const OnCommand buy(buyBattlePass, [](Role& role) {
    Pass& pass = passOf(role);
    const Value& rows = levels(role);
    int32_t level = Period::reached(rows, pass.exp), highestLevel = static_cast<int32_t>(rows.size());
    if (level >= highestLevel) throw Refused{noReward};
    const Value& row = rows[level];
    role.get<Bag>().spend(ingots, Period::price(row["buygold"], pass.bought));
    ++pass.bought;
    int32_t newLevel = std::min(level + row.i("buylvl"), highestLevel);
    auto expAt = [&](int32_t reachedLevel) { return reachedLevel ? rows[reachedLevel - 1].i("exp") : 0; };
    pass.exp += expAt(newLevel) - expAt(level);
    tellExp(role);
});

}  // namespace battlepass

void gainPassExp(Role& role, int32_t gain) {
    battlepass::passOf(role).exp += gain;
    battlepass::tellExp(role);
}

}  // namespace demo
