#include "features/companions/tiers/TierView.h"

#include "features/goals/bar/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/ShopVo.h"
#include "screens/alerts/fillUp.h"
#include "screens/hooks.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/Needed.h"
#include "velm/Taps.h"
#include "velm/Tween.h"
#include "velm/ViewBuilder.h"

namespace {

constexpr int stepPause = 500;  // milliseconds between two steps of the automatic training

const LayoutInstead documents[] = {{"chibang", "peiyang"}, {"juese_zuoqi", "peiyang"}};

}  // namespace

TierView::TierView(const Tiers& tiers, const Words& words) : peiyangUI(words.document), tiers_(tiers), words_(words) {
    titleLabel.text(words.title);
    noneOwnedLabel.text(words.noneYet);
    gains_.setPosition(blessingBar.x() + 340, blessingBar.y() - 150);
    attributes_.setArr(attributeLabel, valueLabel, nextValueLabel);
    attributes_.setJianArr(arrowImage);
    attributes_.setImglabArr(rowImage);
    click(previousButton, [this] { showPage(page_ - 1); });
    click(nextButton, [this] { showPage(page_ + 1); });
    click(trainButton, &TierView::step);
    click(automaticButton, [this] {
        setAuto(!isAuto_);
        if (isAuto_) goesOn_.in(1);
        else buyMissingCheckBox.selected(false);
    });
    click(firstGearButton, [this] { showGear(0); });
    click(secondGearButton, [this] { showGear(1); });
    click(activateButton, [this] { SendEvent(Events::sendzuoshangdata, tiers_.goal); });
    addEvent(Events::updateproconts, [this](int32_t) { doOnce(50, &TierView::showCost); });
    redrawOn(Events::eqdata_update, &TierView::redraw);
}

void TierView::opened() {
    ask();
    guide();
    tier_ = tiers_.tier();
    redraw();
    showGear(gearSet_);
}

// Closes the window. The blessing of some tiers is reset at midnight. So the player is asked whether he wants to close
// the window before it is full. There is no question when another window replaces this one. The training stops in any
// case.
void TierView::close(const std::string& type) {
    constexpr int32_t blessingWillBeLost = 215364;
    trains_.stop();
    setAuto(false);
    bool isReset = lucky_ > 0 && tiers_.levelOf(tiers_.own()).i("clear");
    bool asksFirst = isReset && isPopup() && type != "ok" && type != "other";
    if (!asksFirst) return peiyangUI::close(type);
    auto closeWindow = [](const std::string& key) { UIopenManager::getDiaog(key)->close("ok"); };
    MyAlert(blessingWillBeLost, {closeWindow, name});
}

// The server has sent the blessing. It is lower than before when it has been reset at midnight. Then the automatic
// training stops, so that the player decides whether he begins again.
void TierView::luckyIs(int32_t newLucky) {
    if (newLucky < lucky_) setAuto(false);
    lucky_ = newLucky;
    if (isPopup()) showTraining();
}

// `newLucky` is the blessing after a step of training. It is lower than before if the step has led to a new tier.
void TierView::trained(int32_t newLucky, bool isExtra) {
    constexpr int32_t extraBlessing = 102061, points = 10207;
    int32_t oldLucky = lucky_;
    lucky_ = newLucky;
    if (oldLucky >= 0 && newLucky > oldLucky) {
        std::string gain = std::to_string(newLucky - oldLucky);
        if (isExtra) Alert(language(extraBlessing) + gain + language(points));
        else gains_.push(gain);
    }
    bool isNewTier = newLucky < oldLucky;  // each tier begins without blessing
    if (isPopup()) {
        if (isNewTier) redraw();  // before the automatic training stops: celebrate() depends on it
        else showTraining();
    }
    if (isNewTier) setAuto(false);
    if (isAuto_) goesOn_.in(stepPause);
}

void TierView::lost() {
    if (isAuto_) goesOn_.in(stepPause);
}

// Shows the selected tier, the attributes and the training. If the player has a higher tier than the last time, an
// effect is played.
void TierView::redraw() {
    int oldTier = tier_;
    tier_ = tiers_.tier();
    bool isOwned = tier_ > 0;
    showIf(!isOwned, noneOwnedImage, noneOwnedLabel, activateButton);
    showIf(isOwned, previousButton, nextButton, firstGearButton, secondGearButton, gearView, dividerImage);
    if (oldTier < tier_) celebrate(oldTier);
    if (page_) showPage(page_);
    else showPage(isOwned ? lastPage() : 1);
    showAttributes();
    showTraining();
    gearView.showOwn(tiers_, gearSet_);
}

// Plays an effect for a new tier, and offers gear that fits it. `oldTier` is 0 when the player has got his first mount
// or his first wings.
void TierView::celebrate(int oldTier) {
    constexpr int untilGear = 1000;  // milliseconds in which the player sees the new tier
    page_ = 0;
    doOnce(untilGear, &TierView::offerGear);
    if (!oldTier) {
        modelPodium.celebrate(UIeffadd::JIHUO);
        // The tick box for buying missing material appears where the player has just tapped. A second tap would tick
        // it.
        Taps::appeared(buyMissingCheckBox, momentToRead);
        return guide();
    }
    if (isAuto_ || words_.tellsEach) {
        modelPodium.celebrate(words_.effect);
        alertLanguage(words_.newTier);
    }
    setAuto(false);
}

// Shows the model and the name of a tier. The player can look at all tiers up to his next one.
void TierView::showPage(int tier) {
    const auto& ids = tiers_.ids();
    if (ids.empty()) return;
    page_ = std::clamp(tier, 1, std::max(lastPage(), 1));
    int32_t id = ids[static_cast<size_t>(page_) - 1];
    modelPodium.show(std::to_string(id));
    nameLabel.text(table("item")[id].s("name"));
    tierLabel.text(std::to_string(page_) + "阶");
    bool isOwned = page_ <= tiers_.tier();
    showIf(isOwned, ownedImage);
    showIf(!isOwned && tiers_.tier(), lockedImage);
    previousButton.visible(tiers_.tier() && page_ > 1);
    nextButton.visible(tiers_.tier() && page_ < lastPage());
    showMore();
}

void TierView::showAttributes() {
    const auto& ids = tiers_.ids();
    int tier = tiers_.tier();  // also the index of the next tier in `ids`
    Value property = tier ? tiers_.property(tiers_.own()) : Value(), nextProperty;
    if (tier < static_cast<int>(ids.size())) nextProperty = tiers_.property(ids[tier]);
    attributes_.setGrowth(property, nextProperty, 0, "max");
}

// Shows the blessing and the price of the next step. For the highest tier they are hidden.
void TierView::showTraining() {
    constexpr int32_t resetAtMidnight = 102071;
    bool isOwned = tiers_.tier() > 0, canTrain = isOwned && !tiers_.isTop();
    showIf(canTrain, blessingBar, blessingLabel, blessingHintLabel, materialCaption, materialLabel, buyMissingCheckBox,
           trainButton, automaticButton, barImage);
    showIf(isOwned && !canTrain, highestTierImage);
    if (!canTrain) return;
    const Value& row = tiers_.levelOf(tiers_.own());
    int32_t neededLucky = std::max(row.i(tiers_.lucky), 1), lucky = std::max(lucky_, 0);
    blessingLabel.text(std::to_string(lucky) + "/" + std::to_string(neededLucky));
    Tween::to(blessingBar, .3, {.value = std::min(1., double(lucky) / neededLucky)});
    blessingHintLabel.text(row.i("clear") ? language(resetAtMidnight) : "祝福值满后进阶");
    showCost();
}

void TierView::showCost() {
    if (!tiers_.tier()) return;
    Needed cost(tiers_.levelOf(tiers_.own()));
    materialCaption.text(cost.name());
    cost.show(materialLabel);
    auto offer = Hooks::getShopVo(cost.cid);  // null if the shop doesn't sell the material
    if (offer)
        buyMissingCheckBox.label(fillIn(buysMissing_ + "，每个{0}", {Price(offer->MoneyType, offer->money).text()}));
    else buyMissingCheckBox.label(buysMissing_);
}

// Carries out one step of training. If the player has ticked the box, missing material is bought.
void TierView::step() {
    if (!tiers_.tier() || tiers_.isTop()) return setAuto(false);
    Needed material(tiers_.levelOf(tiers_.own()));
    bool buysMissing = buyMissingCheckBox.selected();
    if (material.isThere() || (buysMissing && canFillUp(material.cid, material.count))) {
        fillUp(material.cid, material.count, training());
        bool isAsked = shownMessageAlert();  // fillUp() asks the player whether he agrees to the price
        if (isAsked) setAuto(false);
        return;
    }
    setAuto(false);
    if (!buysMissing) Alert(language(words_.tooLittle, material.name()));  // otherwise canFillUp() has told him
    Prompts::showKuaiJie(words_.resource);
}

// Offers the player to put on gear from his bag for which the new tier has opened a slot.
void TierView::offerGear() {
    int32_t firstPart = tiers_.firstGear, lastPart = firstPart + Tiers::gearParts - 1;
    for (const auto& item : session<ItemDataManager>().bagEquip()) {
        auto gear = asEquip(item);
        if (!gear || gear->part < firstPart || gear->part > lastPart) continue;
        if (Tiers::tierFor(gear->part) <= tiers_.tier()) ItemDataManager::offerToWear(gear);
    }
}

// Switches the automatic training on or off.
void TierView::setAuto(bool on) {
    if (isAuto_ != on) {
        isAuto_ = on;
        Taps::appeared(automaticButton);
    }
    trainButton.disabled(on);
    automaticButton.label(on ? "取消培养" : "自动培养");
    if (!on) goesOn_.stop();
}

void TierView::showGear(int set) {
    if (set && !SystemOpen::PageOpen(name, set, Aloud)) return;
    gearSet_ = set;
    firstGearButton.selected(set == 0);
    secondGearButton.selected(set == 1);
    gearView.showOwn(tiers_, set);
}
