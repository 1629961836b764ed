#pragma once
#include "velm/Button.h"

// A text that can be tapped.
class LinkButton : public Button {
public:
    explicit LinkButton(std::string_view label = {}) {
        if (!label.empty()) this->label(label);
    }

protected:
    void makeLabel() override {
        Button::makeLabel();
        uilabel->align("left");
    }
    void placeLabel(double) override { uirect = Rectangle{0, 0, uilabel->textWidth(), uilabel->textHeight()}; }
};
