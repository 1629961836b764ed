#pragma once
#include "velm/Group.h"

// The buttons that switch between the pages of a window.
class Tab : public Group {
public:
    Tab() { direction("horizontal"); }

    // Of all its buttons.
    void skin(std::string_view skin);
    void labelColors(std::string_view colors);
};
