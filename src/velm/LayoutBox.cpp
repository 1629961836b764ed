#include "velm/LayoutBox.h"

#include "velm/Properties.h"

bool LayoutBox::set(std::string_view property, std::string_view value) {
    static const Properties<LayoutBox> own = {{"space", &LayoutBox::space}, {"align", &LayoutBox::align}};
    return own.set(*this, property, value) || Box::set(property, value);
}

std::vector<UIBase3D*> LayoutBox::items() const {
    std::vector<UIBase3D*> all;
    eachComponent([&](UIBase3D& child) { all.push_back(&child); });
    return all;
}
