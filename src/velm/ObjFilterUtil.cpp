#include "velm/ObjFilterUtil.h"

#include "velm/UIButton.h"

namespace {

// An effect, and the size of the button for which it was drawn. On other buttons it is scaled.
struct Glow {
    const char* name;
    double width, height;
};

Glow glowOf(std::string_view skin, bool second) {
    if (second) return {"anniutongyong2", 122, 50};
    constexpr std::string_view wide[] = {"png.comp.btn.btn_tongyong6", "png.comp.btn.btn_tongyong7",
                                         "png.yongzhezhilu.btn_cs", "png.comp.btn.btn_list2_03"};
    if (std::ranges::count(wide, skin)) return {"anniutongyong", 122, 50};
    if (skin == "png.draws.choujiang") return {"guanyin", 114, 114};  // a round one
    return {"anniuyindao", 142, 46};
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
    std::shared_ptr<Node3D> glow;
    if (Node3D* known = button.getChildByName(name)) glow = known->self();
    if (!on && glow) button.remove(*glow);
    if (!on) return;
    if (!glow) glow = makeEffect(name);
    glow->name = name;
    glow->mouseEnabled = glow->mouseChildren = false;
    glow->setPosition(button.width() / 2, button.height() / 2);
    glow->setScale();
    button.add(glow);
}
