#include "screens/alerts/Toasts.h"

#include "base/lists.h"
#include "screens/Column.h"
#include "velm/DialogManager.h"
#include "velm/Image.h"
#include "velm/Tween.h"
#include "velm/UILabel.h"

namespace {

constexpr double lineWidth = 400, lineHeight = 34, textWidth = 800;
constexpr double linesShown = 3.8;                // so many lines fit above the line at bottomTextY_
constexpr int stepFrames = 15;                    // between two messages
constexpr int firstStay = 2000, nextStay = 1000;  // milliseconds until the first line disappears, and then each other
constexpr size_t mostWaiting =
    30;  // older messages are dropped, or a player who kills many monsters would read for minutes

struct AlertTextItem : UIBase3D {
    explicit AlertTextItem(const std::string& text) {
        auto& ground = add<Image>("png.comp.xiaoxibeijing");
        ground.x((lineWidth - ground.width()) / 2);
        auto& lab = add<UILabel>();
        lab.setPosition((lineWidth - textWidth) / 2, 3);
        lab.setSize(textWidth, lineHeight);
        lab.isHtml(true);
        lab.size(22);
        lab.align("center");
        lab.text(text);
    }
};

// Returns the component in a layer that shows this kind of messages. It is created at the first call.
template <class Kind> Kind& shownOn(Box& layer) {
    if (Node3D* known = layer.getChildByName(className<Kind>())) return static_cast<Kind&>(*known);
    auto& toasts = layer.add<Kind>();
    toasts.name = className<Kind>();
    return toasts;
}

}  // namespace

Toasts::Toasts(double bottomTextY, int mostLines, double wide) : bottomTextY_(bottomTextY), mostLines_(mostLines) {
    mouseChildren = false;
    setSize(wide, bottomTextY);
}

void Toasts::tell(const std::string& text) {
    if (isShownAtOnce_) {
        isShownAtOnce_ = false;
        return pushText(text);
    }
    waiting_.push_back(text);
    if (waiting_.size() > mostWaiting) waiting_.pop_front();
}

void Toasts::offer(const std::string& text) {
    bool isRepeated = isShownAtOnce_ ? text == lastShown_ : has(waiting_, text);
    if (!isRepeated) tell(text);
}

void Toasts::clear() {
    waiting_.clear();
    lastShown_.clear();
    isShownAtOnce_ = true;
    clearTimer(&Toasts::showNext);
    clearTimer(&Toasts::removeTop);
    removeAllChild();
}

std::shared_ptr<UIBase3D> Toasts::makeLine(const std::string& text) const { return make<AlertTextItem>(text); }

void Toasts::pushText(const std::string& text) {
    if (numChildren() >= mostLines_) removeChildAt(0);
    auto line = makeLine(text);
    addChild(line);
    line->y(bottomTextY_);
    lastShown_ = text;
    come(*line);
    doFrameLoop(stepFrames, &Toasts::showNext);
}

void Toasts::slideText() {
    double y = bottomTextY_;
    for (int i = numChildren() - 1; i >= 0; --i) {
        y -= bottomTextY_ / linesShown;
        Tween::to(*getChildAt(i), 0.3, {.x = 0, .y = y, .scale = 1});
    }
}

void Toasts::showNext() {
    if (!waiting_.empty()) {
        std::string next = std::move(waiting_.front());
        waiting_.pop_front();
        return pushText(next);
    }
    isShownAtOnce_ = true;
    clearTimer(&Toasts::showNext);
    doOnce(firstStay, &Toasts::removeTop);
}

void Toasts::removeTop() {
    lastShown_.clear();
    removeChildAt(0);
    if (numChildren())
        doOnce(nextStay, &Toasts::removeTop);  // without this check it would remove the next message early
}

NewsErrAlert::NewsErrAlert() : Toasts(140, 4) { standInColumn(*this, Rank::Message, Anchor::Far, 140); }

void NewsErrAlert::push(const std::string& text) {
    shownOn<NewsErrAlert>(DialogManager::current().getTextBox()).offer(text);
}

NewErrFangDa::NewErrFangDa() : Toasts(130, 3) { standInColumn(*this, Rank::News, Anchor::Near, 50); }

// The announcements lie below the windows, so that they don't disturb the player. He finds them in the chat as well.
void NewErrFangDa::push(const std::string& text) {
    auto& windows = DialogManager::current();
    auto& announced = shownOn<NewErrFangDa>(windows);
    windows.setChildIndex(announced, 0);
    announced.offer(text);
}

void NewErrFangDa::come(UIBase3D& line) {
    Tween::to(line, 0.1, {.x = -65, .y = bottomTextY_ - 15, .scale = 1.3}, then(&NewErrFangDa::slideText));
}
