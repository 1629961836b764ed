#pragma once
#include "screens/widgets/TapAway.h"

#include <optional>

// A window that one only looks at: a tap closes it, wherever it is, and a finger that moves scrolls.
//   struct SetTip : Glance<taozhuangUI> { ... };
template <class Layout> class Glance : public Layout {
public:
    void show() override {
        this->closeOther = false;
        takeTapsBeside(*this);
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
    void pressed(const UIMouseEvent& event) {
        if (UIMouseMgr::isTap(event.touchPointID)) pressed_ = event.place;
    }
    // The touch that has opened it was pressed before.
    void released(const UIMouseEvent& event) {
        constexpr double farthest = 10;  // pixels of a tap
        auto from = std::exchange(pressed_, {});
        if (from && std::hypot(event.place.x - from->x, event.place.y - from->y) <= farthest) close();
    }

    std::optional<DevicePoint> pressed_;
};
