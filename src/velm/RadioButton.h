#pragma once
#include "velm/Button.h"

// A button of a RadioGroup, in which only one button is selected at a time.
class RadioButton : public Button {
public:
    using Button::Button;
    // The value that the group has while this button is selected. Without one it is the button's label.
    const std::string& value() const { return value_.empty() ? label() : value_; }
    void value(std::string_view value) { value_ = value; }

private:
    std::string value_;
};
