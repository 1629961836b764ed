#pragma once
#include "base/owner.h"

class UIBase3D;

// Repeats an action that the player has started, such as an automatic training, although each step costs something. It
// ends as soon as the player can't stop it any more: when the stop button is covered, its window is closed, or the game
// is in the background.
//   Steps training_{btn_zidong, then(&TierView::step), then(&TierView::refused)};
class Steps : public Owner {
public:
    // `stops` is the button with which the player can stop the action. `over` is called in place of the next step when
    // he can't tap that button any more.
    Steps(const UIBase3D& stops, Callback step, Callback over)
        : stops_(stops), step_(std::move(step)), over_(std::move(over)) {}

    void in(int milliseconds) { doOnce(milliseconds, &Steps::take); }  // carries out the next step after this time
    void stop() { clearTimer(&Steps::take); }

private:
    void take();

    const UIBase3D& stops_;
    const Callback step_, over_;
};
