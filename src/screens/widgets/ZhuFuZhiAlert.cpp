#include "screens/widgets/ZhuFuZhiAlert.h"

#include "base/lists.h"
#include "chibang_zhufuUI.h"
#include "screens/widgets/ClipText.h"
#include "script/Offer.h"
#include "velm/Tween.h"

namespace {

constexpr double startY = 110, rise = startY / 3.8;
constexpr size_t mostBlessings = 3;
constexpr int between = 3, stays = 1000;  // frames between two of them, and milliseconds

class ZhufuItem : public chibang_zhufuUI {
public:
    void setText(const std::string& amount, int kind) {
        bool isLuck = kind == ZhuFuZhiAlert::Luck, isLoss = amount.starts_with("-");
        showIf(!isLuck, zhufu, blessing_);
        showIf(isLuck, xingyun, luck_);
        showIf(isLuck && !isLoss, xingyunjia);
        showIf(isLuck && isLoss, xingyunjian);
        (isLuck ? luck_ : blessing_).text(amount);
    }

private:
    ClipText &blessing_ = digits(clip_zhufuzhi), &luck_ = digits(clip_xingyun);

    ClipText& digits(Clip& place) {
        auto& made = addOver<ClipText>(place, place.skin(), 1, 11);
        made.x(place.x() + 10);
        return made;
    }
};

}  // namespace

void ZhuFuZhiAlert::push(const std::string& amount) {
    if (std::exchange(isIdle_, false)) return show(amount);
    if (!has(waiting_, amount)) waiting_.push_back(amount);
}

void ZhuFuZhiAlert::show(const std::string& amount) {
    if (shown_.size() == mostBlessings) {
        shown_.front()->removeSelf();
        shown_.pop_front();
    }
    auto label = make<ZhufuItem>();
    label->setText(amount, kind_);
    label->y(startY);
    addChild(label);
    shown_.push_back(label);
    for (const auto& one : shown_) {
        one->alpha(1);
        Tween::to(*one, .3, {.y = one->y() - rise});
    }
    doFrameLoop(between, &ZhuFuZhiAlert::showNext);
}

void ZhuFuZhiAlert::showNext() {
    if (!waiting_.empty()) {
        std::string next = waiting_.front();
        waiting_.pop_front();
        return show(next);
    }
    isIdle_ = true;
    clearTimer(&ZhuFuZhiAlert::showNext);
    if (shown_.empty()) return;
    shown_.front()->alpha(.5);
    doOnce(stays, &ZhuFuZhiAlert::removeOldest);
}

void ZhuFuZhiAlert::removeOldest() {
    if (shown_.empty()) return;
    shown_.front()->removeSelf();
    shown_.pop_front();
    if (!shown_.empty()) doOnce(stays, &ZhuFuZhiAlert::removeOldest);
}

// Scripts make them by their names.
static const Registered<ZhuFuZhiAlert, ZhufuItem> overlays;
static const OfferMember overlayMembers[] = {
    {"setPtype",
     [](ZhuFuZhiAlert& gains, std::optional<int> kind) { gains.setPtype(ZhuFuZhiAlert::Kind(kind.value_or(0))); }},
    {"push", &ZhuFuZhiAlert::push},
    {"setText",
     [](ZhufuItem& label, std::string text, std::optional<int> kind) { label.setText(text, kind.value_or(0)); }},
};
