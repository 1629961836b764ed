#pragma once
#include "base/owner.h"

#include <deque>
#include <memory>

class GameClip2D;
class UILabel;
class zhukongUI;

// Experience, along the whole lower edge. It runs to each new state, and over the end when a level is reached.
class ExpBar : public Owner {
public:
    explicit ExpBar(zhukongUI& panel);
    void layOut(double left);

private:
    struct Gain {
        int64_t exp;
        bool isLevel;
    };
    void show();
    void playerexpchange(bool isLevel);
    void move(Gain gain);
    void arrived();
    void tell(int64_t exp);

    zhukongUI& panel_;
    UILabel& text_;
    std::shared_ptr<GameClip2D> growth_;
    std::deque<Gain> tweenExpArr_;
    Gain shown_{};
    bool isTweenState_ = false;
    bool isShengyu_ = false;  // a gain was left out because a level waited
};
