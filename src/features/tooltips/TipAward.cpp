/*
 * Fills a tip with a reward's text and items, then hands it to a session-wide dialog that fits
 * itself around its content and opens. A tap on the dialog, or removeTips(), empties and closes
 * it.
 */
#include "features/tooltips/TipAward.h"

#include "base/HtmlUtil.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "script/registry.h"

constexpr double tipWidth = 380;

TipAward::TipAward() {
    ground_.sizeGrid("16,16,16,16");
    text_.isHtml(true);
    text_.wordWrap(true);
    text_.size(20);
    text_.setPosition(16, 12);
    text_.width(tipWidth - 32);
    items_.x(14);
}

void TipAward::showTip(const Reward& reward) {
    text_.text(Html::of(reward.str));
    // The text must be set first, because its height places everything below: a text 40 high at y
    // 12 puts the items at 62 and makes the background 148 high.
    items_.y(text_.y() + text_.textHeight() + 10);
    setAwaditem(reward.award_item, reward.award_num);
    ground_.setSize(tipWidth, items_.y() + 86);
    session<MobiletipsManager>().addBox(self());
}

void TipAward::setAwaditem(const Value& items, const Value& counts) { ::setAwaditem(items_, items, counts); }

void TipAward::removeTips() { session<MobiletipsManager>().closeAll(); }

MobiletipsManager::MobiletipsManager() {
    closeOther = false;
    clickHandler(then([this] { closeAll(); }));
}

void MobiletipsManager::addBox(std::shared_ptr<Node3D> box) {
    addChild(std::move(box));
    // Measured only now, so that the new box counts.
    setSize(measureWidth(), measureHeight());
    uirect = Rectangle{0, 0, width(), height()};
    showTips();
}

void MobiletipsManager::closeAll() {
    removeAllChild();
    // closeAll() may also run while nothing is shown.
    if (isPopup()) close();
}

namespace {

const Registered<TipAward, MobiletipsManager> tipAward;

// For scripts.
const Offer<&MobiletipsManager::addBox, &MobiletipsManager::showTips, &MobiletipsManager::closeAll> boxes;
const Offer<&TipAward::showTip, &TipAward::setAwaditem, &TipAward::removeTips> award;

}  // namespace
