#pragma once
#include "base/Hook.h"
#include "base/order.h"
#include "screens/panels/room.h"
#include "screens/widgets/Countdown.h"
#include "script/session.h"

class Dialog;

// Where a fight is over, the player is led out, or on, when some seconds have passed. The window that tells him so
// comes when there is room for it, and only shows them: whatever becomes of it, he gets away. It closes when he goes,
// and when another end takes its place. What the fight has brought he picks up before he goes, and the window waits for
// that as long as it leaves him time to read it. Where it doesn't show the seconds, the large clock does.
class WayOut : public Owner {
public:
    static constexpr const char* over = "guanbi";  // how it closes the window

    WayOut();
    void open(Dialog& window, int seconds, Order way, UILabel* shown = nullptr, Turn turn = Turn::Result);
    void open(int seconds, Order way);  // where a panel beside the scene says the rest
    void take() { takeAnother(way_); }
    void takeAnother(Order way);
    void close();
    bool isOpen() const { return static_cast<bool>(way_); }

private:
    void begin(int seconds, Order way);
    void pickUp();
    void show();
    void showLeft(int64_t seconds);
    void ended();

    std::weak_ptr<Dialog> window_;
    Turn turn_{};
    UILabel* label_ = nullptr;  // in the window, for the seconds
    Order way_;
    Countdown left_{then(&WayOut::showLeft)};
};

// What the fight has brought: he picks it up, or a corpse lies there for him to dig in.
enum class Spoils : int8_t { None, There, Taken };
inline Hook<Spoils()> spoilsHere{"spoilsHere"};

// A window that leads out however it is closed.
template <class Layout> struct LeadsOut : Layout {
    void close(const std::string& type = {}) override {
        auto& way = session<WayOut>();
        if (type != WayOut::over && way.isOpen()) way.take();
        else Layout::close(type);
    }
};
