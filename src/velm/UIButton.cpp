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
    image.mouseEnabled = false;  // touches go to the button, which may be disabled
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
    if (skin == "png.comp.btn.btn_guanbi") quick(true);  // close button: players close several windows by quick taps
    stateNum(stateNum_);
}

void UIButton::stateNum(int strips) {
    stateNum_ = std::max(strips, 1);
    scaleEffect = stateNum_ == 1;
    changeState();
    if (!skin().starts_with("png.comp.btn.")) return;
    // Wide buttons are stretched without their corners. Others show a symbol, which is scaled as a whole.
    bool isWide = image.imageWidth() > image.imageHeight();
    double corner = isWide ? 12 : 0;
    image.sizeGrid({corner, corner, corner, corner});
}

void UIButton::label(std::string_view text) {
    std::string wordsBefore = Taps::saidOn(this);  // the label without its digits, which may be a changing count
    label_ = HeXie::active() ? HeXie::hexie(text) : text;
    bool hasChangedByItself = Asker::current.expired() && Taps::saidOn(this) != wordsBefore;
    if (!uilabel) makeLabel();
    else if (hasChangedByItself) Taps::appeared(*this);  // the player may be about to tap what it said before
    uilabel->show(label_);
    placeLabel(1);
}

// The label has no width, and its text is centered on this point. So the text stays in the middle whatever its length.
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
        case UIEvent::rollOver: setState(isDown, true); break;
        case UIEvent::rollOut: setState(false, false); break;
        default: break;
    }
    UIBase3D::receive(event);
}

void UIButton::press() {
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&UIButton::release));  // the finger may be lifted beside the button
    setState(true, isRollOver);
}

void UIButton::release() {
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&UIButton::release));
    setState(false, false);
}

void UIButton::setState(bool down, bool over) {
    if (isDown == down && isRollOver == over) return;
    isDown = down;
    isRollOver = over;
    callLater(&UIButton::changeState);
}

// The scale in which the picture is drawn in the current state. Large buttons shrink by as many pixels as small ones.
double UIButton::imageScale() const {
    constexpr double usualWidth = 40, usualScale = 0.9, smallestScale = 0.8;
    bool isTouched = isDown || isRollOver;
    if (toggle() || !scaleEffect || !isTouched) return 1;
    double scale = isDown && isRollOver ? smallestScale : usualScale;
    return width() > 0 ? 1 + (scale - 1) * usualWidth / width() : scale;
}

// A button that is small for a thumb has a hit area that is a little larger than the button. The area doesn't shrink
// with the picture.
static Rectangle hitArea(double buttonWidth, double buttonHeight) {
    constexpr double thumb = 48, largestMargin = 6;
    double marginX = std::clamp((thumb - buttonWidth) / 2, 0., largestMargin);
    double marginY = std::clamp((thumb - buttonHeight) / 2, 0., largestMargin);
    return {-marginX, -marginY, buttonWidth + 2 * marginX, buttonHeight + 2 * marginY};
}

// Shows the strip of the picture for the current state, and shrinks the picture and the label if it is pressed.
void UIButton::changeState() {
    if (toggle()) {  // it looks pressed while it is selected
        isDown = selected();
        isRollOver = false;
    }
    showStrip();
    double buttonWidth = width(), buttonHeight = height(), scale = imageScale();
    image.setPosition(buttonWidth * (1 - scale) / 2, buttonHeight * (1 - scale) / 2);  // it shrinks towards its middle
    bool hasPictureSize = scale == 1 && !width_ && !height_;
    if (hasPictureSize) image.setSize(NAN, NAN);  // the size of the strip
    else image.setSize(buttonWidth * scale, buttonHeight * scale);
    uirect = hitArea(buttonWidth, buttonHeight);
    if (uilabel) placeLabel(scale);
}

// A picture with fewer strips than states shows the last one for the others.
void UIButton::showStrip() {
    int state = 0;  // normal
    if (isRollOver) state += 1;
    if (isDown) state += 2;
    int strip = std::min(state, stateNum_ - 1);
    double stripHeight = 1.0 / stateNum_;  // as a fraction of the picture
    image.setUVRect(0, strip / double(stateNum_), 1, stripHeight);
}

void UIButton::placeLabel(double scale) {
    uilabel->scale(scale);
    uilabel->x(image.x() + scale * width() / 2);
    uilabel->y(image.y() + scale * (height() / 2 - uilabel->textHeight() / 2 + labelOffsetY));
}
