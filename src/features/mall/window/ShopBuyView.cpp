#include "features/mall/window/ShopBuyView.h"

#include "features/items/bag/messages.h"
#include "gamedata/MoneyUtil.h"
#include "screens/texts.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "script/registry.h"

ShopBuyView::ShopBuyView() {
    click(but_queding, &ShopBuyView::buy);
    server_.reply(502902, *this, [this](const Asked<MallPurchase>& asked) {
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
    needMoeny_ = 1.0 * vo_.money * vo_.conts;
    lab_jiage.text(MoneyUtil::getMoneyStr(needMoeny_, vo_.MoneyType));
}

// Each kind of shop has its own command. That of the mall is answered, and the window waits for it.
void ShopBuyView::buy() {
    if (!MoneyUtil::haveMoenyByType(needMoeny_, vo_.MoneyType, Aloud)) return;
    if (vo_.type == 6 || vo_.type == 7) return SendEvent(Events::s_buy_shangcheng, vo_);
    close();  // first: until the answer it may be about something else
    if (vo_.MoneyType == MoneyUtil::SAIJIBI) SendEvent(Events::buySaijiShop, vo_.cid, vo_.conts);
    else if (vo_.id) SendEvent(Events::S_buyPro, vo_.id, vo_.conts, 0);
    else if (vo_.MoneyType != MoneyUtil::Gongxian) SendEvent(Events::s_buynpcshop, vo_);
    else if (vo_.cnt < 0 || vo_.cnt >= vo_.conts) SendEvent(Events::s_buyh_shop, vo_);
    else alertLanguage(Texts::allBought);
}

static const Registered<ShopBuyView> shopBuyView;
static const Offer<&ShopBuyView::showData, &ShopBuyView::setMaxNum> members;
static const OfferAs closing("ShopBuyView.close", [] { session<ShopBuyView>().close(); });
