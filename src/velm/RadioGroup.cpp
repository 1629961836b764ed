#include "velm/RadioGroup.h"

#include "velm/Properties.h"
#include "velm/RadioButton.h"

bool RadioGroup::set(std::string_view property, std::string_view value) {
    static const Properties<RadioGroup> own = {{"selectedValue", &RadioGroup::selectedValue}};
    return own.set(*this, property, value) || Group::set(property, value);
}

std::string RadioGroup::selectedValue() const {
    auto* button = dynamic_cast<RadioButton*>(selection());
    return button ? button->value() : "";
}

void RadioGroup::selectedValue(std::string_view value) {
    for (size_t i = 0; i < items().size(); ++i) {
        auto* button = dynamic_cast<RadioButton*>(items()[i].get());
        if (button && button->value() == value) return selectedIndex(static_cast<int>(i));
    }
}
