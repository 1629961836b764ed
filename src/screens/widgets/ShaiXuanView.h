#pragma once
#include "hanghui_cangkutipsUI.h"

// What a list may be filtered by: {job}, 0 for all classes; {cid}, an item; {qujian, lvl: [low, high]}, a range of
// levels; {lvl, isDown}, the highest level, or else the lowest one, -1 for all. Levels above 1000 are transmigration
// levels.
std::string filterText(const Value& filter);

// The filters that one can choose from, at the button that opens them. Scripts use it; the game's own lists have a
// combo box.
class ShaiXuanView : public hanghui_cangkutipsUI {
public:
    explicit ShaiXuanView(UIBase3D* button);

    // Hears the filter that was tapped.
    void clickHan(Callback handler) { chosen_ = std::move(handler); }
    // Above the button. Levels get a last row for all of them.
    void array(const Value& filters);
    // Beside it.
    void cidArrau(const Value& filters);

private:
    void show(std::vector<Value> filters);

    const std::shared_ptr<UIBase3D> button_;
    Callback chosen_;
};
