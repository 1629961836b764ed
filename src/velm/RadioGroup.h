#pragma once
#include "velm/Group.h"
#include "velm/RadioButton.h"

class RadioGroup : public Group {
public:
    RadioGroup() { direction("horizontal"); }

    // The value of the selected button. Empty when no button is selected.
    std::string selectedValue() const;
    void selectedValue(std::string_view value);

protected:
    std::shared_ptr<UIBase3D> createItem(std::string_view label) const override { return make<RadioButton>("", label); }
};
