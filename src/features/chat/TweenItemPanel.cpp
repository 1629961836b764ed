/*
 * Shows a grid of draggable item slots, and on top of it a grid that spreads a longer item list
 * over pages. The paged grid keeps the whole list and hands its base only the slice for the
 * current page. New items and page turns both end in selectedButIndex(), which clamps the page,
 * sets the dots and refills the slots.
 */
#include "features/chat/TweenItemPanel.h"

#include "base/lists.h"
#include "screens/widgets/Itembox.h"
#include "screens/widgets/PagDianView.h"
#include "velm/UIMouseMgr.h"

namespace {

constexpr int swipeTime = 200;  // milliseconds; a slower finger drags an item
constexpr int dotWidth = 26;

// isShowJianTou() casts the slots to Itembox without a check, so this has to go on making that
// type.
std::shared_ptr<Basebox> makeDraggableSlot(const SlotLook& look) {
    auto slot = make<Itembox>(look.skin);
    slot->canDrag = true;
    return slot;
}

}  // namespace

BaseItempanel::BaseItempanel(const std::string& itemFrom, int row, int col, SlotLook look)
    : BaseBoxpanel(row, col, std::move(look), makeDraggableSlot) {
    for (Basebox* slot : getitemArr()) slot->itemFrom = itemFrom;
    frame_.skin("png.comp.gezi_cloose_1");
    // The frame lies above the slots and would otherwise catch their taps.
    frame_.mouseEnabled = false;
    frame_.visible(false);
}

void BaseItempanel::tapped(Basebox& slot) {
    constexpr std::string_view screensWithSelection[] = {"beibao", "hcangku", "jiaoyi"};
    bool canSelect = isSelse && has(screensWithSelection, slot.itemFrom);
    // A tap on an empty slot leaves the earlier selection as it is.
    if (canSelect && slot.data()) select(slot);
    BaseBoxpanel::tapped(slot);
}

void BaseItempanel::select(Basebox& slot) {
    clearSelected();
    slot.selected(true);
    frame_.setPosition(slot.x(), slot.y());
    frame_.setSize(slot.width(), slot.height());
    frame_.visible(true);
    add(frame_.self());  // again, so that it lies above all slots
}

void BaseItempanel::clearSelected() {
    for (Basebox* slot : getitemArr()) slot->selected(false);
    frame_.visible(false);
}

void BaseItempanel::isShowJianTou(bool on) {
    for (Basebox* slot : getitemArr()) static_cast<Itembox*>(slot)->isShowJianTou = on;
}

TweenItemPanel::TweenItemPanel(const std::string& itemFrom, int row, int col, int pages, SlotLook look)
    : BaseItempanel(itemFrom, row, col, std::move(look)),
      dots_(add<PagDianView>("png.comp.btn_yuandian", dotWidth)),
      fixedPages_(pages) {
    showPages();
}

// Rounds up: with 20 slots a page, a last item at index 40 gives 41 used slots and (41 + 19) / 20
// = 3 pages. Gaps before it count, and an empty list still has one page.
int TweenItemPanel::pages() const {
    if (fixedPages_) return fixedPages_;
    int usedSlots = 0;  // up to the last item
    for (size_t i = 0; i < items_.size(); ++i)
        if (items_[i]) usedSlots = static_cast<int>(i) + 1;
    return std::max((usedSlots + pageSize() - 1) / pageSize(), 1);
}

void TweenItemPanel::setData(const std::vector<Item>& items) {
    items_ = items;
    showPages();
}

void TweenItemPanel::additem(int index, const Item& item) {
    if (index < 0 || index >= mostSlots) return;
    if (index >= static_cast<int>(items_.size())) items_.resize(index + 1);
    items_[index] = item;
    showPages();
}

void TweenItemPanel::showPages() {
    dots_.setLen(pages(), butJianJu);
    dots_.upDatePos(row() * (itemWidth() + look_.offx) - look_.offx);
    dots_.y(pageSize() / row() * (itemWidth() + look_.offy) + addButY);
    selectedButIndex(page_);
}

// With 30 items and 20 slots a page, page 1 gets items 20 to 29, and page 2 of a fixed number gets
// an empty slice.
void TweenItemPanel::selectedButIndex(int page) {
    page_ = std::clamp(page, 0, pages() - 1);
    dots_.setIndex(page_);
    auto from = std::min(items_.size(), static_cast<size_t>(page_ * pageSize()));
    auto to = std::min(items_.size(), from + pageSize());
    // The base version is named because the override would take this slice for the whole list and
    // call showPages() again.
    BaseItempanel::setData({items_.begin() + from, items_.begin() + to});
}

void TweenItemPanel::receive(const UIMouseEvent& event) {
    if (event.type == UIEvent::mouseDown) {
        pressX_ = mouse(event.touchPointID).x;
        canSwipe_ = true;
        doOnce(swipeTime, &TweenItemPanel::endSwipe);
    }
    if (event.type == UIEvent::mouseMove && canSwipe_) turnIfSwiped(event);
    if (event.type == UIEvent::mouseUp) endSwipe();
    BaseItempanel::receive(event);
}

void TweenItemPanel::turnIfSwiped(const UIMouseEvent& event) {
    double moved = mouse(event.touchPointID).x - pressX_;
    int page = page_;
    if (moved > huaDongJuLi) --page;
    if (moved < -huaDongJuLi) ++page;
    if (page == page_ || page < 0 || page >= pages()) return;
    // Ends the swipe first, so that one press turns one page at most, however far the finger goes
    // on.
    endSwipe();
    UIMouseMgr::cancelClick(event.touchPointID);
    clearSelected();
    selectedButIndex(page);
    turned_(page);
}
