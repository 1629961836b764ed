#pragma once
#include "engine/core/Rectangle.h"
#include "screens/hooks.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/panels/UIopenManager.h"
#include "velm/DialogManager.h"
#include "velm/UIBase3D.h"
#include "velm/UIMouseMgr.h"

// A tap beside a small window does nothing else there while windows of the player's are open: those would close as
// well.
inline void takeTapsBeside(UIBase3D& window) {
    if (UIopenManager::isOpenModule()) window.uirect = Rectangle{-5000, -5000, 10000, 10000};
    else window.uirect.reset();
}

// A small window over others, which a tap beside it closes:
//   struct Contents : TapAway<libaoUI> { ... };
template <class Layout> class TapAway : public Layout {
public:
    void show() override {
        this->closeOther = false;
        if (this->isPopup()) {
            DialogManager::place(*this);  // it may have grown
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
    double above = 0, beside = 0, below = 0;  // what belongs to it over its upper, its right and its lower edge
    Rectangle area() const { return {0, -above, this->width() + beside, above + this->height() + below}; }

private:
    void released(const UIMouseEvent& event) {
        bool isBeside = UIMouseMgr::isTap(event.touchPointID) && !event.isOver(*this, area()) && !event.isAbove(*this);
        if (isBeside && !Hooks::isTipShown()) close();
    }
};
