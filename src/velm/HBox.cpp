#include "velm/HBox.h"

#include "base/lists.h"
#include "velm/Properties.h"

bool HBox::set(std::string_view property, std::string_view value) {
    static const Properties<HBox> own = {{"autoWidth", &HBox::autoWidth}};
    return own.set(*this, property, value) || LayoutBox::set(property, value);
}

void HBox::changeItems() {
    auto all = items();
    double highest = 0, x = 0;
    for (const UIBase3D* item : all) highest = std::max(highest, item->measureHeight());
    sortBy(all, [](const UIBase3D* item) { return item->x(); });
    for (UIBase3D* item : all) {
        item->x(x);
        x += item->measureWidth() + space();
        double rest = highest - item->measureHeight();
        if (align() == "top") item->y(0);
        else if (align() == "middle") item->y(rest / 2);
        else if (align() == "bottom") item->y(rest);
    }
    if (autoWidth_ && x != 0) width(x);
}
