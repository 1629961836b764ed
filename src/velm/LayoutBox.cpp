/*
 * Ties property names to the box's accessors, whose setters also schedule a new arrangement, and
 * collects the children to arrange.
 */
#include "velm/LayoutBox.h"

#include "velm/Properties.h"

static const Properties<LayoutBox> layoutBoxProperties{{"space", &LayoutBox::space, &LayoutBox::space},
                                                       {"align", &LayoutBox::align, &LayoutBox::align}};

// The pointers don't own the children, so don't keep them beyond one arrangement.
std::vector<UIBase3D*> LayoutBox::items() const {
    std::vector<UIBase3D*> all;
    eachComponent([&](UIBase3D& child) { all.push_back(&child); });
    return all;
}
