#include "screens/widgets/ProPanlView.h"

#include "base/lists.h"
#include "base/number.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "shizhuang_listUI.h"
#include "velm/VBox.h"

namespace {

struct AttributeRow : shizhuang_listUI {
    // Shows an attribute with its value and, behind an arrow, its value after the next upgrade. `next` is empty if
    // there is none: then the row is moved to the right by `indent`. The row is grey if the player doesn't own the
    // thing that gives him this attribute.
    AttributeRow(const Attribute& attribute, const std::string& next, bool isOwned, int indent) {
        nameLabel.text(attributeName(attribute.part) + ":");
        valueLabel.text(attribute.value);
        nextLabel.text(next);
        showIf(!next.empty(), arrowImage, nextLabel);
        if (next.empty()) {
            nameLabel.x(nameLabel.x() + indent);
            valueLabel.x(valueLabel.x() + indent);
        }
        if (!isOwned) {
            nameLabel.color(Color::GRAY);
            valueLabel.color(Color::GRAY);
        }
    }
};

using AttributeRows = std::vector<AttributeRow*>;

// Moves the rows without a next value to the left, all by the same distance, so that the longest one isn't clipped at
// the right edge of the list. Otherwise the player would read a wrong number.
void fitSingleValues(const AttributeRows& rows, double listWidth) {
    AttributeRows singleValues;
    std::ranges::copy_if(rows, std::back_inserter(singleValues),
                         [](const AttributeRow* row) { return !row->nextLabel.visible(); });
    double excess = 0;
    for (const AttributeRow* row : singleValues)
        excess = std::max(excess, row->valueLabel.x() + row->valueLabel.textWidth() - listWidth);
    for (AttributeRow* row : singleValues) {
        row->nameLabel.x(row->nameLabel.x() - excess);
        row->valueLabel.x(row->valueLabel.x() - excess);
    }
}

// If a value is too wide for its column, moves the columns of the rows with a next value closer together. If that isn't
// enough, these rows get smaller.
void fitColumns(const AttributeRows& rows, double listWidth) {
    constexpr double leastGap = 6;
    double nameWidth = 0, valueWidth = 0, nextWidth = 0;  // the widest text in each column
    for (const AttributeRow* row : rows) {
        nameWidth = std::max(nameWidth, row->nameLabel.textWidth());
        valueWidth = std::max(valueWidth, row->valueLabel.textWidth());
        if (row->nextLabel.visible()) nextWidth = std::max(nextWidth, row->nextLabel.textWidth());
    }
    if (nextWidth == 0) return;
    const AttributeRow& usual = *rows[0];
    bool isTooWide = valueWidth > usual.valueLabel.width() || usual.nextLabel.x() + nextWidth > listWidth;
    if (!isTooWide) return;

    double arrowWidth = usual.arrowImage.width();
    double leastWidth = nameWidth + valueWidth + arrowWidth + nextWidth + 3 * leastGap;
    double gap = leastGap + std::max(0., listWidth - leastWidth) / 3;
    for (AttributeRow* row : rows) {
        if (!row->nextLabel.visible()) continue;
        row->valueLabel.x(nameWidth + gap);
        row->arrowImage.x(row->valueLabel.x() + valueWidth + gap);
        row->nextLabel.x(row->arrowImage.x() + arrowWidth + gap);
        row->scale(std::min(1., listWidth / leastWidth));
    }
}

// Multiplies the value of an attribute, which is a number or a range like "100 - 200".
std::string multiply(std::string_view value, double factor) {
    constexpr std::string_view dash = " - ";
    auto multiplied = [&](std::string_view number) { return std::to_string(toInt(toNumber(number) * factor)); };
    size_t dashAt = value.find(dash);
    if (dashAt == value.npos) return multiplied(value);
    return multiplied(value.substr(0, dashAt)) + std::string(dash) + multiplied(value.substr(dashAt + dash.size()));
}

}  // namespace

ProPanlView::ProPanlView() : rows_(addChild<VBox>()) { vScrollBarSkin("1"); }

ProPanlView::ProPanlView(UIBase3D& placeholder) : ProPanlView() {
    setPosition(placeholder.x(), placeholder.y());
    setSize(placeholder.width(), placeholder.height());
    uirect = Rectangle{0, 0, width(), height()};
    placeholder.removeSelf();
}

// Shows a row for each attribute, with its present value and its value after the next upgrade. An attribute that only
// the upgrade brings has the present value 0. If the player doesn't own the thing yet, there are no next values.
void ProPanlView::setData(const std::vector<Attribute>& now, const std::vector<Attribute>& next, bool owned) {
    rows_.removeAllChild();
    AttributeRows shown;
    for (const Attribute& attribute : owned ? withThoseOf(now, next) : now) {
        std::string nextValue = owned ? fieldOf(next, attribute.part, &Attribute::part, &Attribute::value) : "";
        shown.push_back(&rows_.addChild<AttributeRow>(attribute, nextValue, owned, gagX));
    }
    if (width() > 0) {
        fitSingleValues(shown, width());
        fitColumns(shown, width());
    }
    refresh();
}

void ProPanlView::setMoreNext(const std::vector<Attribute>& now, double factor, bool owned) {
    std::vector<Attribute> next;
    for (const Attribute& attribute : now)
        next.push_back({attribute.part, colored(Color::GREEN_S, multiply(attribute.value, factor))});
    setData(now, factor != 0 ? next : std::vector<Attribute>(), owned);
}

// Scripts create the list without a size, and set that with create().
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
