#pragma once
#include "velm/Box.h"

// A group of buttons of which one is selected. The buttons are the children named "item0", "item1" and so on.
class Group : public Box {
public:
    void initItems() override;

    // The index of the selected button; -1: none is selected.
    int selectedIndex() const { return selectedIndex_; }
    void selectedIndex(int index);
    UIBase3D* selection() const;
    void selection(const UIBase3D& item);
    // The callback takes the new index.
    void selectHandler(Callback handler) { select_ = std::move(handler); }

    const std::vector<std::shared_ptr<UIBase3D>>& items() const { return items_; }
    // Adds a button behind the others and returns its index. With `autoLayOut` it is placed next to the last one.
    int addItem(std::shared_ptr<UIBase3D> item, bool autoLayOut = true);
    // Removes a button. With `autoLayOut` those behind it move up.
    void delItem(UIBase3D& item, bool autoLayOut = true);
    // Replaces all buttons by new ones with these comma-separated texts: "first,second".
    const std::string& labels() const { return labels_; }
    void labels(std::string_view labels);
    // The picture of all buttons.
    const std::string& skin() const { return skin_; }
    void skin(std::string_view skin);
    void labelColors(std::string_view colors);
    // The direction in which the buttons are placed: "horizontal" or "vertical".
    const char* direction() const { return horizontal_ ? "horizontal" : "vertical"; }
    void direction(std::string_view direction) {
        horizontal_ = direction == "horizontal";
        changeLabels();
    }
    double space() const { return space_; }
    void space(double gap) {
        space_ = gap;
        changeLabels();
    }

protected:
    // Called when the look, the direction or the gap of the buttons has changed, to place them again.
    virtual void changeLabels();
    virtual std::shared_ptr<UIBase3D> createItem(std::string_view label) const;
    void arrange();                           // places all buttons in a row or column
    double step(const UIBase3D& item) const;  // the distance from the start of this button to the start of the next
    bool horizontal() const { return horizontal_; }

private:
    void itemClick(int64_t index);

    std::vector<std::shared_ptr<UIBase3D>> items_;
    Callback select_;
    std::string skin_, labels_;
    int selectedIndex_ = -1;
    double space_ = 0;
    bool horizontal_ = false;
};
