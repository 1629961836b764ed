#include "screens/widgets/BaseBoxpanel.h"

#include "gamedata/DragVO.h"
#include "screens/widgets/BigitemBox.h"
#include "script/ScriptValue.h"
#include "velm/ScrollBar.h"

#include <ranges>

BaseBoxpanel::BaseBoxpanel(int row, int col, SlotLook look, MakeSlot makeSlot)
    : look_(std::move(look)), makeSlot_(makeSlot), row_(row), col_(col) {
    if (!makeSlot_)
        makeSlot_ = [](const SlotLook& look) -> std::shared_ptr<Basebox> {
            if (look.big) return make<BigitemBox>(look.skin);
            auto slot = make<Basebox>(look.skin);
            slot->setSize(look.itemw, look.itemw);
            return slot;
        };
    setSlotCount(0);
}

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

void BaseBoxpanel::changelen(int row, int col) {
    for (Basebox* slot : std::exchange(slots_, {})) remove(*slot);
    if (bar_) {
        remove(*std::exchange(bar_, nullptr));
        removeScrollRect();
        uirect.reset();
    }
    click_ = double_ = {};
    filled_ = 0;
    row_ = row;
    col_ = col;
    setSlotCount(0);
}

int BaseBoxpanel::getUserLen() const {
    return static_cast<int>(std::ranges::count_if(
        slots_, [](const Basebox* slot) { return dynamic_cast<const PropsVO*>(slot->data().get()) != nullptr; }));
}

// Adds or removes slots. The grid always keeps as many as fit into it.
void BaseBoxpanel::setSlotCount(int slots) {
    if (int64_t{row_} * col_ > mostSlots) throw ScriptError("nobody has so many things");
    slots = std::max(slots, row_ * col_);
    if (slots == static_cast<int>(slots_.size())) return;
    for (; slots < static_cast<int>(slots_.size()); slots_.pop_back()) remove(*slots_.back());
    while (slots > static_cast<int>(slots_.size())) addSlot();

    // Slots in a single line, or else lines.
    int inView = isLine() ? row_ : col_, all = isLine() ? slots : (slots + row_ - 1) / row_;
    bool canScroll = all > inView;
    slotScale_ = canScroll ? inView / (inView + 0.5) : 1;
    if (canScroll && !bar_) addBar();
    double step = isLine() ? stepX() : stepY();
    if (bar_) {
        bar_->setScroll(0, (all * slotScale_ - inView) * step, 0);
        // The whole grid takes touches only if it can be scrolled. A few centred items leave the space beside them
        // free.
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

void BaseBoxpanel::arrange() {
    double scrolled = bar_ ? bar_->value() : 0;
    int inLastLine = filled_ % row_;  // 0 when the last line is full
    for (int i = 0; i < static_cast<int>(slots_.size()); ++i) {
        int line = isLine() ? 0 : i / row_, place = isLine() ? i : i % row_;
        bool isCentred = inLastLine && line > 0 && line == filled_ / row_;
        double margin = isCentred ? (row_ - inLastLine) / 2. : 0;
        slots_[i]->scale(slotScale_);
        slots_[i]->setPosition((place + margin) * stepX() * slotScale_ - (isLine() ? scrolled : 0),
                               line * stepY() * slotScale_ - (isLine() ? 0 : scrolled));
    }
}

void BaseBoxpanel::setData(const std::vector<Item>& items) {
    auto cidOf = [](const Item& item) { return item ? item->cid : 0; };
    bool areSame = std::ranges::equal(items, slots_ | std::views::take(items.size()), {}, cidOf,
                                      [&](const Basebox* slot) { return cidOf(slot->data()); });
    auto count = static_cast<int>(items.size());
    setSlotCount(count);
    if (!look_.showsEmpty && count != filled_) {
        filled_ = count;
        arrange();
    }
    if (bar_ && !areSame) bar_->value(0);  // other items are shown from the beginning
    for (size_t i = 0; i < slots_.size(); ++i) {
        bool isFilled = i < items.size();
        slots_[i]->data(isFilled ? items[i] : nullptr);
        if (!look_.showsEmpty) slots_[i]->visible(isFilled);
    }
    bool isCentred = !look_.showsEmpty && targetWidth_ > 0;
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
