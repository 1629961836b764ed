#pragma once
#include "gamedata/Definitions.h"
#include "tongtianta_qiansan_listUI.h"
#include "velm/List.h"
#include "velm/UIClipText.h"

// Constants and functions for the pages of both towers: the usual tower and the cross-server tower.
constexpr int32_t nothingToSweep = -3403;
inline int32_t highestFloor() { return static_cast<int32_t>(table("tongguan").fields().size()); }  // of the first tower

struct TopClimber {
    int32_t index;  // the place, from 1 on
    std::string name;
};
// Shows the three best players.
void showTop(List& list, std::vector<TopClimber> climbers);

// Shows the combat power that a player should have for a floor, centred below its boss.
void showPower(const UIBase3D& boss, UIBase3D& caption, UIClipText& number, const std::string& power);
