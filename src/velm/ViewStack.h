#pragma once
#include "velm/Box.h"

// Shows one of several pages, which are its children "item0", "item1" and so on. To switch the pages by a tab:
//   tab.selectHandler(stack.setIndexHandler())
class ViewStack : public Box {
public:
    void initItems() override;

    const std::vector<std::shared_ptr<UIBase3D>>& items() const { return items_; }
    void addItem(std::shared_ptr<UIBase3D> view);
    int selectedIndex() const { return selectedIndex_; }
    void selectedIndex(int index);
    UIBase3D* selection() const;
    Callback setIndexHandler() {
        return then([this](int index) { selectedIndex(index); });
    }

private:
    std::vector<std::shared_ptr<UIBase3D>> items_;
    int selectedIndex_ = 0;
};
