#include "screens/widgets/AddTishi.h"

#include "animations/GameClip2D.h"
#include "engine/sprites/Image3D.h"
#include "velm/Clip.h"

namespace {

// Red on what is grey, too: there is something to do.
struct Dot : Clip {
    using Clip::Clip;
    void paint() override {
        Clip::paint();
        dynamic_cast<Image3D&>(*children().front()).gray = gray();
    }
};

UIBase3D* markOf(const UIBase3D& target) { return static_cast<UIBase3D*>(target.getChildByName("clip_tishi")); }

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

// It stays where it is while it is hidden, so nobody else has to remember it.
UIBase3D* showTishi(UIBase3D& target, bool on, double x, double y, std::string_view skin, int columns, int rows) {
    UIBase3D* mark = markOf(target);
    if (!on) {
        if (mark) mark->visible(false);
        return mark;
    }
    if (!mark) {
        auto made = getTishiClip(skin, columns, rows);
        mark = made.get();
        target.add(std::shared_ptr<Node3D>(made));
    }
    mark->setPosition(x, y);
    mark->visible(true);
    target.setChildIndex(*mark, target.numChildren() - 1);
    return mark;
}

bool hasTarget(const UIBase3D& target) {
    UIBase3D* mark = markOf(target);
    return mark && mark->visible();
}

void removeTishi(UIBase3D& target) {
    if (UIBase3D* mark = markOf(target)) target.remove(*mark);
}
