#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct TeamMember {  // 800201 lists them, the leader first; 800206 brings one more
    int64_t id;
    std::string nickname;
    int32_t lvl, gender, faction;
    int64_t hp, maxhp;
    int32_t trangeLvl, zhandou;  // rebirths and combat power
    int32_t sceneId;
    int16_t px, py;
};
struct TeamAims {  // 100501, 100520, 500501, 800209: what the team is for, and the combat power that it asks for
    int32_t ptype, zhandou;
};
struct TeamLeft {  // 800205
    int32_t reserved;
    int64_t id, leader;
};
struct NearTeam {  // 500521
    int64_t id;    // of its leader
    int32_t pnums, ptype, zhandou;
};
struct TeamApplicant {  // 500510
    int64_t id;
    std::string name;
    int32_t lvl, faction, scene;
};
