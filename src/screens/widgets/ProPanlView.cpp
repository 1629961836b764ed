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
        if (next.empty()) {
            lab_5.x(lab_5.x() + gagX);
            lab_gj.x(lab_gj.x() + gagX);
        }
        if (!owned) {
            lab_5.color(Color::GRAY);
            lab_gj.color(Color::GRAY);
        }
    }
};

// Large values move to the left, and where even that isn't enough all rows get smaller: a number that is cut would be
// another one.
void fit(const std::vector<AttributeRow*>& rows, double room) {
    constexpr double gap = 6;
    double name = 0, now = 0, next = 0, beyond = 0;
    for (const AttributeRow* row : rows) {
        name = std::max(name, row->lab_5.textWidth());
        now = std::max(now, row->lab_gj.textWidth());
        if (row->lab_gj1.visible()) next = std::max(next, row->lab_gj1.textWidth());
        else beyond = std::max(beyond, row->lab_gj.x() + row->lab_gj.textWidth() - room);
    }
    double arrow = rows.empty() ? 0 : rows[0]->xiajie1.width(), whole = name + now + arrow + next + 3 * gap;
    bool isFull = next && (now > rows[0]->lab_gj.width() || rows[0]->lab_gj1.x() + next > room);
    double between = gap + std::max(0., room - whole) / 3;
    for (AttributeRow* row : rows) {
        if (!row->lab_gj1.visible()) {
            row->lab_5.x(row->lab_5.x() - beyond);
            row->lab_gj.x(row->lab_gj.x() - beyond);
        } else if (isFull) {
            row->lab_gj.x(name + between);
            row->xiajie1.x(row->lab_gj.x() + now + between);
            row->lab_gj1.x(row->xiajie1.x() + arrow + between);
            row->scale(std::min(1., room / whole));
        }
    }
}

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
    std::vector<AttributeRow*> shown;
    for (const Attribute& attribute : owned ? withThoseOf(now, next) : now) {
        std::string more = owned ? fieldOf(next, attribute.part, &Attribute::part, &Attribute::value) : "";
        shown.push_back(&rows_.addChild<AttributeRow>(attribute, more, owned, gagX));
    }
    if (width() > 0) fit(shown, width());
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
