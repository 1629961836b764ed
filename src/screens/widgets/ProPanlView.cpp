#include "screens/widgets/ProPanlView.h"

#include "base/number.h"
#include "screens/widgets/Color.h"
#include "shizhuang_listUI.h"
#include "velm/VBox.h"

namespace {

struct Row : shizhuang_listUI {
    Row(const Attribute& attribute, const std::string& next, bool owned, int gagX) {
        lab_5.text(attributeName(attribute.part) + ":");
        lab_gj.text(attribute.value);
        lab_gj1.text(next);
        showIf(!next.empty(), xiajie1, lab_gj1);
        if (next.empty()) lab_5.x(lab_5.x() + gagX), lab_gj.x(lab_gj.x() + gagX);
        if (!owned) lab_5.color(Color::GRAY), lab_gj.color(Color::GRAY);
    }
};

}  // namespace

ProPanlView::ProPanlView() : rows_(addChild<VBox>()) { vScrollBarSkin("1"); }

ProPanlView::ProPanlView(UIBase3D& placeholder) : ProPanlView() {
    setPosition(placeholder.x(), placeholder.y());
    setSize(placeholder.width(), placeholder.height());
    uirect = Rectangle{0, 0, width(), height()};
    placeholder.removeSelf();
}

void ProPanlView::setData(const std::vector<Attribute>& now, const std::vector<Attribute>& next, bool owned) {
    rows_.removeAllChild();
    for (size_t i = 0; i < now.size(); ++i)
        rows_.addChild<Row>(now[i], owned && i < next.size() ? next[i].value : "", owned, gagX);
    refresh();
}
