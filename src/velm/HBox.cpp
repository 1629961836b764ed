#include "velm/HBox.h"

#include "base/lists.h"
#include "velm/Properties.h"

static const Properties<HBox> hBoxProperties{{"autoWidth", &HBox::autoWidth, &HBox::autoWidth}};

void HBox::changeItems() {
    auto all = items();
    double rowHeight = 0, x = 0;
    for (const UIBase3D* item : all) rowHeight = std::max(rowHeight, item->measureHeight());
    sortBy(all, [](const UIBase3D* item) { return item->x(); });
    for (UIBase3D* item : all) {
        item->x(x);
        x += item->measureWidth() + space();
        double freeHeight = rowHeight - item->measureHeight();
        if (align() == "top") item->y(0);
        else if (align() == "middle") item->y(freeHeight / 2);
        else if (align() == "bottom") item->y(freeHeight);
    }
    if (autoWidth_ && x != 0) width(x);  // with the gap behind the last child
}
