#pragma once
#include "gamedata/XinHuoDongGanS.h"
#include "net/Message.h"

struct ActivityAsk {
    int32_t onlyThese = 0;  // 0: all that run
    std::vector<int32_t> ids;

    template <class Stream> void body(Stream& s) {
        s(onlyThese);
        if (onlyThese) s(ids);
    }
};
struct ActivityList {
    int32_t addsTo = 0;  // 0: nothing else runs
    std::vector<XinHuoDong> activities;
    std::vector<XinHuoDong::Row> special;
};
inline constexpr Command<ActivityList(ActivityAsk)> listActivities{103501};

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
    std::string names;  // "first|text&&second"
    std::vector<int32_t> amounts;
};

// Who got what lately, by the activity.
struct ActivityRecord {
    std::string names;
    int32_t itemid = 0, itemnum = 0;
};
struct ActivityRecords {
    int32_t type = 0;
    std::vector<ActivityRecord> records;
};
// As the server has told last; none where it names no such activity.
std::vector<ActivityRecord> recordsOf(int32_t type);
