#include "velm/TipManager.h"

#include "base/text.h"
#include "config/Config.h"
#include "velm/Image.h"
#include "velm/StageObj.h"
#include "velm/Styles.h"
#include "velm/UILabel.h"
#include "velm/UIMouseMgr.h"

static constexpr double widestText = 600;  // a longer text gets several lines

TipManager::TipManager() {
    mouseEnabled = mouseChildren = false;
    isShowTips = false;  // the last session may have ended while a tip was shown
    UIMouseMgr::stage.add(UIEvent::showTip, then(&TipManager::showTip));
    UIMouseMgr::stage.add(UIEvent::mouseMove, then(&TipManager::updateLayout));
    UIMouseMgr::stage.add(UIEvent::hideTip, then(&TipManager::closeAll));
}

// Creates the text of the tip on its background, and a veil that darkens the rest of the screen.
void TipManager::build() {
    constexpr double largerThanAnyCanvas = 5000;
    box_ = make<UIBase3D>();
    auto& veil = box_->add<Image>("1");  // a plain area
    veil.setSize(largerThanAnyCanvas, largerThanAnyCanvas);
    veil.setPosition(-largerThanAnyCanvas / 2, -largerThanAnyCanvas / 2);
    veil.color(0);
    veil.alpha(0.4);
    background_ = &box_->add<Image>("png.hanghui.xuanzhekuan");
    background_->sizeGrid({14, 14, 14, 14});  // the corners aren't stretched with the rest
    label_ = &box_->add<UILabel>();
    label_->setPosition(10, 5);
    label_->width(widestText);
    label_->color(Styles::tipTextColor);
    label_->size(20);
    label_->wordWrap(true);
    label_->isHtml(true);
}

void TipManager::showTip(const Tip& tip) {
    tip.own();  // does nothing when the tip is a text
    std::string text = replaceAll(tip.text, "\\n", "\n");
    bool isKey = text.starts_with('#') && !texts_.s(text).empty();
    if (isKey) text = texts_.s(text);
    if (text.empty()) return;
    if (defaultTipHandler.alive()) defaultTipHandler(text);
    else showText(text);
}

// The width of the background for a text of this width.
static double backgroundWidth(double textWidth) {
    constexpr double margin = 22, narrowestText = 200, narrowest = narrowestText + margin, widest = 615;
    if (textWidth < narrowestText) return narrowest;
    if (textWidth > widestText) return widest;
    return textWidth + margin;
}

// Shows the tip until the player touches the screen again.
void TipManager::showText(const std::string& text) {
    constexpr double marginY = 20;
    if (!box_) build();
    isShowTips = true;
    UIMouseMgr::stage.add(UIEvent::mouseDown, then(&TipManager::closeAll));
    label_->text(text);
    background_->setSize(backgroundWidth(label_->textWidth()), label_->textHeight() + marginY);
    add(std::shared_ptr<Node3D>(box_));
    updateLayout();
}

void TipManager::updateLayout() {
    bool wasEverShown = background_ != nullptr;
    if (!wasEverShown) return;
    double freeWidth = StageObj::startWidth - background_->width();
    double freeHeight = StageObj::startHeight - background_->height();
    UIPoint place{.x = freeWidth / 2, .y = freeHeight / 2};  // in the middle
    if (Config::tipFollowMove) {
        UIPoint mouse = StageObj::toUI(UIMouseMgr::place(UIMouseMgr::last));
        place.x = std::clamp(mouse.x, 0., std::max(freeWidth, 0.));
        place.y = std::clamp(mouse.y, 0., std::max(freeHeight, 0.));
    }
    x(place.x);
    y(place.y);
}

void TipManager::closeAll() {
    isShowTips = false;
    target.reset();
    UIMouseMgr::stage.remove(UIEvent::mouseDown, then(&TipManager::closeAll));
    removeAllChild();
}
