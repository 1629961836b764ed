#pragma once
#include "features/opsactivities/window/messages.h"
#include "gamedata/Definitions.h"
#include "Role.h"
#include "Server.h"

namespace demo {

// What a character did for the activities that the operator runs, and what he got for it.
struct Effort {
    static constexpr const char* saved = "operations";
    int32_t claimsOf(int32_t id, int32_t row) const {
        auto found = claims.find(id * 100 + row);
        return found == claims.end() ? 0 : found->second;
    }
    void clear(int32_t id) {
        drawn[id].clear();
        laid[id].clear();
    }  // a board or a shop gets something new
    int32_t chargedInAll() const;
    int32_t daysWith(int32_t ingots) const;  // on which he bought so many or more

    int32_t kills = 0;
    std::map<int32_t, int32_t> claims;              // by the activity's id and the row
    std::map<int32_t, std::vector<int32_t>> drawn;  // what is gone of boards and shops
    std::map<int32_t, int32_t> freeDay;             // on which the free draw was taken
    std::map<int32_t, std::vector<int32_t>> laid;   // what lies there, by its place in the activity's row
    std::map<int32_t, int32_t> laidDay;
    int32_t spent = 0;
    std::map<int32_t, int32_t> charged;  // ingots that he bought, by day
};

inline const Value& operations() { return table("operations"); }
// Its row while it runs, or null.
const Value& runningOperation(const Role& role, int32_t id);
const Value& runningOperationOf(const Role& role, int32_t type);
// How far he is with its rewards; and all that his client shows of it, with its ranking, or what lies there for him.
ActivityVO rewardsOf(const Role& role, int32_t id, const Value& row);
ActivityVO activityOf(Role& role, int32_t id, const Value& row);

// Refused{} while no activity of this type runs.
void mustRun(const Role& role, int32_t type);

}  // namespace demo
