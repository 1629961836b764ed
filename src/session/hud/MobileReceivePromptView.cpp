#include "session/hud/MobileReceivePromptView.h"

#include "gamedata/Prompts.h"
#include "script/registry.h"
#include "script/session.h"
#include "velm/Image.h"
#include "velm/Label.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"
#include "world/DisplaySettings.h"

namespace {

constexpr double fromRight = 410, fromTop = 250, bottomTextY = 110, lineHeight = 22, margin = 30;
constexpr size_t most = 3;
constexpr int framesBetween = 15, seen = 2000, promptGap = 1000;

}  // namespace

MobileReceivePromptView::MobileReceivePromptView() {
    mouseEnabled = mouseChildren = false;
    place();
}

void MobileReceivePromptView::updateLayout() {
    UIBase3D::updateLayout();
    place();
}

void MobileReceivePromptView::place() {
    setPosition(StageObj::startWidth - fromRight - DisplaySettings::getOff(), fromTop);
}

void MobileReceivePromptView::push(const std::string& text) {
    if (std::exchange(ispush_, false)) pushText(text);
    else strArr_.push_back(text);
}

void MobileReceivePromptView::pushText(const std::string& text) {
    if (lines_.size() == most) removeTop();
    auto line = make<Label>();
    line->size(20), line->color(0xDCC587), line->isHtml(true);
    line->setSize(250, 28);
    line->text(text);
    line->y(bottomTextY);
    auto ground = make<Image>("png.comp.xiaoxibeijing");  // or one couldn't read it on the grass
    ground->setSize(line->textWidth() + 2 * margin, lineHeight);
    ground->setPosition(-margin, 2);
    line->addChildAt(ground, 0);
    addChild(line);
    lines_.push_back(line);
    for (size_t i = 0; i < lines_.size(); ++i)
        Tween::to(*lines_[i], .3, {.y = bottomTextY - static_cast<double>(lines_.size() - i) * lineHeight});
    doFrameLoop(framesBetween, &MobileReceivePromptView::feed);
}

void MobileReceivePromptView::feed() {
    if (!strArr_.empty()) {
        std::string next = strArr_.front();
        strArr_.pop_front();
        return pushText(next);
    }
    ispush_ = true;
    clearTimer(&MobileReceivePromptView::feed);
    doOnce(seen, &MobileReceivePromptView::removeTop);
}

void MobileReceivePromptView::removeTop() {
    if (lines_.empty()) return;
    lines_.front()->removeSelf();
    lines_.pop_front();
    if (!lines_.empty()) doOnce(promptGap, &MobileReceivePromptView::removeTop);
}

static const Registered<MobileReceivePromptView> mobileReceivePromptView;
static const Answer told(Prompts::received,
                         [](const std::string& text) { session<MobileReceivePromptView>().push(text); });
