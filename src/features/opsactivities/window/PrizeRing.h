#pragma once
#include "screens/widgets/Basebox.h"
#include "screens/widgets/RunningLight.h"
#include "velm/Box.h"

// Prizes in a ring. A light runs around it while the server draws one of them, until nobody looks any more.
class PrizeRing : public Box {
public:
    PrizeRing(int columns, int rows, RunningLight::Pace pace);
    const std::vector<Basebox*>& cells() const { return cells_; }
    // It was won before, and the light passes over it.
    void tick(size_t cell, bool on);
    void removedFromStage() override;

private:
    std::vector<Basebox*> cells_;
    Image& frame_ = add<Image>();

public:
    RunningLight light;
};
