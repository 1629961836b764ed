#include "velm/HBox.h"

#include "base/lists.h"
#include "velm/Properties.h"

static const Properties<HBox> hBoxProperties{{"autoWidth", &HBox::autoWidth, &HBox::autoWidth}};

// Places the children from left to right, and aligns them vertically within the height of the highest one.
void HBox::changeItems() {
    std::vector<UIBase3D*> row = items();
    double rowHeight = 0;
    for (const UIBase3D* item : row) rowHeight = std::max(rowHeight, item->measureHeight());
    sortBy(row, [](const UIBase3D* item) { return item->x(); });
    double nextX = 0;
    for (UIBase3D* item : row) {
        item->x(nextX);
        nextX += item->measureWidth() + space();
        double freeHeight = rowHeight - item->measureHeight();
        if (align() == "top") item->y(0);
        else if (align() == "middle") item->y(freeHeight / 2);
        else if (align() == "bottom") item->y(freeHeight);
    }
    double rowWidth = nextX;  // with the gap behind the last child
    if (autoWidth_ && rowWidth != 0) width(rowWidth);
}
