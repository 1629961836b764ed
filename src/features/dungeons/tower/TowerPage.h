#pragma once
#include "gamedata/Definitions.h"
#include "tongtianta_qiansan_listUI.h"
#include "velm/List.h"
#include "velm/UIClipText.h"

// What the pages of both towers have.
constexpr int32_t nothingToSweep = -3403;
inline int32_t highestFloor() { return static_cast<int32_t>(table("tongguan").fields().size()); }  // of this server's

// The best three.
struct TopClimber {
    int32_t index;
    std::string name;
};
void showTop(List& list, std::vector<TopClimber> all);

// The power that a floor asks for, below its boss.
void showPower(const UIBase3D& boss, UIBase3D& caption, UIClipText& number, const std::string& power);
