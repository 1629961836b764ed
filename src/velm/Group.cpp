#include "velm/Group.h"

#include "base/text.h"
#include "velm/Button.h"
#include "velm/items.h"
#include "velm/Properties.h"

static const Properties<Group> groupProperties{{"selectedIndex", &Group::selectedIndex, &Group::selectedIndex},
                                               {"labels", &Group::labels, &Group::labels},
                                               {"skin", &Group::skin, &Group::skin},
                                               {"labelColors", &Group::labelColors},
                                               {"direction", &Group::direction, &Group::direction},
                                               {"space", &Group::space, &Group::space}};

// Collects the buttons among the children, and listens to their taps.
void Group::initItems() {
    items_ = namedItems(*this);
    for (size_t i = 0; i < items_.size(); ++i) {
        items_[i]->selected(static_cast<int>(i) == selectedIndex_);
        click(*items_[i], [this, i] { itemClick(static_cast<int64_t>(i)); });
    }
}

// The buttons have `toggle`, so a tap on the selected one has just deselected it. It is selected again, because the
// group always keeps its selection.
void Group::itemClick(int64_t index) {
    if (index == selectedIndex_) selection()->selected(true);
    else selectedIndex(static_cast<int>(index));
}

UIBase3D* Group::selection() const { return itemAt(items_, selectedIndex_); }

void Group::selectedIndex(int index) {
    if (index == selectedIndex_) return;
    if (UIBase3D* before = selection()) before->selected(false);
    selectedIndex_ = index;
    if (UIBase3D* now = selection()) now->selected(true);
    sendEvent(UIEvent::change);
    sendEvent(UIEvent::select);
    select_(index);
}

void Group::selection(const UIBase3D& wanted) { selectedIndex(indexOf(items_, wanted)); }

double Group::step(const UIBase3D& item) const { return (horizontal_ ? item.width() : item.height()) + space_; }

int Group::addItem(std::shared_ptr<UIBase3D> added, bool autoLayOut) {
    UIBase3D& item = *added;
    int index = static_cast<int>(items_.size());
    item.name = "item" + std::to_string(index);
    addChild(std::move(added));
    bool hasPrevious = index > 0;
    if (autoLayOut && hasPrevious) {
        const UIBase3D& previous = *items_.back();
        if (horizontal_) item.x(previous.x() + step(previous));
        else item.y(previous.y() + step(previous));
    }
    initItems();  // puts the new button into items_
    return index;
}

// The buttons behind the removed one get its name and those that follow, because initItems() finds the buttons by their
// names.
void Group::delItem(UIBase3D& removed, bool autoLayOut) {
    int index = indexOf(items_, removed), selectedBefore = selectedIndex_;
    if (index < 0) return;
    std::shared_ptr<Node3D> keptAlive = removeChild(removed);  // its size is needed below
    for (size_t i = index + 1; i < items_.size(); ++i) {
        UIBase3D& item = *items_[i];
        item.name = "item" + std::to_string(i - 1);
        if (!autoLayOut) continue;
        if (horizontal_) item.x(item.x() - step(removed));
        else item.y(item.y() - step(removed));
    }
    initItems();  // takes the removed button out of items_
    bool isBeyondEnd = selectedBefore >= static_cast<int>(items_.size());
    if (isBeyondEnd) selectedIndex(selectedBefore - 1);
}

void Group::labels(std::string_view labels) {
    removeAllChild();
    initItems();  // empties items_
    labels_ = labels;
    for (std::string_view label : split(labels_, ',')) addItem(createItem(label));
    skin(skin_);
}

std::shared_ptr<UIBase3D> Group::createItem(std::string_view label) const { return make<Button>("", label); }

void Group::skin(std::string_view skin) {
    skin_ = skin;
    for (const auto& item : items_)
        if (auto* button = dynamic_cast<Button*>(item.get())) button->skin(skin_);
    changeLabels();
}

void Group::labelColors(std::string_view colors) {
    for (const auto& item : items_)
        if (auto* button = dynamic_cast<Button*>(item.get())) button->labelColors(colors);
    changeLabels();
}

// Arranges the buttons again after their labels have changed, but only buttons that were created by labels(). Buttons
// from a layout document stay where the layout has placed them.
void Group::changeLabels() {
    if (!labels_.empty()) arrange();
}

void Group::arrange() {
    double next = 0;
    for (const auto& item : items_) {
        if (horizontal_) item->setPosition(next, 0);
        else item->setPosition(0, next);
        next += step(*item);
    }
}
