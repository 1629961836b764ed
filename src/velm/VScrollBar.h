/*
 * A ScrollBar whose direction is fixed as vertical by its constructor.
 */
#pragma once
#include "velm/ScrollBar.h"

class VScrollBar : public ScrollBar {
public:
    VScrollBar() : ScrollBar("vertical") {}
};
