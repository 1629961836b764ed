#pragma once
#include "screens/widgets/TapAway.h"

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
    void pressed(const UIMouseEvent& event) { isPressed_ = UIMouseMgr::isTap(event.touchPointID); }
    // The touch that has opened it was pressed before.
    void released(const UIMouseEvent& event) {
        if (std::exchange(isPressed_, false) && UIMouseMgr::isStill(event.touchPointID)) close();
    }

    bool isPressed_ = false;
};
