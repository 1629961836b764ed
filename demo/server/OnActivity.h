#pragma once
#include "base/Rows.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Role.h"

namespace demo {

// When a row of an activity can be taken, and what it costs. Activities run as the table "activity_info" says, and
// their rows stand in "other_activity"; the feature says in its own file what they ask for:
//   const OnActivity level(2003, [](Role& role, int32_t, const Value& row) { return ...; });
//   const OnActivity sale(3002, always, payIngots);
// A row can be taken as often as its limits say, and once without any. Its place is that among the rows of today.
struct ActivityRules {
    bool (*isDue)(const Role& role, int32_t place, const Value& row) = nullptr;
    void (*pay)(Role& role, int32_t place, const Value& row) = nullptr;  // throws Refused when it can't be paid
    XinHuoDong (*state)(Role& role) = nullptr;
    void (*claim)(Role& role, int32_t index) = nullptr;
    bool isDaily = false;                              // tomorrow all can be taken again
    bool isWeekly = false;                             // or behind each seventh day of the server
    const Value& (*rows)(const Role& role) = nullptr;  // where they don't stand in "other_activity"
    // What the client is told of a row, in place of how often it was taken.
    int32_t (*count)(const Role& role, int32_t place) = nullptr;
    void (*begin)(Role& role) = nullptr;  // where what it asks for is counted by days or weeks
    // It is there to be bought: to the client it isn't due, so no dot calls for it.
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
    // One that is no list of rewards, such as a wheel or a shop: how it stands, and what claiming a row does.
    OnActivity(int32_t id, decltype(ActivityRules::state) state, decltype(ActivityRules::claim) claim,
               std::source_location at = std::source_location::current())
        : Rows(id, {.state = state, .claim = claim}, at) {}

    static bool always(const Role&, int32_t, const Value&) { return true; }
    static bool never(const Role&, int32_t, const Value&) { return false; }  // what it gives comes on other ways
    static void payIngots(Role& role, int32_t place, const Value& row);      // the first "consume_num"
    static bool onlySold(const Value&) { return true; }
    // Items that are handed in: "get_condition1", and "get_condition1_num" of each.
    static bool hasItems(const Role& role, int32_t index, const Value& row);
    static void handIn(Role& role, int32_t place, const Value& row);
};

// A value that belongs to no single activity, by its number in XinHuoDongGanS::Special.
struct OnSpecial : Rows<OnSpecial, int32_t, int32_t (*)(Role& role)> {
    using Rows::Rows;
};

// What a row brings to somebody of his class and gender.
struct Award {
    std::vector<Value> items, counts;
};
Award awardFor(const Role& role, const Value& row);

// Tells the player how an activity stands after something that it counts. Nothing happens when it doesn't run.
void tellActivity(Role& role, int32_t id);
void tellActivities(Role& role);  // all that run
// Some things lie there for so many seconds: then he is shown others.
void tellActivitiesLater(Role& role, int32_t seconds);
// Whoever still wants one of the old ones gets none, but sees the others.
void checkStillThere(Role& role, int32_t until);

// Whether it is on now, for this server.
bool isActivityOn(const Role& role, int32_t id);
// Keeps who got what, for all to read.
void record(Role& role, int32_t activity, int32_t cid, int32_t count);

// Those of today, with the numbers by which the client claims them. A row by its place is null behind the last one.
XinHuoDongGanS::Rows rowsOf(const Role& role, int32_t activity);
Value activityRow(const Role& role, int32_t activity, int32_t place = 0);
// How often the player has taken the one at this place.
int32_t takenOf(const Role& role, int32_t activity, int32_t place);

}  // namespace demo
