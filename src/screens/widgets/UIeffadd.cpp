/*
 * Creates animations by name and puts them on components. Both the lasting and the single ones are
 * made by start(); they differ in who removes them. A lasting one is handed to the caller, while a
 * Burst removes itself at its end or when it leaves the stage.
 */
#include "screens/widgets/UIeffadd.h"

#include "velm/ObjFilterUtil.h"

namespace {

// An animation that plays once. It is also removed when its window closes, so that it doesn't go on when the window is
// opened again.
struct Burst : GameClip2D {
    void removedFromStage() override {
        GameClip2D::removedFromStage();
        removeSelf();
    }
};

template <class Clip> std::shared_ptr<Clip> start(double x, double y, const std::string& name, UIBase3D* target,
                                                  const std::string& category, int frameSpeed) {
    auto clip = make<Clip>();
    clip->name = name;
    clip->setPosition(x, y);
    // Zero keeps the clip's own speed.
    if (frameSpeed) clip->frameSpeed = frameSpeed;
    clip->setSourcedata(category, name, true);
    if (target) target->addChild(clip);
    return clip;
}

}  // namespace

std::shared_ptr<GameClip2D> UIeffadd::addEffect(double x, double y, const std::string& name, UIBase3D* target,
                                                const std::string& category, int frameSpeed) {
    return start<GameClip2D>(x, y, name, target, category, frameSpeed);
}

std::shared_ptr<GameClip2D> UIeffadd::addClipEffect(double x, double y, const std::string& name, UIBase3D* target,
                                                    const std::string& category, double width, double height) {
    if (target) {
        // From here on the position counts from the corner: in a target 200 wide, an `x` of 10
        // becomes 110.
        x += target->width() / 2;
        y += target->height() / 2;
    }
    auto clip = addEffect(x, y, name, target, category);
    if (width > 0) clip->width(width);
    if (height > 0) clip->height(height);
    return clip;
}

void UIeffadd::playOnceEff(const std::string& name, UIBase3D& target, double x, double y, int frameSpeed) {
    auto clip = start<Burst>(x, y, name, &target, "effect", frameSpeed);
    // The handler holds a plain pointer, since a shared one would make the clip own itself.
    clip->overhandler(clip->then([clip = clip.get()] { clip->removeSelf(); }));
}

void UIeffadd::glow(std::shared_ptr<GameClip2D>& clip, UIBase3D& button, const std::string& name, bool on, double y) {
    if (!on) {
        if (clip) clip->removeSelf();
        return;
    }
    // Made only once and then reused, so a later call with another name still shows the first
    // animation. Switching on twice is harmless, because a clip that has a parent isn't added
    // again.
    if (!clip) clip = addEffect(button.width() / 2, y, name);
    if (!clip->parent()) button.addChild(clip);
}

static const Answer glows(ObjFilterUtil::makeEffect, [](const std::string& name) -> std::shared_ptr<Node3D> {
    return UIeffadd::addEffect(0, 0, name);
});
