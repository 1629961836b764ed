/*
 * Fills the row from an offer and keeps its rule, which the buy button's question uses later.
 */
#include "screens/panels/OfferItem.h"

#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "screens/texts.h"

void OfferItem::showOffer(const Offer& offer) {
    buying_ = offer.buying;
    itemSlot.show(offer.cid, offer.count);
    nameLabel.text(table("item")[offer.cid].s("name"));
    usualPriceLabel.text("原价 " + MoneyUtil::getMoneyShowStr(offer.before));
    showIf(offer.discount > 0, discountClip);
    // A discount of 7 selects index 6. For 0 the sign is already hidden.
    discountClip.index(offer.discount - 1);
    priceLabel.text(MoneyUtil::getMoneyShowStr(offer.price));
    leftLabel.text("剩余" + std::to_string(std::max(0, offer.left)));
    showIf(offer.left > 0, buyButton);
    showIf(offer.left <= 0, soldOutLabel);
}
