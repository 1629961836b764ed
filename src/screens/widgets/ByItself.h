#pragma once
#include "base/owner.h"

// What the game does for a player who was led here and only looks. It costs him nothing, any touch of his keeps it from
// happening, and it waits while the game is in the background:
//   ByItself handsIn_{then(&NpcView::handIn)};
//   handsIn_.in(4000);
// With `mayPay` the step may cost money. The price must stand where the player looks.
class ByItself : public Owner {
public:
    explicit ByItself(Callback step, bool mayPay = false) : step_(std::move(step)), mayPay_(mayPay) {}

    void in(int milliseconds);
    void stop();

private:
    void take();

    const Callback step_;
    const bool mayPay_;
    int milliseconds_ = 0;
};
