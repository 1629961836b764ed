#pragma once
#include "base/Hook.h"
#include "base/order.h"
#include "net/BaseControl.h"
#include "screens/panels/room.h"
#include "screens/widgets/Countdown.h"
#include "script/session.h"

class Dialog;
class UILabel;

// Where a fight is over, the player is led out, or on. First he picks up what it has brought. Then the window comes
// that tells him how it has ended, when there is room for it, and he has some seconds to read it. It only shows them:
// whatever becomes of it, he gets away. It closes when he goes, and when another end takes its place. When the server
// doesn't let him go, all that begins anew.
class WayOut : public BaseControl {
public:
    static constexpr const char* over = "guanbi";  // how it closes the window

    WayOut();
    // The label shows the seconds. While the window isn't there, the large clock does.
    void open(Dialog& window, int seconds, Order way, UILabel& shown, Turn turn = Turn::Result);
    void open(int seconds, Order way, UILabel& shown);  // where a panel beside the scene says the rest
    void leave(Order way, UILabel& shown);              // his time is over: the seconds are for who isn't let go
    void take() { takeAnother(way_); }
    void takeAnother(Order way);
    void close();
    bool isOpen() const { return static_cast<bool>(way_); }  // until he has gone

private:
    enum State : int8_t { PicksUp, Reads, Goes };

    void begin(int seconds, Order way, UILabel& shown);
    void begin();
    void pickUp();
    void watch();
    bool hasToPickUp() const;
    void count();
    void show();
    void showLeft(int64_t seconds);
    void ended();
    void hide();

    State state_ = PicksUp;
    std::weak_ptr<Dialog> window_;
    std::weak_ptr<UILabel> label_;
    Turn turn_{};
    Order way_;
    int seconds_ = 0;
    double since_ = 0;  // by the frame clock
    Countdown left_{then(&WayOut::showLeft)};
};

// There is something that he picks up, or digs for.
inline Hook<bool()> hasSpoils{"hasSpoils"};

// A window that leads out however it is closed.
template <class Layout> struct LeadsOut : Layout {
    void close(const std::string& type = {}) override {
        auto& way = session<WayOut>();
        if (type != WayOut::over && way.isOpen()) way.take();
        else Layout::close(type);
    }
};
