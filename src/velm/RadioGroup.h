#pragma once
#include "velm/Group.h"

class RadioGroup : public Group {
public:
    RadioGroup() { direction("horizontal"); }

    // The value of the selected button; empty when none is.
    std::string selectedValue() const;
    void selectedValue(std::string_view value);
};
