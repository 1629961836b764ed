#pragma once
#include "hanghui_cangkutipsUI.h"

// What a list may be filtered by: a class, an item, a range of levels, or the lowest or highest level. Levels above
// 1000 are transmigration levels.
struct Filter {
    enum Kind { Job, Item, Range, Lowest, Highest };
    Kind kind;
    int32_t value = 0;  // the class, 0 for all; the item; the lower level, -1 for all
    int32_t high = 0;   // the upper level of a range
    std::string str() const;
};

// The filters that one can choose from, at the button that opens them. The game's own lists have a combo box.
class ShaiXuanView : public hanghui_cangkutipsUI {
public:
    // Hears the Filter that was tapped.
    void clickHan(Callback handler) { chosen_ = std::move(handler); }
    // Above the button. Levels get a last row for all of them.
    void array(std::vector<Filter> filters, const UIBase3D& button);
    // Beside it.
    void cidArrau(std::vector<Filter> filters, const UIBase3D& button);

private:
    void show(std::vector<Filter> filters);
    void choose(int index);

    Callback chosen_;
};
