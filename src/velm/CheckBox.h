#pragma once
#include "velm/Button.h"

// A box that a tap ticks, with its text on the right.
class CheckBox : public Button {
public:
    explicit CheckBox(std::string_view skin = {}, std::string_view label = {});

    void receive(const UIMouseEvent& event) override;
    using Button::dataSource;
    void dataSource(const Value& ticked) override;

protected:
    void makeLabel() override;
    void placeLabel(double scale) override;
};
