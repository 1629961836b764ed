#pragma once
#include "features/opsactivities/window/messages.h"
#include "gamedata/Definitions.h"
#include "Role.h"
#include "Server.h"

namespace demo {

// The progress of a character in the activities that the operator of the game runs (运营活动), and the rewards that he
// has claimed there.
struct Effort {
    static constexpr const char* saved = "operations";
    // Returns how often the character has claimed the reward in this row of the activity.
    int32_t claimsOf(int32_t id, int32_t row) const {
        auto found = claims.find(id * 100 + row);
        return found == claims.end() ? 0 : found->second;
    }
    // Removes all prizes or offers of an activity, before it gets new ones.
    void clear(int32_t id) {
        drawn[id].clear();
        laid[id].clear();
    }
    int32_t chargedInAll() const;            // all ingots that he has bought with real money
    int32_t daysWith(int32_t ingots) const;  // on how many days he has bought at least so many

    int32_t kills = 0;
    // Counts how often the character has claimed each reward. The key is the activity's id * 100 + the row.
    std::map<int32_t, int32_t> claims;
    // The prizes that he has drawn, or the offers that he has bought, by the id of the activity.
    std::map<int32_t, std::vector<int32_t>> drawn;
    std::map<int32_t, int32_t> freeDay;  // by the activity: the day of his last free draw
    // The present prizes or offers of each activity, as indexes in its row.
    std::map<int32_t, std::vector<int32_t>> laid;
    std::map<int32_t, int32_t> laidDay;  // by the activity: the day on which he got these prizes or offers
    int32_t spent = 0;
    std::map<int32_t, int32_t> charged;  // ingots that he has bought with real money, by the day
};

inline const Value& operations() { return table("operations"); }
// The row of an activity, by its id or by its type. Null if it isn't running.
const Value& runningOperation(const Role& role, int32_t id);
const Value& runningOperationOf(const Role& role, int32_t type);
// The state of the activity's rewards for this player. activityOf() adds the rest of what his client shows, such as the
// ranking or the present offers.
ActivityVO rewardsOf(const Role& role, int32_t id, const Value& row);
ActivityVO activityOf(Role& role, int32_t id, const Value& row);

// Throws Refused{} if no activity of this type is running.
void mustRun(const Role& role, int32_t type);

}  // namespace demo
