#include "features/mall/window/ShopBuyView.h"

#include "features/items/bag/messages.h"
#include "features/mall/window/messages.h"
#include "gamedata/MoneyUtil.h"
#include "screens/alerts/fillUp.h"
#include "screens/Deal.h"
#include "screens/texts.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "script/registry.h"

ShopBuyView::ShopBuyView() {
    click(but_queding, &ShopBuyView::buy);
    server_.reply(buyInMall, *this, [this](const Asked<MallPurchase>& asked) {
        if (asked->cid == vo_.cid) close();  // else it is about something else by now
    });
}

void ShopBuyView::showData(const ShopVo& entry) {
    vo_ = entry;
    lab_name.text(vo_.name());
    img_item.show(vo_.cid, vo_.showConts);
    count_.MaxNum = vo_.type ? vo_.conts : vo_.MoneyType == MoneyUtil::SAIJIBI ? vo_.cnt : 99;
    count_.setNum(1);
    popup();
}

void ShopBuyView::change() {
    vo_.conts = count_.getNum();
    lab_jiage.text(priceOf(vo_).text());
}

void ShopBuyView::buy() {
    auto buying = [](const ShopVo& wanted) -> Asking { return paying(priceOf(wanted), Deal::sum, {order, wanted}); };
    agree(lab_jiage.text(), {buying, vo_});
}

// Each kind of shop has its own command. That of the mall is answered, and the window waits for it.
void ShopBuyView::order(const ShopVo& wanted) {
    if (wanted.type == 6 || wanted.type == 7) return SendEvent(Events::s_buy_shangcheng, wanted);
    session<ShopBuyView>().close();  // first: until the answer it may be about something else
    if (wanted.MoneyType == MoneyUtil::SAIJIBI) SendEvent(Events::buySaijiShop, wanted.cid, wanted.conts);
    else if (wanted.id) SendEvent(Events::S_buyPro, wanted.id, wanted.conts, 0);
    else if (wanted.MoneyType != MoneyUtil::Gongxian) SendEvent(Events::s_buynpcshop, wanted);
    else if (wanted.cnt < 0 || wanted.cnt >= wanted.conts) SendEvent(Events::s_buyh_shop, wanted);
    else alertLanguage(Texts::allBought);
}

static const Registered<ShopBuyView> shopBuyView;
static const Offer<&ShopBuyView::showData, &ShopBuyView::setMaxNum> members;
static const OfferAs closing("ShopBuyView.close", [] { session<ShopBuyView>().close(); });
