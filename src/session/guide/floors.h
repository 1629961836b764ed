#pragma once
#include "base/owner.h"
#include "gamedata/AutoRouteVO.h"

class UIBase3D;

// The two buttons of a guide panel that lead to the next floor and out of the dungeon. If there is no next floor, only
// the way out is shown, in the middle.
class FloorButtons : public Owner {
public:
    FloorButtons(UIBase3D& panel, UIBase3D& on, UIBase3D& out);

    static constexpr int32_t farthest = 49;  // a gate can lead at most so many floors up
    // Which NPC the button leads to if several can take the player to another floor.
    enum Guide { Last, First };
    // Called when the player has entered a floor: finds the gate to a higher floor, at most `reach` floors up, or else
    // an NPC who takes the player there.
    void find(int32_t reach = farthest, Guide guide = Last);
    // The way to that gate or NPC; empty when there is none.
    const std::optional<AutoRouteVO>& next() const { return next_; }

private:
    UIBase3D &panel_, &on_, &out_;
    const double outX_;  // where the layout has the button that leads out
    std::optional<AutoRouteVO> next_;
};

// The boss that guards this floor, by its row; 0 when there is none.
int32_t floorBoss();
