#include "features/goals/rank/LadderView.h"

#include "features/goals/bar/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/JionPanel.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "screens/texts.h"
#include "screens/widgets/UIeffadd.h"
#include "script/session.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Tween.h"

namespace {

constexpr int stars = 5;
constexpr double iconSize = 125;

// The first attributes of a row. The others are percentages, which the list of attributes doesn't show.
Value withoutPercentages(const Value& property) {
    constexpr size_t plainAttributes = 12;
    if (property.isNull()) return {};
    std::vector<Value> attributes(property.items().begin(), property.items().end());
    attributes.resize(std::min(attributes.size(), plainAttributes));
    return attributes;
}

}  // namespace

bool Ladder::hasBegun() const { return table("goal")[goal].isNull() || session<JionPanel>().isUnlocked(goal); }

// Fills in the texts for this ladder (the official ranks or the prestige), and connects the buttons.
LadderView::LadderView(const Ladder& ladder) : ladder(ladder) {
    titleLabel.text(ladder.title);
    hintLabel.text(ladder.hint);
    attributes_.setArr(attributeName, presentValue, nextValue);
    double edge = (iconPlace.width() - iconSize) / 2;
    icon_.setPosition(iconPlace.x() + edge, iconPlace.y() + edge);
    click(riseButton, &LadderView::rise);
    // The event unlocks the official ranks or the prestige, if the player has reached the goal for it.
    click(unlockButton, [this] { SendEvent(Events::sendzuoshangdata, this->ladder.goal); });
    // The player has just unlocked the official ranks or the prestige while the window is open.
    addEvent(Events::updateZuoShangTiShi, [this] {
        bool wasLocked = isPopup() && lockedBox.visible();
        if (!wasLocked || !this->ladder.hasBegun()) return;
        redraw();
        celebrate(UIeffadd::JIHUO);
    });
}

void LadderView::celebrate(const std::string& effect) {
    UIeffadd::playOnceEff(effect, *this, iconPlace.x() + iconPlace.width() / 2, iconPlace.y() + iconPlace.height() / 2);
}

// Shows the player's level (his official rank or his level of prestige), its attributes beside those of the next level,
// and the points. Until the player has unlocked these levels, a text says what he needs for that.
void LadderView::redraw() {
    int32_t level = ladder.level();
    levelLabel.text(nameOf(level));
    showIcon(level);
    const Value &present = ladder.row(level), &next = ladder.row(level + 1);
    attributes_.setGrowth(withoutPercentages(present["property"]), withoutPercentages(next["property"]),
                          myself().faction);
    showPoints();
    bool hasBegun = ladder.hasBegun();
    showIf(!hasBegun, lockedBox);
    showIf(hasBegun, progressBox);
    conditionLabel.text(table("goal")[ladder.goal].s("desc"));
    riseButton.label(language(ladder.canRise() ? Texts::rises : Texts::howToGet));
    ObjFilterUtil::showEffect(riseButton, ladder.canRise());
}

// Shows the icon of the level with its stars. A player without a level sees the first icon in grey.
void LadderView::showIcon(int32_t level) {
    std::string icon = iconOf(std::max(1, level));
    if (!icon.empty()) icon_.load(UrlManager::getIcon(icon), then([this] { icon_.setSize(iconSize, iconSize); }));
    icon_.gray(!level);
    int litStars = level ? (level - 1) % stars + 1 : 0;
    for (int i = 0; i < stars; ++i) starImage[i]->skin(i < litStars ? "png.comp.tipsxing" : "png.comp.tipsxinghui");
}

// Shows how many points the player has for the next level. At the highest level the bar is full.
void LadderView::showPoints() {
    int64_t from = ladder.from ? ladder.from() : 0, needed = ladder.needed() - from;
    int64_t points = std::max<int64_t>(0, ladder.points() - from);
    bool hasNext = needed > 0;
    pointsLabel.text(hasNext ? std::to_string(points) + "/" + std::to_string(needed) : language(Texts::topLevel));
    Tween::to(pointsBar, .2, {.value = hasNext ? std::min(1., double(points) / double(needed)) : 1});
    showIf(hasNext, riseButton);
}
