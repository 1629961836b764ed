#pragma once
#include "screens/widgets/attributes.h"
#include "velm/Panel.h"

class VBox;

// A scrolling list of attributes. Beside each value may stand the value after the next upgrade.
class ProPanlView : public Panel {
public:
    ProPanlView();
    // Takes the place and the size of a part of the layout, which is removed.
    explicit ProPanlView(UIBase3D& placeholder);

    // With `owned` false the attributes are grey, because the player doesn't have them yet, and `next` isn't shown.
    void setData(const std::vector<Attribute>& now, const std::vector<Attribute>& next = {}, bool owned = true);
    // The next values are the present ones multiplied by `factor`. 0 shows none.
    void setMoreNext(const std::vector<Attribute>& now, double factor, bool owned = true);

    int gagX = 70;  // how far rows without a next value are moved to the right

private:
    VBox& rows_;
};
