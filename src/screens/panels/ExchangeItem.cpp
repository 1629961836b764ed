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
    for (Image* place : img_wp) slots_.push_back(&addOver<Basebox>(*place));
    click(but_qiandao, [this] { MessageAlert({exchanging, wanted_, brings_, exchange_}, {.cancel = true}); });
}

void ExchangeItem::showExchange(const std::vector<ItemCount>& wanted, ItemCount award, int32_t left, bool isDue,
                                const Order& exchange) {
    wanted_ = wanted;
    brings_ = award;
    exchange_ = exchange;
    for (size_t i = 0; i < mostWanted; ++i) {
        showIf(i < wanted.size(), *slots_[i], *lab_sl[i]);
        if (i < wanted.size()) showWanted(i, wanted[i]);
    }
    placeAward(std::clamp<size_t>(wanted.size(), 1, mostWanted));
    slots_[awardSlot]->show(award.cid, award.count);
    if (left == unlimited) lab_cs.text("");
    else lab_cs.fillIn(std::max(0, left));
    but_qiandao.disabled(!isDue || left <= 0);
    ObjFilterUtil::showEffect(but_qiandao, isDue && left > 0);
}

Asking ExchangeItem::exchanging(const std::vector<ItemCount>& wanted, ItemCount award, const Order& exchange) {
    Deal deal{.brings = {award}, .isEveryday = true};
    for (const ItemCount& item : wanted) deal.costs.push_back({item.cid, item.count});
    return deal.exchanging(exchange);
}

void ExchangeItem::showWanted(size_t slot, ItemCount wanted) {
    slots_[slot]->show(wanted.cid);
    showShare(*lab_sl[slot], heldOf(wanted.cid), wanted.count);
}

// Moves the equals sign and the slot with the award to the left, right behind the last of `count` wanted items.
void ExchangeItem::placeAward(size_t count) {
    UIBase3D* plusSigns[] = {&jia1, &jia2, &jia3};
    UIBase3D& equalsSign = dy;
    for (size_t i = 0; i + 1 < mostWanted; ++i) showIf(i + 1 < count, *plusSigns[i]);
    if (count == mostWanted) {
        constexpr double margin = 14;
        double usualPlace = img_wp[awardSlot]->x();
        equalsSign.x(usualPlace - equalsSign.width() - margin);
        slots_[awardSlot]->x(usualPlace);
    } else {
        double slotDistance = img_wp[1]->x() - img_wp[0]->x();
        equalsSign.x(plusSigns[count - 1]->x());
        slots_[awardSlot]->x(img_wp[0]->x() + slotDistance * static_cast<double>(count));
    }
}
