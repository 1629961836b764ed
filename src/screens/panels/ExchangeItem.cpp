#include "screens/panels/ExchangeItem.h"

#include "gamedata/ItemDataManager.h"
#include "screens/Deal.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/Needed.h"
#include "velm/ObjFilterUtil.h"

namespace {

constexpr size_t mostWanted = 4, awardSlot = mostWanted;  // the last slot shows what the player gets

}  // namespace

ExchangeItem::ExchangeItem() {
    for (Image* place : itemImage) slots_.push_back(&addOver<Basebox>(*place));
    click(exchangeButton, [this] { MessageAlert({exchanging, wanted_, brings_, exchange_}, {.cancel = true}); });
}

void ExchangeItem::showExchange(const std::vector<ItemCount>& wanted, ItemCount award, int32_t left, bool isDue,
                                const Order& exchange) {
    wanted_ = wanted;
    brings_ = award;
    exchange_ = exchange;
    for (size_t i = 0; i < mostWanted; ++i) {
        showIf(i < wanted.size(), *slots_[i], *countLabel[i]);
        if (i < wanted.size()) showWanted(i, wanted[i]);
    }
    placeAward(std::clamp<size_t>(wanted.size(), 1, mostWanted));
    slots_[awardSlot]->show(award.cid, award.count);
    if (left == unlimited) timesLabel.text("");
    else timesLabel.fillIn(std::max(0, left));
    exchangeButton.disabled(!isDue || left <= 0);
    ObjFilterUtil::showEffect(exchangeButton, isDue && left > 0);
}

Asking ExchangeItem::exchanging(const std::vector<ItemCount>& wanted, ItemCount award, const Order& exchange) {
    Deal deal{.brings = {award}, .isEveryday = true};
    for (const ItemCount& item : wanted) deal.costs.push_back({item.cid, item.count});
    return deal.exchanging(exchange);
}

void ExchangeItem::showWanted(size_t slot, ItemCount wanted) {
    slots_[slot]->show(wanted.cid);
    showShare(*countLabel[slot], heldOf(wanted.cid), wanted.count);
}

// The row looks like a sum: up to four wanted items with plus signs between them, an equals sign, and the award. With
// fewer than four wanted items the equals sign and the award move to the left, into the free places.
void ExchangeItem::placeAward(size_t wantedCount) {
    for (size_t i = 0; i + 1 < mostWanted; ++i) showIf(i + 1 < wantedCount, *plusLabel[i]);
    bool isFull = wantedCount == mostWanted;
    if (isFull) {
        constexpr double margin = 14;
        double usualPlace = itemImage[awardSlot]->x();
        equalsLabel.x(usualPlace - equalsLabel.width() - margin);
        slots_[awardSlot]->x(usualPlace);
    } else {
        double slotDistance = itemImage[1]->x() - itemImage[0]->x();
        equalsLabel.x(plusLabel[wantedCount - 1]->x());  // in place of the first hidden plus sign
        slots_[awardSlot]->x(itemImage[0]->x() + slotDistance * static_cast<double>(wantedCount));
    }
}
