#pragma once
#include "screens/widgets/TapAway.h"

// A window without buttons that the player only reads. A tap anywhere on the screen closes it. A moving finger doesn't,
// because it scrolls the text.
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
    // Closes the window after a complete tap. The touch that has opened the window doesn't count, because the window
    // didn't see its beginning.
    void released(const UIMouseEvent& event) {
        bool isTap = isPressed_ && UIMouseMgr::isStill(event.touchPointID);
        isPressed_ = false;
        if (isTap) close();
    }

    bool isPressed_ = false;
};
