#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct TeamMember {  // 800201 lists them, the leader first; 800206 brings one more
    int64_t id = 0;
    std::string nickname;
    int32_t lvl = 0, gender = 0, faction = 0;
    int64_t hp = 0, maxhp = 0;
    int32_t trangeLvl = 0, zhandou = 0;  // rebirths and combat power
    int32_t sceneId = 0;
    int16_t px = 0, py = 0;
};
struct TeamAims {  // 100501, 100520, 500501, 800209: what the team is for, and the combat power that it asks for
    int32_t ptype = 0, zhandou = 0;
};
struct TeamLeft {  // 800205
    int32_t reserved = 0;
    int64_t id = 0, leader = 0;
};
struct NearTeam {    // 500521
    int64_t id = 0;  // of its leader
    int32_t pnums = 0, ptype = 0, zhandou = 0;
};
struct TeamApplicant {  // 500510
    int64_t id = 0;
    std::string name;
    int32_t lvl = 0, faction = 0, secen = 0;
};
