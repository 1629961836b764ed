#pragma once
#include "velm/Button.h"

// One of several, of which its RadioGroup keeps a single one selected.
class RadioButton : public Button {
public:
    using Button::Button;
    // What it stands for; its text unless it is said.
    const std::string& value() const { return value_.empty() ? label() : value_; }
    void value(std::string_view value) { value_ = value; }

private:
    std::string value_;
};
