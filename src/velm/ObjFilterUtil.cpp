#include "velm/ObjFilterUtil.h"

#include "velm/UIButton.h"

namespace {

constexpr double glowWidth = 122, glowHeight = 50;  // of the one that is stretched

bool isStretched(std::string_view skin) {
    constexpr std::string_view wide[] = {"png.comp.btn.btn_tongyong6", "png.comp.btn.btn_tongyong7",
                                         "png.yongzhezhilu.btn_cs", "png.comp.btn.btn_list2_03"};
    return std::ranges::count(wide, skin) > 0;
}

}  // namespace

void ObjFilterUtil::showEffect(Node3D& dis, bool on) {
    if (auto* button = dynamic_cast<UIButton*>(&dis)) addEffect1(*button, on);
}

void ObjFilterUtil::addEffect1(UIButton& button, bool on, bool second) {
    bool stretched = isStretched(button.skin());
    std::string name = second ? "anniutongyong2" : stretched ? "anniutongyong" : "anniuyindao";
    addEffect2(button, on, name);
    if (on && stretched)
        button.getChildByName(name)->setScale(button.width() / glowWidth, button.height() / glowHeight);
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
