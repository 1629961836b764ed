/*
 * Translates between the selected button of a group and that button's value, for layouts and
 * scripts. Reading asks the selected button, and writing selects the first button that has the
 * value.
 */
#include "velm/RadioGroup.h"

#include "velm/Properties.h"
#include "velm/RadioButton.h"

static const Properties<RadioButton> radioButtonProperties{{"value", &RadioButton::value, &RadioButton::value}};
static const Properties<RadioGroup> radioGroupProperties{
    {"selectedValue", &RadioGroup::selectedValue, &RadioGroup::selectedValue}};

std::string RadioGroup::selectedValue() const {
    auto* button = dynamic_cast<RadioButton*>(selection());
    return button ? button->value() : "";
}

void RadioGroup::selectedValue(std::string_view value) {
    // A value that no button has leaves the selection as it is.
    for (size_t i = 0; i < items().size(); ++i) {
        auto* button = dynamic_cast<RadioButton*>(items()[i].get());
        if (button && button->value() == value) return selectedIndex(static_cast<int>(i));
    }
}
