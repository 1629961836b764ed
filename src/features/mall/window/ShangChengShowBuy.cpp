#include "features/mall/window/ShangChengShowBuy.h"

#include "gamedata/ColorUtil.h"
#include "gamedata/DragVO.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "screens/panels/checkPrivilege.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/registry.h"

static std::string leftText(const ShopVo& offer) {
    if (offer.cnt <= 0 && !offer.xsli) return "";
    return language(!offer.time ? 21139 : offer.time == ShangChengShowBuy::leaves ? 21142 : 21140, offer.cnt);
}

ShangChengShowBuy::ShangChengShowBuy() {
    click(btn_zidong, [this] { counter_.buy(); });
    follow(*this, [this] { return held(); }).tell([this](auto) { showMoney(); });
}

void ShangChengShowBuy::setShowVo(const ShopVo& offer) {
    shown_ = offer;
    img_item.show(offer.cid);
    if (auto* item = dynamic_cast<const PropsVO*>(img_item.data().get())) {
        lab_wupin.text(ColorUtil::nameOf(*item));
        lab_sm.text(item->des);
    }
    lab_sy.text(leftText(offer));
    btn_zidong.disabled(offer.cnt == 0);
    counter_.show(offer);
    showMoney();
}

void ShangChengShowBuy::cleartLab() {
    shown_ = {};
    counter_.clear();
    img_item.data(nullptr);
    for (Label* label : {&lab_wupin, &lab_sy, &lab_sm, &lab_xh, &lab_yy}) label->text("");
}

// With vouchers, which are things.
int64_t ShangChengShowBuy::held() const { return shown_.cid ? MoneyUtil::haveMoenyNum(shown_.MoneyType) : 0; }

void ShangChengShowBuy::showMoney() {
    if (!shown_.cid) return;
    for (Image* coin : {&clip_qianbi, &clip_qianbi1}) coin->skin(MoneyUtil::showMoneyIcon(shown_.MoneyType));
    lab_yy.text(MoneyUtil::getMoneyShowStr(static_cast<double>(held())));
}

static const Registered<ShangChengShowBuy> besideShelf;
static const Offer<&ShangChengShowBuy::showMoney, &ShangChengShowBuy::cleartLab, &ShangChengShowBuy::MaxClicks>
    sideMembers;
// 1 is the shop that sells things for a while.
static const OfferMember showsOffer(
    "setShowVo",
    [](ShangChengShowBuy& side, ShopVo offer, int32_t shop) {
        offer.xsli = shop;
        side.setShowVo(offer);
    },
    0);
static const OfferMember mayBuy("xianshiBuyb",
                                [](ShangChengShowBuy&, const ShopVo& offer) { return checkPrivilege(offer.vip); });
