#include "screens/widgets/BaseBoxpanel.h"

#include "base/lists.h"
#include "gamedata/DragVO.h"
#include "screens/widgets/BigitemBox.h"

BaseBoxpanel::BaseBoxpanel(int row, int col, SlotLook look, MakeSlot makeSlot)
    : look_(std::move(look)), makeSlot_(makeSlot) {
    if (!makeSlot_)
        makeSlot_ = [](const SlotLook& look) -> std::shared_ptr<Basebox> {
            if (look.big) return make<BigitemBox>(look.skin);
            return make<Basebox>(look.skin);
        };
    changelen(row, col);
}

void BaseBoxpanel::changelen(int row, int col) {
    for (Basebox* slot : std::exchange(slots_, {})) remove(*slot);
    row_ = row;
    for (int i = 0; i < row * col; ++i) {
        std::shared_ptr<Basebox> slot = makeSlot_(look_);
        slot->index = i;
        slot->isShowColor = look_.isShowColor;
        slot->setPosition(i % row * (slot->width() + look_.offx), i / row * (slot->height() + look_.offy));
        slot->clickHandler(then([this, slot = slot.get()] { tapped(*slot); }));
        slots_.push_back(slot.get());
        add(std::move(slot));
    }
}

void BaseBoxpanel::setData(const std::vector<Item>& items) {
    for (size_t i = 0; i < slots_.size(); ++i) {
        bool filled = i < items.size();
        slots_[i]->data(filled ? items[i] : nullptr);
        if (look_.autohide) slots_[i]->visible(filled);
    }
    if (!look_.autohide || targetWidth_ <= 0 || slots_.empty()) return;
    int inLine = std::min(static_cast<int>(items.size()), row_);
    double used = inLine * (slots_[0]->width() + look_.offx) - look_.offx;
    x(targetX_ + (targetWidth_ - used) / 2);
}

Basebox* BaseBoxpanel::slot(int index) const {
    return index < 0 || index >= static_cast<int>(slots_.size()) ? nullptr : slots_[index];
}

void BaseBoxpanel::additem(int index, const Item& item) {
    if (Basebox* known = slot(index)) known->data(item);
}

int BaseBoxpanel::getUserLen() const {
    auto isItem = [](const Basebox* slot) { return dynamic_cast<const PropsVO*>(slot->data().get()) != nullptr; };
    return static_cast<int>(std::ranges::count_if(slots_, isItem));
}

void BaseBoxpanel::setDoubleClick(const Callback& handler) {
    for (Basebox* slot : slots_) slot->doubleHandler(handler);
}

void BaseBoxpanel::isShowTips(bool on) {
    for (Basebox* slot : slots_) slot->showTips = on;
}

void BaseBoxpanel::isLock(int index, bool locked) {
    if (Basebox* known = slot(index)) known->lock(locked);
}
