#include "velm/TipManager.h"

#include "base/text.h"
#include "config/Config.h"
#include "velm/Image.h"
#include "velm/StageObj.h"
#include "velm/Styles.h"
#include "velm/UILabel.h"
#include "velm/UIMouseMgr.h"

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
    auto& veil = box_->add<Image>("1");
    veil.setSize(largerThanAnyCanvas, largerThanAnyCanvas);
    veil.setPosition(-largerThanAnyCanvas / 2, -largerThanAnyCanvas / 2);
    veil.color(0);
    veil.alpha(0.4);
    background_ = &box_->add<Image>("png.hanghui.xuanzhekuan");
    background_->sizeGrid({14, 14, 14, 14});
    label_ = &box_->add<UILabel>();
    label_->setPosition(10, 5);
    label_->width(600);
    label_->color(Styles::tipTextColor);
    label_->size(20);
    label_->wordWrap(true);
    label_->isHtml(true);
}

void TipManager::showTip(const Tip& tip) {
    tip.own();
    std::string text = replaceAll(tip.text, "\\n", "\n");
    if (text.starts_with('#') && !texts_.s(text).empty()) text = texts_.s(text);
    if (text.empty()) return;
    if (defaultTipHandler.alive()) defaultTipHandler(text);
    else showText(text);
}

void TipManager::showText(const std::string& text) {
    if (!box_) build();
    isShowTips = true;
    UIMouseMgr::stage.add(UIEvent::mouseDown, then(&TipManager::closeAll));
    label_->text(text);
    constexpr double marginX = 22, marginY = 20, narrowest = 222, widest = 615;
    double textWidth = label_->textWidth(), backgroundWidth = textWidth + marginX;
    if (textWidth < 200) backgroundWidth = narrowest;
    if (textWidth > 600) backgroundWidth = widest;
    background_->setSize(backgroundWidth, label_->textHeight() + marginY);
    add(std::shared_ptr<Node3D>(box_));
    updateLayout();
}

void TipManager::updateLayout() {
    if (!background_) return;
    double freeWidth = StageObj::startWidth - background_->width(),
           freeHeight = StageObj::startHeight - background_->height();
    if (Config::tipFollowMove) {
        UIPoint mouse = StageObj::toUI(UIMouseMgr::place(UIMouseMgr::last));
        x(std::clamp(mouse.x, 0., std::max(freeWidth, 0.)));
        y(std::clamp(mouse.y, 0., std::max(freeHeight, 0.)));
        return;
    }
    x(freeWidth / 2);
    y(freeHeight / 2);
}

void TipManager::closeAll() {
    isShowTips = false;
    target.reset();
    UIMouseMgr::stage.remove(UIEvent::mouseDown, then(&TipManager::closeAll));
    removeAllChild();
}
