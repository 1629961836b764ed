#pragma once
#include "base/order.h"
#include "screens/widgets/Countdown.h"

class Dialog;

// Where a fight is over, the player is led out, or on, when some seconds have passed. The window that tells him so only
// shows them: whatever becomes of it, he gets away. It closes when he goes, and when another end takes its place.
class WayOut : public Owner {
public:
    static constexpr const char* over = "guanbi";  // how it closes the window

    WayOut();
    void open(Dialog& window, int seconds, Order way, UILabel* shown = nullptr);
    void take() { takeAnother(std::exchange(way_, {})); }
    void takeAnother(const Order& way);
    void close();
    bool isOpen() const { return static_cast<bool>(way_); }

private:
    void showLeft(int64_t seconds);

    std::weak_ptr<Dialog> window_;
    UILabel* label_ = nullptr;  // in the window, for the seconds
    Order way_;
    Countdown left_{then(&WayOut::showLeft)};
};
