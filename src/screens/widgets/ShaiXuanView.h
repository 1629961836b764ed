#pragma once
#include "hanghui_cangkutipsUI.h"

// The text of a filter for a list. A filter is a record with these fields:
// - {job}: a class of players, 0 for all classes;
// - {cid}: an item;
// - {qujian, lvl: [low, high]}: a range of levels;
// - {lvl, isDown}: the highest level if `isDown` is true, or else the lowest one; -1 for all levels.
// Levels above 1000 are transmigration levels.
std::string filterText(const Value& filter);

// A menu with filters for a list. It is only for scripts. The game's own lists use a ComboBox.
class ShaiXuanView : public hanghui_cangkutipsUI {
public:
    // The menu opens beside this button.
    explicit ShaiXuanView(UIBase3D* button);

    // The handler is called with the filter that the player has tapped.
    void clickHan(Callback handler) { chosen_ = std::move(handler); }
    // Shows filters above the button. After filters for levels comes one for all levels.
    void array(const Value& filters);
    // Shows filters at the right of the button.
    void cidArrau(const Value& filters);

private:
    void show(std::vector<Value> filters);

    const std::shared_ptr<UIBase3D> button_;
    Callback chosen_;
};
