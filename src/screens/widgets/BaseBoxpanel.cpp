#include "screens/widgets/BaseBoxpanel.h"

#include "gamedata/DragVO.h"
#include "screens/widgets/BigitemBox.h"
#include "script/ScriptValue.h"
#include "velm/ScrollBar.h"

BaseBoxpanel::BaseBoxpanel(int row, int col, SlotLook look, MakeSlot makeSlot)
    : look_(std::move(look)), makeSlot_(makeSlot), row_(row), col_(col) {
    if (!makeSlot_)  // a derived class may make slots of another class
        makeSlot_ = [](const SlotLook& look) -> std::shared_ptr<Basebox> {
            if (look.big) return make<BigitemBox>(look.skin);
            auto slot = make<Basebox>(look.skin);
            slot->setSize(look.itemw, look.itemw);
            return slot;
        };
    setSlotCount(0);
}

// Adds a slot to the end of the grid, with the options of the first slot.
void BaseBoxpanel::addSlot() {
    std::shared_ptr<Basebox> slot = makeSlot_(look_);
    slot->index = static_cast<int>(slots_.size());
    slot->isShowColor = look_.isShowColor;
    if (!slots_.empty()) {
        slot->itemFrom = slots_[0]->itemFrom;
        slot->showTips = slots_[0]->showTips;
    }
    slot->clickHandler(then([this, slot = slot.get()] { tapped(*slot); }));
    if (double_.alive()) addDoubleHandler(*slot);
    slots_.push_back(slot.get());
    add(std::move(slot));
}

void BaseBoxpanel::addDoubleHandler(Basebox& slot) {
    slot.doubleHandler(then([this, slot = &slot] { double_(slot); }));
}

void BaseBoxpanel::setDoubleClick(Callback handler) {
    double_ = std::move(handler);
    for (Basebox* slot : slots_) addDoubleHandler(*slot);
}

// Changes the size of the grid to `col` lines with `row` slots each. The grid is empty afterwards, without a scroll bar
// and without handlers.
void BaseBoxpanel::changelen(int row, int col) {
    std::vector<Basebox*> previousSlots = std::exchange(slots_, {});
    for (Basebox* slot : previousSlots) remove(*slot);
    if (bar_) {
        ScrollBar* previousBar = std::exchange(bar_, nullptr);
        remove(*previousBar);
        removeScrollRect();
        uirect.reset();  // the area for touches
    }
    click_ = {};
    double_ = {};
    filled_ = 0;
    row_ = row;
    col_ = col;
    setSlotCount(0);  // makes the slots for the new size
}

int BaseBoxpanel::getUserLen() const {
    return static_cast<int>(std::ranges::count_if(
        slots_, [](const Basebox* slot) { return dynamic_cast<const PropsVO*>(slot->data().get()) != nullptr; }));
}

// Adds or removes slots. The grid always keeps as many as fit into its view, also without an item.
void BaseBoxpanel::setSlotCount(int wanted) {
    if (int64_t{row_} * col_ > mostSlots) throw ScriptError("nobody has so many things");
    auto count = static_cast<size_t>(std::max(wanted, row_ * col_));
    if (count == slots_.size()) return;
    while (slots_.size() > count) {
        remove(*slots_.back());
        slots_.pop_back();
    }
    while (slots_.size() < count) addSlot();

    // The player can scroll if there are more slots than fit into the view. Then all slots get a little smaller, so
    // that half of the next one is visible. A single line is scrolled slot by slot, and other grids line by line.
    int lines = (static_cast<int>(count) + row_ - 1) / row_;
    int steps = isLine() ? static_cast<int>(count) : lines, stepsInView = isLine() ? row_ : col_;
    bool canScroll = steps > stepsInView;
    slotScale_ = canScroll ? stepsInView / (stepsInView + 0.5) : 1;
    if (canScroll && !bar_) addBar();
    if (bar_) {
        double stepSize = isLine() ? stepX() : stepY();
        bar_->setScroll(0, (steps * slotScale_ - stepsInView) * stepSize, 0);
        // If the grid can be scrolled, its whole area takes touches. Otherwise only the slots do, and the player can
        // tap what lies beside them.
        uirect.reset();
        if (canScroll) uirect = *scrollRect();
    }
    arrange();
}

void BaseBoxpanel::addBar() {
    bar_ = &add<ScrollBar>(isLine() ? "horizontal" : "vertical");
    bar_->target(*this);
    listen(*bar_, UIEvent::change, &BaseBoxpanel::arrange);
    scrollRect({-look_.offx / 2.0, -look_.offy / 2.0, row_ * stepX(), col_ * stepY()});
}

// Places the slots where they belong after the player has scrolled. If the last line isn't full, it is centred.
void BaseBoxpanel::arrange() {
    double scrolled = bar_ ? bar_->value() : 0;
    double scrolledX = isLine() ? scrolled : 0, scrolledY = isLine() ? 0 : scrolled;
    int inLastLine = filled_ % row_;  // 0 when the last line is full
    for (int i = 0; i < static_cast<int>(slots_.size()); ++i) {
        int line = isLine() ? 0 : i / row_, column = isLine() ? i : i % row_;
        bool isCentred = inLastLine && line > 0 && line == filled_ / row_;
        double margin = isCentred ? (row_ - inLastLine) / 2. : 0;  // in slots
        slots_[i]->scale(slotScale_);
        slots_[i]->setPosition((column + margin) * stepX() * slotScale_ - scrolledX,
                               line * stepY() * slotScale_ - scrolledY);
    }
}

// Whether the first slots show items of the same kinds already.
static bool areShown(const std::vector<BaseBoxpanel::Item>& items, const std::vector<Basebox*>& slots) {
    if (items.size() > slots.size()) return false;
    auto kindOf = [](const BaseBoxpanel::Item& item) { return item ? item->cid : 0; };
    for (size_t i = 0; i < items.size(); ++i)
        if (kindOf(items[i]) != kindOf(slots[i]->data())) return false;
    return true;
}

// Shows an item in each slot. The remaining slots are empty, or hidden if the grid shows no empty slots.
void BaseBoxpanel::setData(const std::vector<Item>& items) {
    bool areSame = areShown(items, slots_);
    auto count = static_cast<int>(items.size());
    setSlotCount(count);
    if (!look_.showsEmpty && count != filled_) {
        filled_ = count;
        arrange();  // centres the items in the last line
    }
    if (bar_ && !areSame) bar_->value(0);  // other items are shown from the beginning
    for (size_t i = 0; i < slots_.size(); ++i) {
        bool isFilled = i < items.size();
        slots_[i]->data(isFilled ? items[i] : nullptr);
        if (!look_.showsEmpty) slots_[i]->visible(isFilled);
    }
    bool isCentred = !look_.showsEmpty && targetWidth_ > 0;  // the owner has called targetObj()
    if (isCentred && !slots_.empty()) centre(count);
}

void BaseBoxpanel::centre(int items) {
    int inLine = std::min(items, row_);
    double width = (inLine * stepX() - look_.offx) * scaleX();
    x(targetX_ + (targetWidth_ - width) / 2);
}

Basebox* BaseBoxpanel::slot(int index) const {
    return index < 0 || index >= static_cast<int>(slots_.size()) ? nullptr : slots_[index];
}

void BaseBoxpanel::additem(int index, const Item& item) {
    if (Basebox* known = slot(index)) known->data(item);
}

void BaseBoxpanel::isShowTips(bool on) {
    for (Basebox* slot : slots_) slot->showTips = on;
}

void BaseBoxpanel::isLock(int index, bool locked) {
    if (Basebox* known = slot(index)) known->lock(locked);
}
