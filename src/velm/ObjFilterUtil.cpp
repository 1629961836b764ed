#include "velm/ObjFilterUtil.h"

#include "velm/UIButton.h"

namespace {

// An effect, and the size of the button for which it was drawn. On other buttons it is scaled.
struct Glow {
    const char* name;
    double width, height;
};

// The glow that fits the picture of the button. `second` is the one of addEffect1().
Glow glowOf(std::string_view skin, bool second) {
    constexpr Glow secondGlow{.name = "anniutongyong2", .width = 122, .height = 50};
    constexpr Glow wide{.name = "anniutongyong", .width = 122, .height = 50};
    constexpr Glow round{.name = "guanyin", .width = 114, .height = 114};
    constexpr Glow usual{.name = "anniuyindao", .width = 142, .height = 46};
    constexpr std::string_view wideButtons[] = {"png.comp.btn.btn_tongyong6", "png.comp.btn.btn_tongyong7",
                                                "png.yongzhezhilu.btn_cs", "png.comp.btn.btn_list2_03"};
    if (second) return secondGlow;
    if (std::ranges::count(wideButtons, skin)) return wide;
    if (skin == "png.draws.choujiang") return round;
    return usual;
}

}  // namespace

void ObjFilterUtil::showEffect(Node3D& dis, bool on) {
    if (auto* button = dynamic_cast<UIButton*>(&dis)) addEffect1(*button, on);
}

void ObjFilterUtil::addEffect1(UIButton& button, bool on, bool second) {
    Glow glow = glowOf(button.skin(), second);
    addEffect2(button, on, glow.name);
    if (on) button.getChildByName(glow.name)->setScale(button.width() / glow.width, button.height() / glow.height);
}

void ObjFilterUtil::addEffect2(UIButton& button, bool on, const std::string& name) {
    Node3D* shown = button.getChildByName(name);
    if (!on) {
        if (shown) button.remove(*shown);
        return;
    }
    std::shared_ptr<Node3D> effect = shown ? shown->self() : makeEffect(name);
    effect->name = name;
    effect->mouseEnabled = effect->mouseChildren = false;
    effect->setPosition(button.width() / 2, button.height() / 2);
    effect->setScale();  // to its original size
    button.add(effect);  // above the button's other children
}
