#pragma once
#include "engine/core/Rectangle.h"
#include "screens/hooks.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/panels/UIopenManager.h"
#include "velm/DialogManager.h"
#include "velm/UIBase3D.h"
#include "velm/UIMouseMgr.h"

// While a panel is open, a small window above it takes all touches on the screen. Otherwise the tap beside the small
// window that closes it would close the panel as well.
inline void takeTapsBeside(UIBase3D& window) {
    constexpr double farAway = 5000;
    if (UIopenManager::isOpenModule()) window.uirect = Rectangle{-farAway, -farAway, 2 * farAway, 2 * farAway};
    else window.uirect.reset();
}

// A small window that closes when the player taps beside it:
//   struct Contents : TapAway<libaoUI> { ... };
template <class Layout> class TapAway : public Layout {
public:
    void show() override {
        this->closeOther = false;
        if (this->isPopup()) {
            DialogManager::place(*this);  // its size may have changed
            return this->opened();
        }
        toTop(*this);
        takeTapsBeside(*this);
        UIMouseMgr::stage.add(UIEvent::mouseUp, this->then(&TapAway::released));
        Layout::show();
    }
    void close(const std::string& type = {}) override {
        UIMouseMgr::stage.remove(UIEvent::mouseUp, this->then(&TapAway::released));
        Layout::close(type);
    }

protected:
    // How far parts of the window extend beyond its upper, right and lower edge. A tap there doesn't close it.
    double above = 0, beside = 0, below = 0;
    Rectangle area() const { return {0, -above, this->width() + beside, above + this->height() + below}; }

private:
    void released(const UIMouseEvent& event) {
        bool isBeside = UIMouseMgr::isTap(event.touchPointID) && !event.isOver(*this, area()) && !event.isAbove(*this);
        if (isBeside && !Hooks::isTipShown()) close();
    }
};
