#pragma once
#include "base/owner.h"
#include "gamedata/AutoRouteVO.h"

class UIBase3D;

// The buttons of a panel that lead on, and out. Where nothing leads on, the way out stands alone.
class FloorButtons : public Owner {
public:
    FloorButtons(UIBase3D& panel, UIBase3D& on, UIBase3D& out);

    static constexpr int32_t farthest = 49;  // floors that a gate may lead on
    enum Guide { Last, First };              // where several wait
    // The player has come to another floor. What leads on is a gate to a higher one, or somebody who takes him there.
    void find(int32_t reach = farthest, Guide guide = Last);
    const std::optional<AutoRouteVO>& next() const { return next_; }

private:
    UIBase3D &panel_, &on_, &out_;
    const double outX_;
    std::optional<AutoRouteVO> next_;
};

// Who guards this floor, 0 when nobody does.
int32_t floorBoss();
