#pragma once
#include "velm/UIBase3D.h"

class Effect;
class Image;

// Comes up under the finger that holds the charge, and turns it to where the finger goes. When the finger is lifted it
// tells by "skill_yeman" where to charge: 1 to 8.
class AimPad : public UIBase3D {
public:
    AimPad();
    void bengin(const UIMouseEvent& event);

private:
    void move(const UIMouseEvent& event);
    void release(const UIMouseEvent& event);
    void turn(int direction);

    Image &ground_, &knob_;
    std::shared_ptr<Effect> fangxiang_;  // the arrow at the player's feet
    int finger_ = -1, isdir_ = 1;
    double pressedAt_ = 0;
};
