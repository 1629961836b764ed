#pragma once
#include "base/owner.h"

// Carries out a step for the player when he hasn't touched the screen for some time, such as handing in a task. Any
// touch cancels the step. While the game is in the background, the time begins again.
//   ByItself handsIn_{then(&NpcView::handIn)};
//   handsIn_.in(4000);
// The step can't spend money of the player, except with `mayPay`. In that case the window has to show the price.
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
