#pragma once
#include "gamedata/Definitions.h"
#include "tuanduifuben_fubenlistUI.h"

// A team dungeon in a list, with its name and the combat power that a player should have.
struct TeamFuBenListItem : tuanduifuben_fubenlistUI {
    void dataSource(int32_t id) {
        const Value& scene = table("scene")[id];
        if (scene.isNull()) return;
        nameLabel.text(scene.s("name"));
        powerLabel.fillIn(table("kf_battle")[id].s("fighting"));
    }
};
