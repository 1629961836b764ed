#pragma once
#include "gamedata/XinHuoDongGanS.h"
#include "Role.h"

#include <map>

namespace demo {

// When a row of an activity can be taken, and what it costs. Activities run as the table "activity_info" says, and
// their rows stand in "other_activity"; the feature says in its own file what they ask for:
//   const OnActivity level(2003, [](Role& role, int32_t, const Value& row) { return ...; });
//   const OnActivity sale(3002, always, payIngots);
// A row can be taken as often as its limits say, and once without any.
struct OnActivity {
    using IsDue = bool (*)(Role& role, int32_t index, const Value& row);
    using Pay = void (*)(Role& role, int32_t index, const Value& row);  // throws Refused when it can't be paid
    using State = XinHuoDong (*)(Role& role);
    using Claim = void (*)(Role& role, int32_t index);
    using Rows = const Value& (*)(Role& role);
    using Count = int32_t (*)(Role& role, int32_t index);
    struct Rule {
        IsDue isDue = nullptr;
        Pay pay = nullptr;
        State state = nullptr;
        Claim claim = nullptr;
        bool isDaily = false;   // tomorrow all can be taken again
        Rows rows = nullptr;    // where they don't stand in "other_activity"
        Count count = nullptr;  // what the client is told of a row, in place of how often it was taken
    };
    OnActivity(int32_t id, IsDue isDue, Pay pay = nullptr) : OnActivity(id, Rule{.isDue = isDue, .pay = pay}) {}
    // One that is no list of rewards, such as a wheel or a shop: how it stands, and what claiming a row does.
    OnActivity(int32_t id, State state, Claim claim) : OnActivity(id, Rule{.state = state, .claim = claim}) {}
    OnActivity(int32_t id, const Rule& rule) { all()[id] = rule; }
    static std::map<int32_t, Rule>& all() {
        static std::map<int32_t, Rule> all;
        return all;
    }

    static bool always(Role&, int32_t, const Value&) { return true; }
    static bool never(Role&, int32_t, const Value&) { return false; }    // what it gives comes on other ways
    static void payIngots(Role& role, int32_t index, const Value& row);  // the first "consume_num"
    // Items that are handed in: "get_condition1", and "get_condition1_num" of each.
    static bool hasItems(Role& role, int32_t index, const Value& row);
    static void handIn(Role& role, int32_t index, const Value& row);
};

// A value that belongs to no single activity, by its number in XinHuoDongGanS::Special.
struct OnSpecial {
    using Get = int32_t (*)(Role& role);
    OnSpecial(int32_t key, Get get) { all()[key] = get; }
    static std::map<int32_t, Get>& all() {
        static std::map<int32_t, Get> all;
        return all;
    }
};

// Gives what a row brings to the player's class. Refused is thrown when there is no room for it.
void giveAward(Role& role, const Value& row);
// Takes ingots or items; Refused is thrown when they aren't there.
void payWith(Role& role, int32_t cid, int64_t count);

// Tells the player how an activity stands after something that it counts. Nothing happens when it doesn't run.
void tellActivity(Role& role, int32_t id);
void tellActivities(Role& role);  // all that run

// Whether it is on now, for this server.
bool isActivityOn(const Role& role, int32_t id);
// Keeps who got what, for all to read.
void record(Role& role, int32_t activity, int32_t cid, int32_t count);

// How often the player has taken a row.
int32_t takenOf(Role& role, int32_t activity, int32_t row);

}  // namespace demo
