#pragma once
#include "velm/Box.h"

// Buttons of which one stays selected: the children called "item0", "item1" and so on.
class Group : public Box {
public:
    void initItems() override;

    // -1: none.
    int selectedIndex() const { return selectedIndex_; }
    void selectedIndex(int index);
    UIBase3D* selection() const;
    void selection(const UIBase3D& item);
    // Hears the new index.
    void selectHandler(Callback handler) { select_ = std::move(handler); }

    const std::vector<std::shared_ptr<UIBase3D>>& items() const { return items_; }
    // Behind the others, and gives its index.
    int addItem(std::shared_ptr<UIBase3D> item, bool autoLayOut = true);
    void delItem(UIBase3D& item, bool autoLayOut = true);
    // Buttons with these texts in place of all that it has: "first,second".
    const std::string& labels() const { return labels_; }
    void labels(std::string_view labels);
    // Of all its buttons.
    const std::string& skin() const { return skin_; }
    void skin(std::string_view skin);
    void labelColors(std::string_view colors);
    // "horizontal", or one below the other.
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
    virtual void changeLabels();  // how the buttons look or stand has changed
    virtual std::shared_ptr<UIBase3D> createItem(std::string_view label) const;
    void arrange();  // one behind the other
    // From one button to the next.
    double step(const UIBase3D& item) const;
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
