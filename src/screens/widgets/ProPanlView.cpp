#include "screens/widgets/ProPanlView.h"

#include "base/lists.h"
#include "base/number.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "shizhuang_listUI.h"
#include "velm/VBox.h"

namespace {

struct AttributeRow : shizhuang_listUI {
    AttributeRow(const Attribute& attribute, const std::string& next, bool owned, int gagX) {
        lab_5.text(attributeName(attribute.part) + ":");
        lab_gj.text(attribute.value);
        lab_gj1.text(next);
        showIf(!next.empty(), xiajie1, lab_gj1);
        if (next.empty()) lab_5.x(lab_5.x() + gagX), lab_gj.x(lab_gj.x() + gagX);
        if (!owned) lab_5.color(Color::GRAY), lab_gj.color(Color::GRAY);
    }
};

// Of a number or of a range.
std::string times(const std::string& value, double factor) {
    size_t between = value.find(" - ");
    auto scaled = [&](std::string_view number) { return std::to_string(toInt(toNumber(number) * factor)); };
    std::string first = scaled(std::string_view(value).substr(0, between));
    return between == value.npos ? first : first + " - " + scaled(std::string_view(value).substr(between + 3));
}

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
    for (const Attribute& attribute : owned ? withThoseOf(now, next) : now) {
        std::string more = owned ? fieldOf(next, attribute.part, &Attribute::part, &Attribute::value) : "";
        rows_.addChild<AttributeRow>(attribute, more, owned, gagX);
    }
    refresh();
}

void ProPanlView::setMoreNext(const std::vector<Attribute>& now, double factor, bool owned) {
    std::vector<Attribute> next;
    for (const Attribute& attribute : now)
        next.push_back({attribute.part, colored(Color::GREEN_S, times(attribute.value, factor))});
    setData(now, factor != 0 ? next : std::vector<Attribute>(), owned);
}

// Scripts make it by its name, and give it its size.
static const Registered<ProPanlView> proPanlView;
static const OfferAs inItsPlace(
    "ProPanlView.new",
    [](UIBase3D* place) -> std::shared_ptr<Owner> { return place ? make<ProPanlView>(*place) : make<ProPanlView>(); },
    nullptr);
static const OfferMember panelMembers[] = {
    {"create",
     [](ProPanlView& panel, double width, double height) {
         panel.setSize(width, height);
         panel.uirect = Rectangle{0, 0, width, height};
     }},
    {"setData",
     [](ProPanlView& panel, std::vector<Attribute> now, std::optional<std::vector<Attribute>> next,
        std::optional<bool> owned) {
         panel.setData(now, next.value_or(std::vector<Attribute>()), owned.value_or(true));
     }},
    {"setMoreNext", [](ProPanlView& panel, std::vector<Attribute> now, double factor,
                       std::optional<bool> owned) { panel.setMoreNext(now, factor, owned.value_or(true)); }},
};
static const OfferProperty rowsGap("gagX", &ProPanlView::gagX);
