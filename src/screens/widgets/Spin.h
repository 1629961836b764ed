#pragma once
#include "velm/LaterOrder.h"

// Computes how the needle of a wheel with eight prizes turns. The owner draws the needle: its callback gets the angle
// in degrees, clockwise from the first prize.
//   Spin spin{then(&ZhuanPanView::point)};
// run() turns the needle and then sends the order for the draw. When the server has answered, stopOn() lets the needle
// slow down and stop at the prize.
class Spin : public Owner {
public:
    static constexpr double perSlot = 45;  // degrees between two prizes

    explicit Spin(Callback turned) : turned_(std::move(turned)) {}
    void run(Order ask);
    void stopOn(int slot, Callback done);
    void jumpTo(int slot);
    void halt();
    void leave();  // call this when the wheel leaves the screen: an order that hasn't been sent yet is sent now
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
