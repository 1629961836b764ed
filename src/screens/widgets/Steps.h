#pragma once
#include "base/owner.h"

class UIBase3D;

// What he has set going and goes on by itself, though each step costs something. It ends as soon as he can't stop it
// any more: something lies over what stops it, its window is closed, or the game is put away.
//   Steps training_{btn_zidong, then(&TierView::step), then(&TierView::refused)};
class Steps : public Owner {
public:
    Steps(const UIBase3D& stops, Callback step, Callback over)
        : stops_(stops), step_(std::move(step)), over_(std::move(over)) {}

    void in(int milliseconds) { doOnce(milliseconds, &Steps::take); }  // the next one
    void stop() { clearTimer(&Steps::take); }

private:
    void take();

    const UIBase3D& stops_;
    const Callback step_, over_;
};
