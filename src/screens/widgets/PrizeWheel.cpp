#include "screens/widgets/PrizeWheel.h"

#include <cmath>
#include <numbers>

PrizeWheel::PrizeWheel() {
    constexpr double radius = 170, side = 70;
    for (int slot = 0; slot < 8; ++slot) {
        double angle = slot * Spin::perSlot / 180 * std::numbers::pi;
        slots_.push_back(&add<Basebox>());
        slots_.back()->setPosition(radius * (1 + std::sin(angle)), radius * (1 - std::cos(angle)));
    }
    frame_.skin("png.comp.gezi_cloose_1");
    frame_.setSize(side + 8, side + 8);
    frame_.mouseEnabled = false;
    addChild(frame_);  // again, so that it lies above the prizes
    needle_.setPosition(radius + side / 2, radius + side / 2);
    addChild(needle_);
    point(0);
}

void PrizeWheel::point(double angle) {
    needle_.point(angle);
    const Basebox& slot = *slots_[static_cast<size_t>(std::lround(angle / Spin::perSlot)) % slots_.size()];
    frame_.setPosition(slot.x() - 4, slot.y() - 4);
}
