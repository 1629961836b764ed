#pragma once
#include "base/clock.h"
#include "velm/UIMouseMgr.h"

// A window that one only looks at: a short touch closes it, wherever it is, and a longer one scrolls.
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
    void pressed(const UIMouseEvent&) { pressed_ = CacheTimer::time; }
    void released(const UIMouseEvent&) {
        constexpr double shortest = 150;  // milliseconds of a drag
        if (CacheTimer::time - pressed_ < shortest) close();
    }

    double pressed_ = 0;
};
