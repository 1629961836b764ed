#pragma once
#include "base/owner.h"
#include "gamedata/Definitions.h"

#include <cstdint>

struct TowerState {
    int32_t dangguan = 0, maxGuan = 0, jointime = 0, guaiwu = 0, saodang = 0;
};

// The tower that the player climbs alone. The floor that he is on, or will enter next, is `dangguan` of MapData.
struct Tower : Owner {
    static const Value& rowOf(int32_t floor) { return table("tongguan")[floor]; }

    int32_t maxGuan = 0;           // the highest floor that he has cleared
    int32_t jointime = 0;          // when he entered this one, in seconds of the server
    int32_t guaiwu = 0;            // monsters on it
    int32_t saodang = 0;           // how often he has swept it today
    std::vector<int32_t> arrkeji;  // technologies that he has activated, for scripts
};
