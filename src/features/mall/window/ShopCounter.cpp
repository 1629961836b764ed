#include "features/mall/window/ShopCounter.h"

#include "features/mall/window/events.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Mall.h"
#include "gamedata/MoneyUtil.h"
#include "screens/alerts/fillUp.h"
#include "screens/Deal.h"
#include "screens/panels/checkPrivilege.h"
#include "screens/panels/KuaiSuGouMaiView.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/events.h"
#include "script/session.h"
#include "velm/UIButton.h"
#include "velm/UILabel.h"

namespace {

constexpr int64_t mostAtOnce = 999;

// Sends the order to the shop that sells the item: to `shop`, to the changing offers, or to the other pages of the
// mall.
void buyFrom(const ShopVo& wanted, const CountOrder& shop) {
    session<KuaiSuGouMaiView>().close();
    if (shop) shop(wanted.conts);
    else if (wanted.xsli) SendEvent(Events::s_buxianshi, wanted.cid, wanted.conts);
    else SendEvent(Events::s_buy_shangcheng, wanted);
}

// The question before the purchase. `seen` is the offer that the player has seen. The offers of the mall change from
// day to day, so the item may have another price by now, or may not be sold any more. The offers of other shops don't
// change.
Asking buying(const ShopVo& seen, const CountOrder& shop) {
    constexpr int32_t tooPoor = -1400;
    auto wanted = shop ? seen : session<Mall>().now(seen);
    if (!wanted) {
        Alert(Texts::wareHasChanged);
        return Asking();
    }
    // Usually the player can't choose more items than he can pay, see limit(). But for the coins of the season (赛季币)
    // limit() doesn't check that, so it is checked here.
    Price price = priceOf(*wanted);
    bool isSeasonCoin = price.currency == MoneyUtil::SAIJIBI;
    if (isSeasonCoin && !MoneyUtil::haveMoenyByType(price.amount, price.currency, Silently)) {
        AlertCode(tooPoor);
        return Asking();
    }
    return Deal{{price}, {{wanted->cid, wanted->conts * wanted->showConts}}}.buying({buyFrom, *wanted, shop});
}

}  // namespace

ShopCounter::ShopCounter(UIButton& more, UIButton& less, UIButton& most, Label& number, UILabel& total)
    : total_(total), count_(more, less, number, then(&ShopCounter::showTotal)) {
    most.clickHandler(then(&ShopCounter::MaxClicks));
    follow(total, [this] { return offer_ ? MoneyUtil::haveMoenyNum(offer_->MoneyType) : 0; }).tell([this](int64_t) {
        limit();
    });
}

void ShopCounter::show(const ShopVo& offer, CountOrder shop) {
    bool isSameOffer = offer_ && offer_->cid == offer.cid && offer_->MoneyType == offer.MoneyType;
    int wanted = isSameOffer ? count_.getNum() : offer.conts;
    offer_ = offer;
    shop_ = std::move(shop);
    limit();
    count_.setNum(std::clamp(wanted, 1, count_.MaxNum));
}

// Sets the highest number that the player can choose: not more than he can pay, and not more than the shop has left.
// For the coins of the season (赛季币) only the second limit applies here, and buying() checks whether he can pay.
void ShopCounter::limit() {
    if (!offer_) return;
    bool isSeasonCoin = offer_->MoneyType == MoneyUtil::SAIJIBI;
    int64_t affordable = mostAtOnce;
    if (isSeasonCoin) affordable = offer_->cnt;
    else if (offer_->money) affordable = MoneyUtil::haveMoenyNum(offer_->MoneyType) / offer_->money;
    bool isUnlimited = offer_->cnt < 0;
    int64_t left = isUnlimited ? mostAtOnce : offer_->cnt;
    count_.MaxNum = static_cast<int>(std::max<int64_t>(std::min(affordable, left), 1));
    if (count_.getNum() > count_.MaxNum) count_.setNum(count_.MaxNum);
}

void ShopCounter::showTotal() {
    if (offer_) total_.text(MoneyUtil::getMoneyShowStr(1.0 * offer_->money * count_.getNum()));
}

void ShopCounter::buy() {
    if (!offer_ || offer_->cnt == 0 || !checkPrivilege(offer_->vip)) return;
    ShopVo wanted = *offer_;
    wanted.conts = count_.getNum();
    MessageAlert({buying, wanted, shop_}, {.id = Again::Shop});
}
