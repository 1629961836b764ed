/*
 * Switches pages by visibility alone, so hidden pages remain children and keep their state.
 */
#include "velm/ViewStack.h"

#include "velm/items.h"
#include "velm/Properties.h"

static const Properties<ViewStack> viewStackProperties{
    {"selectedIndex", &ViewStack::selectedIndex, &ViewStack::selectedIndex}};

void ViewStack::initItems() {
    items_ = namedItems(*this);
    // Applies the index again, because the pages may have changed.
    selectedIndex(selectedIndex_);
}

void ViewStack::addItem(std::shared_ptr<UIBase3D> view) {
    // With two pages present, the new one becomes "item2".
    view->name = "item" + std::to_string(items_.size());
    addChild(std::move(view));
    initItems();
}

void ViewStack::selectedIndex(int index) {
    selectedIndex_ = index;
    // An index without a page, such as -1, hides all.
    for (size_t i = 0; i < items_.size(); ++i) items_[i]->visible(static_cast<int>(i) == index);
}

UIBase3D* ViewStack::selection() const { return itemAt(items_, selectedIndex_); }
