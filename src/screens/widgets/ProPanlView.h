#pragma once
#include "screens/widgets/attributes.h"
#include "velm/Panel.h"

class VBox;

// Attributes that scroll, each with what it becomes beside it.
class ProPanlView : public Panel {
public:
    ProPanlView();
    // Where a part of a layout keeps the place free, and as large.
    explicit ProPanlView(UIBase3D& placeholder);

    // Without `owned` they are grey, and only tell what there could be.
    void setData(const std::vector<Attribute>& now, const std::vector<Attribute>& next = {}, bool owned = true);
    // What they become is so many times as much.
    void setMoreNext(const std::vector<Attribute>& now, double factor, bool owned = true);

    int gagX = 70;  // how far those move to the right that have nothing beside them

private:
    VBox& rows_;
};
