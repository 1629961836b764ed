#include "features/mall/window/ShangChengShowBuy.h"

#include "gamedata/ColorUtil.h"
#include "gamedata/DragVO.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "screens/panels/checkPrivilege.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/registry.h"

// How many items are left, as a text: "剩余5件". The text depends on whether the number is for today, or for ever.
static std::string leftText(const ShopVo& offer) {
    constexpr int32_t left = 21139, leftToday = 21140, onlyFewLeft = 21142;
    if (offer.cnt <= 0 && !offer.xsli) return "";
    int32_t text = leftToday;
    if (!offer.time) text = left;
    if (offer.time == ShangChengShowBuy::leavesWhenSoldOut) text = onlyFewLeft;
    return language(text, offer.cnt);
}

ShangChengShowBuy::ShangChengShowBuy() {
    click(buyButton, [this] { counter_.buy(); });
    follow(*this, [this] { return held(); }).tell([this](auto) { showMoney(); });
}

void ShangChengShowBuy::setShowVo(const ShopVo& offer) {
    shown_ = offer;
    itemSlot.show(offer.cid);
    if (auto* item = dynamic_cast<const PropsVO*>(itemSlot.data().get())) {
        nameLabel.text(ColorUtil::nameOf(*item));
        descriptionLabel.text(item->des);
    }
    leftLabel.text(leftText(offer));
    buyButton.disabled(offer.cnt == 0);
    counter_.show(offer);
    showMoney();
}

void ShangChengShowBuy::cleartLab() {
    shown_ = {};
    counter_.clear();
    itemSlot.data(nullptr);
    for (Label* label : {&nameLabel, &leftLabel, &descriptionLabel, &totalLabel, &ownedLabel}) label->text("");
}

// How much the player has of the currency, including his vouchers, which are items.
int64_t ShangChengShowBuy::held() const { return shown_.cid ? MoneyUtil::haveMoenyNum(shown_.MoneyType) : 0; }

void ShangChengShowBuy::showMoney() {
    if (!shown_.cid) return;
    for (Image* coin : {&priceImage, &ownedImage}) coin->skin(MoneyUtil::showMoneyIcon(shown_.MoneyType));
    ownedLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(held())));
}

static const Registered<ShangChengShowBuy> besideShelf;
static const Offer<&ShangChengShowBuy::showMoney, &ShangChengShowBuy::cleartLab, &ShangChengShowBuy::MaxClicks>
    sideMembers;
// For scripts: shows an offer. `shop` is 1 if it belongs to the mall's changing offers, and otherwise 0.
static const OfferMember showsOffer(
    "setShowVo",
    [](ShangChengShowBuy& side, ShopVo offer, int32_t shop) {
        offer.xsli = shop;
        side.setShowVo(offer);
    },
    0);
static const OfferMember mayBuy("xianshiBuyb",
                                [](ShangChengShowBuy&, const ShopVo& offer) { return checkPrivilege(offer.vip); });
