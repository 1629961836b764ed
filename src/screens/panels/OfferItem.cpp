#include "screens/panels/OfferItem.h"

#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "screens/texts.h"

void OfferItem::showOffer(const Offer& offer) {
    offer_ = offer;
    item_di.show(offer.cid, offer.count);
    shuoming.text(table("item")[offer.cid].s("name"));
    base_price.text("原价 " + MoneyUtil::getMoneyShowStr(offer.before));
    showIf(offer.discount > 0, clip_num1);
    clip_num1.index(offer.discount - 1);
    lab_pc.text(MoneyUtil::getMoneyShowStr(offer.price));
    shengyu.text("剩余" + std::to_string(std::max(0, offer.left)));
    showIf(offer.left > 0, but_goumai), showIf(offer.left <= 0, img_over);
}

void OfferItem::buy() {
    bool canPay = offer_.takesVouchers ? MoneyUtil::haveMoenyByType(offer_.price, MoneyUtil::Yuanbao)
                                       : MoneyUtil::haveNeedb(offer_.price);
    if (!canPay) return;
    MessageAlert(language(Texts::askToBuy, MoneyUtil::getMoneyStr(offer_.price, MoneyUtil::Yuanbao), offer_.count,
                          table("item")[offer_.cid].s("name")),
                 offer_.order, {.cancel = true});
}
