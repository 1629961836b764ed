#include "screens/panels/OfferItem.h"

#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "screens/texts.h"

void OfferItem::showOffer(const Offer& offer) {
    buying_ = offer.buying;
    item_di.show(offer.cid, offer.count);
    shuoming.text(table("item")[offer.cid].s("name"));
    base_price.text("原价 " + MoneyUtil::getMoneyShowStr(offer.before));
    showIf(offer.discount > 0, clip_num1);
    clip_num1.index(offer.discount - 1);
    lab_pc.text(MoneyUtil::getMoneyShowStr(offer.price));
    shengyu.text("剩余" + std::to_string(std::max(0, offer.left)));
    showIf(offer.left > 0, but_goumai);
    showIf(offer.left <= 0, img_over);
}
