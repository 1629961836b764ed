#pragma once
#include "screens/widgets/Basebox.h"
#include "screens/widgets/Needle.h"
#include "screens/widgets/Spin.h"
#include "velm/Box.h"

// A wheel of fortune with eight prizes. The needle turns until the server has drawn a prize, and then stops at it. See
// Spin for the functions that start and stop it.
class PrizeWheel : public Box {
public:
    PrizeWheel();
    const std::vector<Basebox*>& slots() const { return slots_; }
    void removedFromStage() override { spin.leave(); }

    Spin spin{then(&PrizeWheel::point)};

private:
    void point(double angle);

    std::vector<Basebox*> slots_;
    Image& frame_ = add<Image>();
    Needle& needle_ = add<Needle>();
};
