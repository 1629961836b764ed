#pragma once
#include "base/number.h"
#include "screens/Watcher.h"
#include "velm/UIBase3D.h"

// The red dot on what waits for the player. Each component has one at most, and it goes where the last call says:
// showTishi(btn_lq, RedDot::isOn("fuli"), btn_lq.width() - 30). The skin "quan" makes it a ring.
UIBase3D* showTishi(UIBase3D& target, bool on, double x = 0, double y = 0,
                    std::string_view skin = "png.comp.clip_hongdian", int columns = 5, int rows = 2);
bool hasTarget(const UIBase3D& target);
// Forgets its dot, so that the next one may look different.
void removeTishi(UIBase3D& target);

// Such a dot, or the ring, for who places it himself.
std::shared_ptr<UIBase3D> getTishiClip(std::string_view skin, int columns, int rows);
std::shared_ptr<UIBase3D> getGlipQuan();

// The same for good: the dot comes and goes with what `isOn` answers.
//   followTishi(btn_youjian, btn_youjian.width() - 22, -4, [] { return RedDot::isOn("youjian"); });
template <class F> void followTishi(UIBase3D& target, double x, double y, F isOn) {
    follow(target, isOn).tell([to = &target, left = toInt(x), top = toInt(y)](bool on) {
        showTishi(*to, on, left, top);
    });
}
