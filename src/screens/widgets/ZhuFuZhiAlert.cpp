/*
 * Queues amounts and shows them one at a time as rising labels. The first push into an idle queue
 * appears at once and starts a frame loop; later ones wait until the loop takes them. When nothing
 * waits, the loop stops and a timer chain removes the labels, oldest first.
 */
#include "screens/widgets/ZhuFuZhiAlert.h"

#include "base/lists.h"
#include "chibang_zhufuUI.h"
#include "screens/widgets/ClipText.h"
#include "script/Offer.h"
#include "velm/Tween.h"

namespace {

// The first step takes a new number from 110 to about 81.
constexpr double startY = 110, rise = startY / 3.8;
constexpr size_t mostBlessings = 3;
constexpr int framesBetween = 3;  // from one number to the next
constexpr int stay = 1000;        // milliseconds until the oldest number is removed

class ZhufuItem : public chibang_zhufuUI {
public:
    // For example, "-5" with Luck shows the luck image, the luck digits and the minus image;
    // Blessing shows neither sign image.
    void setText(const std::string& amount, int kind) {
        bool isLuck = kind == ZhuFuZhiAlert::Luck, isLoss = amount.starts_with("-");
        showIf(!isLuck, blessingImage, blessing_);
        showIf(isLuck, luckImage, luck_);
        showIf(isLuck && !isLoss, plusImage);
        showIf(isLuck && isLoss, minusImage);
        (isLuck ? luck_ : blessing_).text(amount);
    }

private:
    ClipText &blessing_ = digits(blessingPlaceholder), &luck_ = digits(luckPlaceholder);

    ClipText& digits(Clip& place) {
        auto& number = addOver<ClipText>(place, place.skin(), 1, 11);
        number.x(place.x() + 10);
        return number;
    }
};

}  // namespace

void ZhuFuZhiAlert::push(const std::string& amount) {
    if (isIdle_) {
        isIdle_ = false;
        return show(amount);
    }
    // An amount equal to one still waiting is dropped, so equal gains in quick succession may
    // appear once.
    if (!has(waiting_, amount)) waiting_.push_back(amount);
}

// Adds a number below the others and lets all of them rise. The oldest one makes room if there are too many.
void ZhuFuZhiAlert::show(const std::string& amount) {
    if (shown_.size() == mostBlessings) {
        shown_.front()->removeSelf();
        shown_.pop_front();
    }
    auto label = make<ZhufuItem>();
    // The kind is read now, not at the push, so setPtype also affects amounts that already wait.
    label->setText(amount, kind_);
    label->y(startY);
    addChild(label);
    shown_.push_back(label);
    for (const auto& number : shown_) {
        // The oldest number may have been dimmed when the queue last ran empty.
        number->alpha(1);
        Tween::to(*number, .3, {.y = number->y() - rise});
    }
    doFrameLoop(framesBetween, &ZhuFuZhiAlert::showNext);  // shows the next waiting number after some frames
}

void ZhuFuZhiAlert::showNext() {
    if (!waiting_.empty()) {
        // A copy, because pop_front destroys the element.
        std::string next = waiting_.front();
        waiting_.pop_front();
        return show(next);
    }
    // From here the next push shows its amount directly.
    isIdle_ = true;
    clearTimer(&ZhuFuZhiAlert::showNext);
    if (shown_.empty()) return;
    shown_.front()->alpha(.5);
    doOnce(stay, &ZhuFuZhiAlert::removeOldest);
}

void ZhuFuZhiAlert::removeOldest() {
    if (shown_.empty()) return;
    shown_.front()->removeSelf();
    shown_.pop_front();
    // Three numbers take about three seconds to go if no push comes between.
    if (!shown_.empty()) doOnce(stay, &ZhuFuZhiAlert::removeOldest);
}

// Scripts create these classes by their names.
static const Registered<ZhuFuZhiAlert, ZhufuItem> overlays;
static const OfferMember overlayMembers[] = {
    {"setPtype",
     [](ZhuFuZhiAlert& gains, std::optional<int> kind) { gains.setPtype(ZhuFuZhiAlert::Kind(kind.value_or(0))); }},
    {"push", &ZhuFuZhiAlert::push},
    {"setText",
     [](ZhufuItem& label, std::string text, std::optional<int> kind) { label.setText(text, kind.value_or(0)); }},
};
