#pragma once
#include "animations/GameClip2D.h"

class UILabel;
class zhukongUI;

// Life and mana in one globe: red on the left, blue on the right.
class Orb : public Owner {
public:
    explicit Orb(zhukongUI& panel);

private:
    struct Half {
        UILabel& label;
        std::shared_ptr<GameClip2D> liquid, surface;
        double share = -1;
    };
    void update();
    static void fill(Half& half, double share);

    Half life_, mana_;
};
