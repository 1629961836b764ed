#pragma once
#include "base/clock.h"
#include "velm/UIMouseMgr.h"

// A window that one only looks at: a tap closes it, wherever it is, and a finger that moves or stays scrolls.
//   struct SetTip : Glance<taozhuangUI> { ... };
template <class Layout> class Glance : public Layout {
public:
    void show() override {
        this->closeOther = false;
        Layout::show();
        UIMouseMgr::stage.add(UIEvent::mouseDown, this->then(&Glance::pressed));
        UIMouseMgr::stage.add(UIEvent::mouseUp, this->then(&Glance::released));
    }
    void close(const std::string& type = {}) override {
        if (!this->isPopup()) return;
        UIMouseMgr::stage.remove(UIEvent::mouseDown, this->then(&Glance::pressed));
        UIMouseMgr::stage.remove(UIEvent::mouseUp, this->then(&Glance::released));
        Layout::close(type);
    }

private:
    void pressed(const UIMouseEvent& event) { pressed_ = CacheTimer::time, place_ = event.place; }
    void released(const UIMouseEvent& event) {
        constexpr double longest = 150, farthest = 10;  // milliseconds and pixels of a tap
        double moved = std::hypot(event.place.x - place_.x, event.place.y - place_.y);
        if (CacheTimer::time - pressed_ < longest && moved <= farthest) close();
    }

    double pressed_ = 0;
    DevicePoint place_;
};
