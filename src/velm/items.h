#pragma once
#include "velm/UIBase3D.h"

// Returns the children that are named "item0", "item1" and so on, up to the first missing number.
inline std::vector<std::shared_ptr<UIBase3D>> namedItems(const Node3D& parent) {
    std::vector<std::shared_ptr<UIBase3D>> items;
    while (auto* item = dynamic_cast<UIBase3D*>(parent.getChildByName("item" + std::to_string(items.size()))))
        items.push_back(std::static_pointer_cast<UIBase3D>(item->self()));
    return items;
}

// Null when the index is out of range.
inline UIBase3D* itemAt(const std::vector<std::shared_ptr<UIBase3D>>& items, int index) {
    return index < 0 || index >= static_cast<int>(items.size()) ? nullptr : items[index].get();
}

// Returns -1 when `items` doesn't contain the item.
inline int indexOf(const std::vector<std::shared_ptr<UIBase3D>>& items, const UIBase3D& item) {
    auto found = std::ranges::find(items, &item, &std::shared_ptr<UIBase3D>::get);
    return found == items.end() ? -1 : static_cast<int>(found - items.begin());
}
