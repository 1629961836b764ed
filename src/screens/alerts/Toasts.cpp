#include "screens/alerts/Toasts.h"

#include "base/lists.h"
#include "screens/Column.h"
#include "velm/DialogManager.h"
#include "velm/Image.h"
#include "velm/Tween.h"
#include "velm/UILabel.h"

namespace {

constexpr double lineWidth = 400, lineHeight = 34, textWidth = 800;
constexpr double linesShown = 3.8;  // the height of so many lines is the base line's
constexpr int stepFrames = 15;
constexpr int stay = 2000, leave = 1000;  // milliseconds until the first line goes, and each one after it
constexpr size_t mostWaiting = 30;        // who strikes down many at once would read of it for minutes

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

// They live as long as the windows.
template <class Kind> Kind& shownOn(Box& sheet) {
    if (Node3D* known = sheet.getChildByName(className<Kind>())) return static_cast<Kind&>(*known);
    auto& made = sheet.add<Kind>();
    made.name = className<Kind>();
    return made;
}

}  // namespace

Toasts::Toasts(double bottomTextY, int longest, double wide) : bottomTextY_(bottomTextY), longest_(longest) {
    mouseChildren = false;
    setSize(wide, bottomTextY);
}

void Toasts::tell(const std::string& text) {
    if (std::exchange(ispush_, false)) return pushText(text);
    strArr_.push_back(text);
    if (strArr_.size() > mostWaiting) strArr_.pop_front();
}

void Toasts::offer(const std::string& text) {
    if (ispush_ ? text != flystr_ : !has(strArr_, text)) tell(text);
}

void Toasts::clear() {
    strArr_.clear();
    flystr_.clear();
    ispush_ = true;
    clearTimer(&Toasts::oncomplete);
    clearTimer(&Toasts::removeTop);
    removeAllChild();
}

std::shared_ptr<UIBase3D> Toasts::makeLine(const std::string& text) const { return make<AlertTextItem>(text); }

void Toasts::pushText(const std::string& text) {
    if (numChildren() >= longest_) removeChildAt(0);
    auto line = makeLine(text);
    addChild(line);
    line->y(bottomTextY_);
    flystr_ = text;
    come(*line);
    doFrameLoop(stepFrames, &Toasts::oncomplete);
}

void Toasts::slideText() {
    double y = bottomTextY_;
    for (int i = numChildren(); i-- > 0;)
        Tween::to(*getChildAt(i), 0.3, {.x = 0, .y = y -= bottomTextY_ / linesShown, .scale = 1});
}

void Toasts::oncomplete() {
    if (!strArr_.empty()) {
        std::string next = std::move(strArr_.front());
        strArr_.pop_front();
        return pushText(next);
    }
    ispush_ = true;
    clearTimer(&Toasts::oncomplete);
    doOnce(stay, &Toasts::removeTop);
}

void Toasts::removeTop() {
    flystr_.clear();
    removeChildAt(0);
    if (numChildren()) doOnce(leave, &Toasts::removeTop);  // else it would take the next one as soon as it has come
}

NewsErrAlert::NewsErrAlert() : Toasts(140, 4) { standInColumn(*this, Rank::Message, Anchor::Far, 140); }

void NewsErrAlert::push(const std::string& text) {
    shownOn<NewsErrAlert>(DialogManager::current().getTextBox()).offer(text);
}

NewErrFangDa::NewErrFangDa() : Toasts(130, 3) { standInColumn(*this, Rank::News, Anchor::Near, 50); }

// Whoever reads a window isn't disturbed: the chat has them as well.
void NewErrFangDa::push(const std::string& text) {
    auto& windows = DialogManager::current();
    auto& announced = shownOn<NewErrFangDa>(windows);
    windows.setChildIndex(announced, 0);
    announced.offer(text);
}

void NewErrFangDa::come(UIBase3D& line) {
    Tween::to(line, 0.1, {.x = -65, .y = bottomTextY_ - 15, .scale = 1.3}, then(&NewErrFangDa::slideText));
}
