#include "screens/widgets/PrizeWheel.h"

#include <cmath>
#include <numbers>

// Places the slots for the eight prizes in a circle. The first one is at the top, and the others follow clockwise.
PrizeWheel::PrizeWheel() {
    constexpr double radius = 170, slotSize = 70;
    constexpr int prizes = 8;
    for (int i = 0; i < prizes; ++i) {
        double angle = i * Spin::perSlot / 180 * std::numbers::pi;
        Basebox& slot = add<Basebox>();
        slot.setPosition(radius * (1 + std::sin(angle)), radius * (1 - std::cos(angle)));
        slots_.push_back(&slot);
    }
    frame_.skin("png.comp.gezi_cloose_1");
    frame_.setSize(slotSize + 8, slotSize + 8);
    frame_.mouseEnabled = false;
    addChild(frame_);                                                   // again, so that it lies above the prizes
    needle_.setPosition(radius + slotSize / 2, radius + slotSize / 2);  // the middle of the wheel
    addChild(needle_);
    point(0);
}

void PrizeWheel::point(double angle) {
    needle_.point(angle);
    const Basebox& slot = *slots_[static_cast<size_t>(std::lround(angle / Spin::perSlot)) % slots_.size()];
    frame_.setPosition(slot.x() - 4, slot.y() - 4);
}
