#include "screens/widgets/AddTishi.h"

#include "animations/GameClip2D.h"
#include "engine/sprites/Image3D.h"
#include "velm/Clip.h"

namespace {

// The dot stays red even on a component that is drawn in grey.
struct Dot : Clip {
    using Clip::Clip;
    void paint() override {
        Clip::paint();
        dynamic_cast<Image3D&>(*children().front()).gray = gray();
    }
};

// The dot of a component, whether it is visible or not. Null when there has never been one.
UIBase3D* dotOf(const UIBase3D& target) { return static_cast<UIBase3D*>(target.getChildByName("clip_tishi")); }

}  // namespace

std::shared_ptr<UIBase3D> getGlipQuan() {
    auto ring = make<GameClip2D>();
    ring->name = "clip_tishi";
    ring->setSourcedata("effect", "huodongtishi", true);
    ring->scale(0.8);
    return ring;
}

std::shared_ptr<UIBase3D> getTishiClip(std::string_view skin, int columns, int rows) {
    if (skin == "quan") return getGlipQuan();
    auto dot = make<Dot>(skin, columns, rows);
    dot->name = "clip_tishi";
    dot->mouseEnabled = false;
    dot->autoPlay(true);
    return dot;
}

// Shows or hides the red dot on a component. The dot is made when it is shown for the first time, and only hidden
// later.
UIBase3D* showTishi(UIBase3D& target, bool on, double x, double y, std::string_view skin, int columns, int rows) {
    UIBase3D* dot = dotOf(target);
    if (!on) {
        if (dot) dot->visible(false);
        return dot;
    }
    if (!dot) {
        auto newDot = getTishiClip(skin, columns, rows);
        dot = newDot.get();
        target.add(std::shared_ptr<Node3D>(newDot));
    }
    dot->setPosition(x, y);
    dot->visible(true);
    int topmost = target.numChildren() - 1;
    target.setChildIndex(*dot, topmost);
    return dot;
}

bool hasTarget(const UIBase3D& target) {
    UIBase3D* dot = dotOf(target);
    return dot && dot->visible();
}

void removeTishi(UIBase3D& target) {
    if (UIBase3D* dot = dotOf(target)) target.remove(*dot);
}
