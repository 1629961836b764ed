#pragma once
#include "velm/Button.h"

// A button that consists of a text only. Its hit area is the text.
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
