#include "screens/panels/ExchangeItem.h"

#include "gamedata/ItemDataManager.h"
#include "screens/Deal.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/Needed.h"
#include "velm/ObjFilterUtil.h"

namespace {

constexpr size_t most = 4, award_ = most;  // the slot behind them shows what it brings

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
    for (size_t i = 0; i < most; ++i) {
        showIf(i < wanted.size(), *slots_[i], *lab_sl[i]);
        if (i < wanted.size()) showWanted(i, wanted[i]);
    }
    closeUp(std::clamp<size_t>(wanted.size(), 1, most));
    slots_[award_]->show(award.cid, award.count);
    left == unlimited ? lab_cs.text("") : lab_cs.fillIn(std::max(0, left));
    but_qiandao.disabled(!isDue || left <= 0);
    ObjFilterUtil::showEffect(but_qiandao, isDue && left > 0);
}

Asking ExchangeItem::exchanging(const std::vector<ItemCount>& wanted, ItemCount award, const Order& exchange) {
    Deal deal{.brings = {award}, .isEveryday = true};
    for (const ItemCount& one : wanted) deal.costs.push_back({one.cid, one.count});
    return deal.exchanging(exchange);
}

void ExchangeItem::showWanted(size_t slot, ItemCount wanted) {
    slots_[slot]->show(wanted.cid);
    showShare(*lab_sl[slot], heldOf(wanted.cid), wanted.count);
}

// What it brings stands right behind what is wanted.
void ExchangeItem::closeUp(size_t count) {
    UIBase3D* plus[] = {&jia1, &jia2, &jia3};
    for (size_t i = 0; i + 1 < most; ++i) showIf(i + 1 < count, *plus[i]);
    bool isFull = count == most;
    double gap = img_wp[1]->x() - img_wp[0]->x();
    dy.x(isFull ? img_wp[award_]->x() - dy.width() - 14 : plus[count - 1]->x());
    slots_[award_]->x(isFull ? img_wp[award_]->x() : img_wp[0]->x() + gap * static_cast<double>(count));
}
