#pragma once
#include "base/Hook.h"
#include "base/order.h"
#include "net/BaseControl.h"
#include "screens/panels/room.h"
#include "screens/widgets/Countdown.h"
#include "script/session.h"

class Dialog;
class UILabel;

// Takes the player out of a battle or a dungeon when the fight there is over, or on to the next floor. First his
// character picks up the items. Then the window with the result is shown, with a countdown of some seconds. At its end
// the player leaves, even if the window was closed or never had room on the screen. If the server refuses to let him
// go, all this begins anew.
class WayOut : public BaseControl {
public:
    // The argument with which this class closes the result window. Other ways to close it mean that the player wants to
    // leave now.
    static constexpr const char* over = "guanbi";

    WayOut();
    // Begins to take the player out of a battle or dungeon with a result window. `way` is the order that takes him out,
    // and `shown` the label in the window that shows the countdown. While the window isn't shown, the large clock shows
    // the countdown.
    void open(Dialog& window, int seconds, Order way, UILabel& shown, Turn turn = Turn::Result);
    // Begins to take the player out of a battle or dungeon without a result window. The label `shown`, which shows the
    // countdown, is a part of a panel beside the scene.
    void open(int seconds, Order way, UILabel& shown);
    // Takes the player out at once, because his time is over. If the server refuses, he tries again after some seconds.
    void leave(Order way, UILabel& shown);
    void take() { takeAnother(way_); }                       // the player leaves now
    void takeAnother(Order way);                             // he leaves now by another order
    void close();                                            // he stays, or has left
    bool isOpen() const { return static_cast<bool>(way_); }  // the fight is over, and he is still here

private:
    enum State : int8_t { PicksUp, Reads, Goes };

    void hasGone();
    void wasRefused();
    void begin(int seconds, Order way, UILabel& shown);
    void begin();
    void pickUp();
    void watchPickingUp();
    bool hasToPickUp() const;
    void startCountdown();
    void showWindow();
    void showLeft(int64_t seconds);
    void countdownEnded();
    void hide();

    State state_ = PicksUp;
    std::weak_ptr<Dialog> window_;
    std::weak_ptr<UILabel> label_;
    Turn turn_{};
    Order way_;
    int seconds_ = 0;
    double since_ = 0;  // when the fight was over, in milliseconds of CacheTimer::time
    Countdown countdown_{then(&WayOut::showLeft)};
};

// Whether there are items that the player's character would pick up, or a corpse that he would search.
inline Hook<bool()> hasSpoils{"hasSpoils"};

// The base class of a result window. However the player closes it, he leaves the battle.
template <class Layout> struct LeadsOut : Layout {
    void close(const std::string& type = {}) override {
        auto& way = session<WayOut>();
        if (type != WayOut::over && way.isOpen()) way.take();
        else Layout::close(type);
    }
};
