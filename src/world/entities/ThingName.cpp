#include "world/entities/ThingName.h"

#include "engine/text/Text.h"
#include "script/PackageRule.h"
#include "script/session.h"
#include "world/entities/Thing.h"
#include "world/entities/ThingSprite.h"

namespace {

constexpr int nameHeight = 17, overItem = 17;

const PackageRule namesToo("AnimalScript", "setThingName");  // true when the name stays as it is

}  // namespace

void ThingName::showName(bool on) {
    if (!on) return dispose();
    if (!thing_.inView) return;
    isShown_ = true;
    upDateName();
}

void ThingName::upDateName() {
    if (!isShown_) return;
    if (namesToo(&thing_).truthy()) return;
    std::vector<NameRow> rows = nameRows(thing_);
    for (; rows_.size() > rows.size(); rows_.pop_back()) rows_.back()->removeSelf();
    while (rows_.size() < rows.size()) session<ThingSprite>().textLayer().addText(rows_.emplace_back(make<TextLine>()));
    for (size_t i = 0; i < rows.size(); ++i) {
        rows_[i]->text(rows[i].text);
        rows_[i]->color(rows[i].color);
    }
    setVisible(isVisible_);
    setAlpha(alpha_);
    upDateNamePos();
}

// The name of an item lies over it.
double ThingName::bottom() const {
    return thing_.getheady() + (thing_.data().kind == AnKind::TOOL ? overItem + nameHeight : 0);
}

void ThingName::upDateNamePos() {
    double top = bottom() - lift_;
    for (const auto& row : rows_) {
        top -= nameHeight;
        row->setPosition(thing_.x() - std::trunc(row->getTextWidth() / 2), top);
    }
}

bool ThingName::rise(double height) {
    constexpr double pace = 2;
    double step = std::clamp(height - lift_, -pace, pace);
    lift_ += step;
    if (step != 0) upDateNamePos();
    return step != 0;
}

void ThingName::setAlpha(double value) {
    alpha_ = value;
    for (const auto& row : rows_) row->a(value);
}

void ThingName::setVisible(bool on) {
    isVisible_ = on;
    for (const auto& row : rows_) row->visible(on);
}

int ThingName::getHeight() const { return nameHeight * static_cast<int>(rows_.size()); }

double ThingName::getWidth() const {
    double width = 0;
    for (const auto& row : rows_) width = std::max(width, row->getTextWidth());
    return width;
}

void ThingName::dispose() {
    isShown_ = false;
    for (const auto& row : rows_) row->removeSelf();
    rows_.clear();
}
