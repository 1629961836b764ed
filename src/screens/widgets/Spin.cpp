/*
 * Turns an angle frame by frame and reports each new value through point(). run() starts the frame
 * loop, which keeps turning after the order until stopOn() replaces it with a tween.
 */
#include "screens/widgets/Spin.h"

#include "velm/Tween.h"

#include <cmath>

static constexpr double perFrame = 20, fullTurn = 360;  // degrees
static constexpr int asksAt = 100;                      // the frame in which the order for the draw is sent

void Spin::run(Order ask) {
    ask_ = std::move(ask);
    frames_ = 0;
    isRunning_ = true;
    doFrameLoop(1, &Spin::turn);
}

void Spin::turn() {
    // Frame 100 only sends the order; the 99 frames before it have turned the needle by 1980
    // degrees.
    if (++frames_ == asksAt) return ask_();
    point(angle_ + perFrame);
}

void Spin::stopOn(int slot, Callback done) {
    clearTimer(&Spin::turn);
    done_ = std::move(done);
    // Marks the order as sent, so that leave() doesn't send it during the tween.
    frames_ = asksAt;
    isRunning_ = true;
    // Whole turns are dropped and one is added to the target, so the needle always moves forward:
    // from 1980 to slot 2 it runs from 180 to 450.
    Tween::count(std::fmod(angle_, fullTurn), slot * perSlot + fullTurn, 1, then(&Spin::point), then([this] {
                     isRunning_ = false;
                     done_();
                 }),
                 Ease::circOut);
}

void Spin::jumpTo(int slot) {
    halt();
    point(slot * perSlot);
}

void Spin::halt() {
    clearTimer(&Spin::turn);
    isRunning_ = false;
}

void Spin::leave() {
    if (isRunning_ && frames_ < asksAt) ask_();
    halt();
}

void Spin::point(double angle) {
    angle_ = angle;
    turned_(angle);
}
