#pragma once
#include "velm/LaterOrder.h"

// A wheel of eight prizes. It turns until the server has drawn one, and then comes to rest on it. The owner draws the
// needle: it hears the angle in degrees, clockwise from the first prize.
//   Spin spin{then(&ZhuanPanView::point)};
class Spin : public Owner {
public:
    static constexpr double perSlot = 45;

    explicit Spin(Callback turned) : turned_(std::move(turned)) {}
    void run(Order ask);
    void stopOn(int slot, Callback done);
    void jumpTo(int slot);
    void halt();
    void leave();  // nobody looks any more: what was begun is asked for at once
    bool isRunning() const { return isRunning_; }

private:
    void turn();
    void point(double angle);

    LaterOrder ask_;
    Callback turned_, done_;
    double angle_ = 0;
    int frames_ = 0;
    bool isRunning_ = false;
};
