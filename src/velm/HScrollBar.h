/*
 * A ScrollBar that passes "horizontal" to its base constructor.
 */
#pragma once
#include "velm/ScrollBar.h"

class HScrollBar : public ScrollBar {
public:
    HScrollBar() : ScrollBar("horizontal") {}
};
