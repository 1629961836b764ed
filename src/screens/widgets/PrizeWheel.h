#pragma once
#include "screens/widgets/Basebox.h"
#include "screens/widgets/Needle.h"
#include "screens/widgets/Spin.h"
#include "velm/Box.h"

// Eight prizes in a circle. A needle turns until the server has drawn one, and then comes to rest on it, or until
// nobody looks any more.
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
