#pragma once
#include "gamedata/XinHuoDongGanS.h"
#include "net/Message.h"

// Asks for the state of all activities, or only of those with the given ids.
struct ActivityAsk {
    int32_t onlyThese = 0;  // 0: all activities
    std::vector<int32_t> ids;

    template <class Stream> void body(Stream& s) {
        s(onlyThese);
        if (onlyThese) s(ids);
    }
};
struct ActivityList {
    int32_t addsTo = 0;  // 0: the list is complete, so no other activity is running
    std::vector<XinHuoDong> activities;
    std::vector<XinHuoDong::Row> special;  // further numbers, see XinHuoDongGanS::Special
};
inline constexpr Command<ActivityList(ActivityAsk)> listActivities{103501};

// Claims the reward in a row of an activity.
struct ActivityClaim {
    int32_t hid = 0, row = 0;
};
struct ActivityClaimed {
    int32_t reserved = 0;
    XinHuoDong activity;
    std::vector<XinHuoDong::Row> special;
};
inline constexpr Command<ActivityClaimed(ActivityClaim)> claimActivity{103502};

struct ActivityRankingAsk {
    int32_t kind = 0, id = 0;
};
struct ActivityRanking {
    std::string names;             // "name|text&&name|text", by the rank
    std::vector<int32_t> amounts;  // the number that decides about the rank
};

// An item that a player has recently got in an activity.
struct ActivityRecord {
    std::string names;  // of the player
    int32_t itemid = 0, itemnum = 0;
};
struct ActivityRecords {
    int32_t type = 0;  // the activity's number; a type or an id
    std::vector<ActivityRecord> records;
};
// The records of an activity, from the last list of the server. Empty if the list doesn't have the activity.
std::vector<ActivityRecord> recordsOf(int32_t type);
