/*
 * Flips its tick on a tap or takes it from data, and places its label beside the box.
 */
#include "velm/CheckBox.h"

#include "velm/Taps.h"
#include "velm/UIMouseMgr.h"

CheckBox::CheckBox(std::string_view skin, std::string_view label) {
    toggle(true);
    if (!skin.empty()) this->skin(skin);
    if (!label.empty()) this->label(label);
}

// UIBase3D ticks the box before it calls the click handler. A box without a handler is ticked here.
void CheckBox::receive(const UIMouseEvent& event) {
    // With a handler the tick has been flipped already; a second flip would undo it.
    if (event.type == UIEvent::click && !hasClickHandler()) {
        Taps::appeared(*this);
        selected(!selected());
    }
    Button::receive(event);
}

void CheckBox::dataSource(const Value& ticked) {
    Button::dataSource(ticked);
    // Of the texts, only "true" ticks the box.
    selected(ticked.kind() == Value::Text ? ticked.s() == "true" : ticked.b());
}

void CheckBox::makeLabel() {
    Button::makeLabel();
    uilabel->align("left");
}

void CheckBox::labelMarginNew(const std::array<double, 4>& margins) {
    if (!uilabel) return;
    // Margins of 10, 4, 2 and 1 move the label 8 to the right and 3 down.
    labelX_ = margins[0] - margins[2];
    labelY_ = margins[1] - margins[3];
    placeLabel(1);
}

void CheckBox::placeLabel(double) {
    uilabel->x(width() + labelX_);
    uilabel->y((height() - uilabel->textHeight()) / 2 + labelY_);
    if (uirect) uirect->width = width() + uilabel->textWidth() - uirect->x;
}
