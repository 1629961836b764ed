#pragma once
#include "velm/UIMouseMgr.h"

// A small window over others, which a tap beside it closes: struct Contents : TapAway<libaoUI> { ... }.
template <class Layout> class TapAway : public Layout {
public:
    void show() override {
        this->closeOther = false;
        if (this->isPopup()) return;
        Layout::show();
        UIMouseMgr::stage.add(UIEvent::mouseUp, this->then(&TapAway::released));
    }
    void close(const std::string& type = {}) override {
        UIMouseMgr::stage.remove(UIEvent::mouseUp, this->then(&TapAway::released));
        Layout::close(type);
    }

protected:
    double above = 0, beside = 0;  // what belongs to it over its upper edge and its right one

private:
    void released(const UIMouseEvent& event) {
        UIPoint at = this->mouse(event.touchPointID);
        if (at.x < 0 || at.y < -above || at.x > this->width() + beside || at.y > this->height()) close();
    }
};
