#include "velm/ViewStack.h"

#include "velm/items.h"
#include "velm/Properties.h"

bool ViewStack::set(std::string_view property, std::string_view value) {
    static const Properties<ViewStack> own = {{"selectedIndex", &ViewStack::selectedIndex}};
    return own.set(*this, property, value) || Box::set(property, value);
}

void ViewStack::initItems() {
    items_ = namedItems(*this);
    selectedIndex(selectedIndex_);
}

void ViewStack::addItem(std::shared_ptr<UIBase3D> view) {
    view->name = "item" + std::to_string(items_.size());
    addChild(std::move(view));
    initItems();
}

void ViewStack::selectedIndex(int index) {
    selectedIndex_ = index;
    for (size_t i = 0; i < items_.size(); ++i) items_[i]->visible(static_cast<int>(i) == index);
}

UIBase3D* ViewStack::selection() const {
    return selectedIndex_ < 0 || selectedIndex_ >= static_cast<int>(items_.size()) ? nullptr
                                                                                   : items_[selectedIndex_].get();
}
