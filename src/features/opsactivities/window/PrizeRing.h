#pragma once
#include "screens/widgets/Basebox.h"
#include "screens/widgets/RunningLight.h"
#include "velm/Box.h"

// Prizes on a belt around the middle of a page. A light runs over it while the server draws one of them, until nobody
// looks any more.
class PrizeRing : public Box {
public:
    struct Shape {
        int columns, rows, width, height;
    };
    PrizeRing(Shape shape, RunningLight::Pace pace);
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
