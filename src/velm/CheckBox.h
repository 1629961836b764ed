#pragma once
#include "velm/Button.h"

// A box that the player ticks by a tap. Its label stands on the right.
class CheckBox : public Button {
public:
    explicit CheckBox(std::string_view skin = {}, std::string_view label = {});

    void receive(const UIMouseEvent& event) override;
    using Button::dataSource;
    void dataSource(const Value& ticked) override;
    // Moves the label by these distances to the right, down, left and up. Only scripts call it.
    void labelMarginNew(const std::array<double, 4>& margins);

protected:
    void makeLabel() override;
    void placeLabel(double scale) override;

private:
    double labelX_ = 0, labelY_ = 0;
};
