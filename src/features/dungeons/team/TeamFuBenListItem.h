#pragma once
#include "gamedata/Definitions.h"
#include "tuanduifuben_fubenlistUI.h"

// A team dungeon in a list: its name, and how strong one should be.
struct TeamFuBenListItem : tuanduifuben_fubenlistUI {
    void dataSource(int32_t id) {
        const Value& scene = table("scene")[id];
        if (scene.isNull()) return;
        lab_name.text(scene.s("name"));
        lab_lvl.fillIn(table("kf_battle")[id].s("fighting"));
    }
};
