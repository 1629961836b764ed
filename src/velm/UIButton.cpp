#include "velm/UIButton.h"

#include "base/text.h"
#include "velm/Asker.h"
#include "velm/HeXie.h"
#include "velm/Properties.h"
#include "velm/Styles.h"
#include "velm/Taps.h"
#include "velm/UIMouseMgr.h"

UIButton::UIButton()
    : labelColor_(Styles::buttonLabelColor), stateNum_(Styles::buttonStateNum), labelSize_(Styles::fontSize) {
    image.mouseEnabled = false;  // or else it takes taps for a button that takes none
}

static const Properties<UIButton> buttonProperties{
    {"skin", &UIButton::skin, &UIButton::skin},
    {"stateNum", &UIButton::stateNum, &UIButton::stateNum},
    {"sizeGrid", &UIButton::sizeGrid},
    {"label", &UIButton::label, &UIButton::label},
    {"labelSize", &UIButton::labelSize, &UIButton::labelSize},
    {"labelColors", &UIButton::labelColors},
    {"scaleEffect", &UIButton::scaleEffect},
    {"labelOffsetY", &UIButton::labelOffsetY},
};

void UIButton::skin(std::string_view skin) {
    image.skin(skin);
    if (skin == "png.comp.btn.btn_guanbi") quick(true);  // he closes one window after the other
    stateNum(stateNum_);
}

void UIButton::stateNum(int strips) {
    stateNum_ = std::max(strips, 1);
    scaleEffect = stateNum_ == 1;
    changeState();
    if (!skin().starts_with("png.comp.btn.")) return;
    double corner = image.imageWidth() > image.imageHeight() ? 12 : 0;  // a sign would be torn apart
    image.sizeGrid({corner, corner, corner, corner});
}

void UIButton::label(std::string_view text) {
    std::string before = Taps::saidOn(this);
    label_ = HeXie::active() ? HeXie::hexie(text) : text;
    if (!uilabel) makeLabel();
    else if (Asker::current.expired() && Taps::saidOn(this) != before) Taps::appeared(*this);
    uilabel->show(label_);
    placeLabel(1);
}

// The text stands on a point, so that it stays in the middle whatever its length.
void UIButton::makeLabel() {
    uilabel = &add<UILabel>();
    uilabel->align("center");
    uilabel->setSize(0, 0);
    uilabel->color(labelColor_);
    uilabel->size(labelSize_);
}

void UIButton::labelSize(int size) {
    labelSize_ = size;
    if (!uilabel) return;
    uilabel->size(size);
    placeLabel(1);
}

void UIButton::labelColors(std::string_view colors) {
    labelColor_ = fromText<uint32_t>(split(colors, ',').front()) & 0xFFFFFF;
    if (uilabel) uilabel->color(labelColor_);
}

void UIButton::selected(bool on) {
    toggle(true);
    UIBase3D::selected(on);
    changeState();
}

void UIButton::receive(const UIMouseEvent& event) {
    switch (event.type) {
        case UIEvent::mouseDown: press(); break;
        case UIEvent::rollOver: look(isDown, true); break;
        case UIEvent::rollOut: look(false, false); break;
        default: break;
    }
    UIBase3D::receive(event);
}

// The finger may be lifted anywhere.
void UIButton::press() {
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&UIButton::release));
    look(true, isRollOver);
}

void UIButton::release() {
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&UIButton::release));
    look(false, false);
}

void UIButton::look(bool down, bool over) {
    if (isDown == down && isRollOver == over) return;
    isDown = down;
    isRollOver = over;
    callLater(&UIButton::changeState);
}

void UIButton::changeState() {
    if (toggle()) {
        isDown = selected();
        isRollOver = false;
    }
    int state = isDown ? isRollOver ? 3 : 2 : isRollOver ? 1 : 0;
    double size = toggle() || !scaleEffect || !state ? 1 : state == 3 ? 0.8 : 0.9;
    image.setUVRect(0, std::min(state, stateNum_ - 1) / double(stateNum_), 1, 1.0 / stateNum_);
    double w = width(), h = height();           // of one strip
    if (w > 0) size = 1 + (size - 1) * 40 / w;  // large buttons don't shrink more than small ones
    image.setPosition(w * (1 - size) / 2, h * (1 - size) / 2);
    if (size != 1 || width_ || height_) image.setSize(w * size, h * size);
    else image.setSize(NAN, NAN);
    // Also where the picture shrinks away from the finger, and a little beside what is too small for a thumb.
    constexpr double thumb = 48, most = 6;
    double left = std::clamp((thumb - w) / 2, 0., most), above = std::clamp((thumb - h) / 2, 0., most);
    uirect = Rectangle{-left, -above, w + 2 * left, h + 2 * above};
    if (uilabel) placeLabel(size);
}

void UIButton::placeLabel(double scale) {
    uilabel->scale(scale);
    uilabel->x(image.x() + scale * width() / 2);
    uilabel->y(image.y() + scale * (height() / 2 - uilabel->textHeight() / 2 + labelOffsetY));
}
