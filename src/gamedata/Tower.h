#pragma once
#include "base/owner.h"
#include "gamedata/Definitions.h"

#include <cstdint>

// The player's progress in the tower, as the server sends it. `dangguan` is the floor on which he is. The other fields
// have the same meaning as in the struct Tower.
struct TowerState {
    int32_t dangguan = 0, maxGuan = 0, jointime = 0, guaiwu = 0, saodang = 0;
};

// The player's progress in the tower that he climbs alone. The floor on which he is, or which he enters next, is
// `dangguan` of MapData.
struct Tower : Owner {
    static const Value& rowOf(int32_t floor) { return table("tongguan")[floor]; }

    int32_t maxGuan = 0;           // the highest floor that he has finished
    int32_t jointime = 0;          // when he entered the present floor, in seconds of the server's time
    int32_t guaiwu = 0;            // the number of monsters on this floor
    int32_t saodang = 0;           // how often he has swept the tower today (got its rewards without a fight)
    std::vector<int32_t> arrkeji;  // the technologies that he has activated. For scripts
};
