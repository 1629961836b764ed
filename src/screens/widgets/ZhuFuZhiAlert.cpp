#include "screens/widgets/ZhuFuZhiAlert.h"

#include "base/lists.h"
#include "velm/Label.h"
#include "velm/Tween.h"

namespace {

constexpr double startY = 110, rise = startY / 3.8;
constexpr size_t mostBlessings = 3;
constexpr int between = 3, stays = 1000;  // frames between two of them, and milliseconds

}  // namespace

void ZhuFuZhiAlert::push(const std::string& amount) {
    if (std::exchange(isIdle_, false)) return show(amount);
    if (!has(waiting_, amount)) waiting_.push_back(amount);
}

void ZhuFuZhiAlert::show(const std::string& amount) {
    if (shown_.size() == mostBlessings) shown_.front()->removeSelf(), shown_.pop_front();
    auto label = make<Label>();
    bool isLoss = amount.starts_with("-");
    label->size(24);
    label->color(isLoss ? 0xFF5040 : 0xFFD34A);
    label->text((kind_ == Luck ? "幸运 " : "祝福 ") + std::string(isLoss ? "" : "+") + amount);
    label->y(startY);
    addChild(label);
    shown_.push_back(label);
    for (const auto& one : shown_) one->alpha(1), Tween::to(*one, .3, {.y = one->y() - rise});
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
    shown_.front()->removeSelf(), shown_.pop_front();
    if (!shown_.empty()) doOnce(stays, &ZhuFuZhiAlert::removeOldest);
}
