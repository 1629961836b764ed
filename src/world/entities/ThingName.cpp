#include "world/entities/ThingName.h"

#include "engine/text/Text.h"
#include "script/PackageRule.h"
#include "script/session.h"
#include "world/entities/Thing.h"
#include "world/entities/ThingSprite.h"

namespace {

constexpr int nameHeight = 17;  // of one line, in pixels
constexpr int overItem = 17;    // pixels by which the name of an item is lower than other names

// A function of scripts that can write the name by itself. If it returns true, the game doesn't write the name.
const PackageRule writesName("AnimalScript", "setThingName");

}  // namespace

void ThingName::showName(bool on) {
    if (!on) return dispose();
    if (!thing_.inView) return;
    isShown_ = true;
    upDateName();
}

// Writes the lines over the thing again. Lines that exist already are used for the new text.
void ThingName::upDateName() {
    if (!isShown_) return;
    bool isWrittenByScript = writesName(&thing_).truthy();
    if (isWrittenByScript) return;
    std::vector<NameRow> rows = nameRows(thing_);
    while (rows_.size() > rows.size()) {
        rows_.back()->removeSelf();
        rows_.pop_back();
    }
    while (rows_.size() < rows.size()) {
        auto line = make<TextLine>();
        session<ThingSprite>().textLayer().addText(line);
        rows_.push_back(line);
    }
    for (size_t i = 0; i < rows.size(); ++i) {
        rows_[i]->text(rows[i].text);
        rows_[i]->color(rows[i].color);
    }
    setVisible(isVisible_);
    setAlpha(alpha_);
    upDateNamePos();
}

// The name of an item on the ground is written across its picture, all others above the head.
double ThingName::bottom() const {
    bool isItem = thing_.data().kind == AnKind::TOOL;
    return isItem ? thing_.getheady() + overItem + nameHeight : thing_.getheady();
}

void ThingName::upDateNamePos() {
    double top = bottom() - lift_;
    for (const auto& row : rows_) {
        top -= nameHeight;
        row->setPosition(thing_.x() - std::trunc(row->getTextWidth() / 2), top);
    }
}

bool ThingName::rise(double height) {
    constexpr double longestStep = 2;  // pixels
    double step = std::clamp(height - lift_, -longestStep, longestStep);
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
