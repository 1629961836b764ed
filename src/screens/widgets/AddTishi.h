#pragma once
#include "base/number.h"
#include "screens/Watcher.h"
#include "velm/UIBase3D.h"

// Shows or hides the red dot on a component, which tells the player that there is something to do:
//   showTishi(btn_lq, RedDot::isOn("fuli"), btn_lq.width() - 30);
// A component has only one dot, so another call moves it. With the skin "quan" the dot is an animated ring. Returns the
// dot, or null when there has never been one.
UIBase3D* showTishi(UIBase3D& target, bool on, double x = 0, double y = 0,
                    std::string_view skin = "png.comp.clip_hongdian", int columns = 5, int rows = 2);
bool hasTarget(const UIBase3D& target);  // whether the component shows its dot
// Deletes the dot. The next call of showTishi() makes a new one, which may have another skin.
void removeTishi(UIBase3D& target);

// Make a dot or a ring that the caller places himself.
std::shared_ptr<UIBase3D> getTishiClip(std::string_view skin, int columns, int rows);
std::shared_ptr<UIBase3D> getGlipQuan();

// Shows the red dot whenever `isOn` returns true, without further calls:
//   followTishi(btn_youjian, btn_youjian.width() - 22, -4, [] { return RedDot::isOn("youjian"); });
template <class F> void followTishi(UIBase3D& target, double x, double y, F isOn) {
    follow(target, isOn).tell([to = &target, left = toInt(x), top = toInt(y)](bool on) {
        showTishi(*to, on, left, top);
    });
}
