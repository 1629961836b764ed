#pragma once
#include "base/Rows.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Role.h"

namespace demo {

// The rules of an activity with rewards (活动). The table "activity_info" says when an activity runs, and
// "other_activity" has its rewards, one in each row. The feature registers in its own file when a reward can be claimed
// and what it costs:
//   const OnActivity level(2003, [](Role& role, int32_t, const Value& row) { return ...; });
//   const OnActivity sale(3002, always, payIngots);
// The row says how often its reward can be claimed. Without such a limit this is once. `place` is the index of the row
// among the rows of today.
struct ActivityRules {
    // Whether the player has done what the reward asks for.
    bool (*isDue)(const Role& role, int32_t place, const Value& row) = nullptr;
    // Takes the price of the reward. Throws Refused{} if the player can't pay it.
    void (*pay)(Role& role, int32_t place, const Value& row) = nullptr;
    // For activities that aren't a list of rewards: what the client shows, and what happens when the player claims.
    XinHuoDong (*state)(Role& role) = nullptr;
    void (*claim)(Role& role, int32_t index) = nullptr;
    bool isDaily = false;   // all rewards can be claimed again each day
    bool isWeekly = false;  // all rewards can be claimed again after each seventh day of the server
    // Returns the rows of an activity that has them in another table.
    const Value& (*rows)(const Role& role) = nullptr;
    // The number that the client shows in a row. By default this is how often the reward was claimed.
    int32_t (*count)(const Role& role, int32_t place) = nullptr;
    // Resets what the activity counts by days or weeks. It is called before `isDue`.
    void (*begin)(Role& role) = nullptr;
    // Whether the row is an offer to buy something. The client doesn't announce it with a red dot.
    bool (*isForSale)(const Value& row) = nullptr;
};
struct OnActivity : Rows<OnActivity, int32_t, ActivityRules> {
    using Rows::Rows;
    using IsDue = decltype(ActivityRules::isDue);
    using Pay = decltype(ActivityRules::pay);
    OnActivity(int32_t id, IsDue isDue, std::source_location at = std::source_location::current())
        : Rows(id, {.isDue = isDue}, at) {}
    OnActivity(int32_t id, IsDue isDue, Pay pay, std::source_location at = std::source_location::current())
        : Rows(id, {.isDue = isDue, .pay = pay}, at) {}
    // For an activity that isn't a list of rewards, such as a lottery or a shop.
    OnActivity(int32_t id, decltype(ActivityRules::state) state, decltype(ActivityRules::claim) claim,
               std::source_location at = std::source_location::current())
        : Rows(id, {.state = state, .claim = claim}, at) {}

    // Functions for `isDue`, `pay` and `isForSale`.
    static bool always(const Role&, int32_t, const Value&) { return true; }
    static bool never(const Role&, int32_t, const Value&) { return false; }  // the rewards are given in another way
    static void payIngots(Role& role, int32_t place, const Value& row);  // takes the ingots of the column "consume_num"
    static bool onlySold(const Value&) { return true; }
    // For rewards that are exchanged for items. The column "get_condition1" lists the items, and "get_condition1_num"
    // how many of each are needed.
    static bool hasItems(const Role& role, int32_t index, const Value& row);
    static void handIn(Role& role, int32_t place, const Value& row);
};

// Further values that the client gets with the list of activities. The key is one of XinHuoDongGanS::Special.
struct OnSpecial : Rows<OnSpecial, int32_t, int32_t (*)(Role& role)> {
    using Rows::Rows;
};

// The items of a reward for the player's class and gender. `counts` has the same order.
struct Award {
    std::vector<Value> items, counts;
};
Award awardFor(const Role& role, const Value& row);

// Sends the present state of an activity to the player, after something has happened that it counts. If it isn't
// running, nothing is sent.
void tellActivity(Role& role, int32_t id);
void tellActivities(Role& role);  // the same for all running activities
// Sends all activities again after some seconds, when an offer with a time limit is replaced by the next one.
void tellActivitiesLater(Role& role, int32_t seconds);
// Throws Refused{} and sends the new offers if the offers that ended at the second `until` are over. So a player can't
// buy something else than he has seen.
void checkStillThere(Role& role, int32_t until);

// Whether the activity is running now on this server.
bool isActivityOn(const Role& role, int32_t id);
// Adds a line to the list that tells all players who has got which item in the activity.
void record(Role& role, int32_t activity, int32_t cid, int32_t count);

// The rows of today, with the numbers by which the client claims their rewards.
XinHuoDongGanS::Rows rowsOf(const Role& role, int32_t activity);
// Today's row of an activity at this place. Null if it has fewer rows.
Value activityRow(const Role& role, int32_t activity, int32_t place = 0);
// How often the player has claimed the reward at this place.
int32_t takenOf(const Role& role, int32_t activity, int32_t place);

}  // namespace demo
