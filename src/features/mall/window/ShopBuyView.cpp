#include "features/mall/window/ShopBuyView.h"

#include "features/items/bag/messages.h"
#include "features/mall/auction/messages.h"
#include "features/mall/window/messages.h"
#include "gamedata/MoneyUtil.h"
#include "screens/alerts/fillUp.h"
#include "screens/Deal.h"
#include "screens/texts.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "script/registry.h"

ShopBuyView::ShopBuyView() {
    click(buyButton, &ShopBuyView::buy);
    server_.reply(buyInMall, *this, [this](const Asked<MallPurchase>& asked) {
        bool isForShownItem = asked->cid == vo_.cid;  // the player may have chosen another item in the meantime
        if (isForShownItem) close();
    });
}

// Shows an offer. The highest number that the player can buy stands in `conts` for the pages of the mall, and in `cnt`
// for the shop of the season. Other shops have no limit of their own.
void ShopBuyView::showData(const ShopVo& entry) {
    constexpr int mostAtOnce = 99;
    vo_ = entry;
    nameLabel.text(vo_.name());
    itemSlot.show(vo_.cid, vo_.showConts);
    bool isOnMallPage = vo_.type != 0, isOfSeason = vo_.MoneyType == MoneyUtil::SAIJIBI;
    count_.MaxNum = mostAtOnce;
    if (isOnMallPage) count_.MaxNum = vo_.conts;
    else if (isOfSeason) count_.MaxNum = vo_.cnt;
    count_.setNum(1);
    popup();
}

// Called when the player has changed the number.
void ShopBuyView::change() {
    vo_.conts = count_.getNum();
    totalLabel.text(priceOf(vo_).text());
}

void ShopBuyView::buy() {
    auto buying = [](const ShopVo& wanted) -> Asking { return paying(priceOf(wanted), Deal::sum, {order, wanted}); };
    agree(totalLabel.text(), {buying, vo_});
}

// Buys the item. Each kind of shop has its own command. Only the mall's command has an answer, after which the window
// closes. For all other shops it closes at once.
void ShopBuyView::order(const ShopVo& wanted) {
    constexpr int32_t firstMallPage = 6, lastMallPage = 7;
    bool isInMall = wanted.type >= firstMallPage && wanted.type <= lastMallPage;
    if (isInMall) return SendEvent(Events::s_buy_shangcheng, wanted);
    session<ShopBuyView>().close();
    bool isOfSeason = wanted.MoneyType == MoneyUtil::SAIJIBI, isOfGuild = wanted.MoneyType == MoneyUtil::Gongxian;
    bool isInAuction = wanted.id != 0;
    if (isOfSeason) return SendEvent(Events::buySaijiShop, wanted.cid, wanted.conts);
    if (isInAuction) return SendEvent(Events::S_buyPro, wanted.id, wanted.conts, int32_t{AuctionDeal::Buys});
    if (!isOfGuild) return SendEvent(Events::s_buynpcshop, wanted);  // the shop of an NPC
    // The guild's shop has a limited number of each item.
    bool isUnlimited = wanted.cnt < 0;
    if (isUnlimited || wanted.cnt >= wanted.conts) SendEvent(Events::s_buyh_shop, wanted);
    else alertLanguage(Texts::allBought);
}

static const Registered<ShopBuyView> shopBuyView;
static const Offer<&ShopBuyView::showData, &ShopBuyView::setMaxNum> members;
static const OfferAs closing("ShopBuyView.close", [] { session<ShopBuyView>().close(); });
