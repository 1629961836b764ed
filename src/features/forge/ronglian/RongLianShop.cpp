#include "features/forge/ronglian/events.h"
#include "features/forge/ronglian/RongLianDataControl.h"
#include "gamedata/isFor.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "ronglianlu_shangchengUI.h"
#include "ronglianshangcheng_listUI.h"
#include "screens/hooks.h"
#include "screens/widgets/TabPane.h"
#include "velm/OfferRow.h"

namespace {

// An offer in the list of the shop.
struct RongLianShopItem : ronglianshangcheng_listUI {
    ShopVo offer;

    RongLianShopItem() {
        click(buyButton, [this] { Hooks::buyFrom(offer, {buy, offer.npcType, offer.index}); });
    }
    static void buy(int32_t page, int32_t offerIndex, int32_t count) {
        session<RongLianDataControl>().duihuan({page, offerIndex, count});
    }
    void dataSource(const ShopVo& newOffer) {
        offer = newOffer;
        itemBox.show(offer.cid, offer.showConts);
        priceLabel.text(MoneyUtil::getMoneyShowStr(offer.money));
        nameLabel.text(offer.name());
        limitLabel.text(std::to_string(offer.cnt) + "/" + std::to_string(offer.week));
        showIf(offer.is_visible, limitLabel);
        buyButton.disabled(offer.cnt <= 0);
    }
};

// The shop in which the player pays with the money that he gets by smelting. Each page needs a furnace of some level.
class RongLianShop : public ronglianlu_shangchengUI {
public:
    RongLianShop() {
        tabs_.addBtnArr({&pageButton1, &pageButton2, &pageButton3, &pageButton4, &pageButton5});
        offerList.selectEnable = false;
        redrawOn(Events::r_rongliandata, &RongLianShop::redraw);
    }
    void dataSource(const Value&) override {
        control_.s_Data();
        tabs_.setindex(0, true);
    }

private:
    static const Value& pageRow(int page) { return RongLianDataControl::rules("shop")[page]; }

    bool isOpen(int page) const { return !control_.state || control_.state->lvl + 1 >= pageRow(page).i("level"); }
    void choose(int page) {
        constexpr int32_t furnaceLevelNeeded = 180203;
        if (isOpen(page)) page_ = page;
        else Alert(language(furnaceLevelNeeded, pageRow(page).i("level")));
        redraw();
    }
    // Returns to the first page if the present one isn't open any more. This happens when the state of the furnace
    // comes only after the player has opened the page, or when a new activity sets the furnace back to its first level.
    void redraw() {
        if (!isOpen(page_)) page_ = 0;
        tabs_.setselected(page_);
        if (!control_.state) return;
        moneyLabel.fillIn(control_.state->money);
        std::vector<ShopVo> offers;
        const Value& items = pageRow(page_)["shop_item"];
        for (int i = 0; i < static_cast<int>(items.size()); ++i)
            if (isFor(table("item")[items[i].i()], myself().faction)) offers.push_back(offerAt(i));
        offerList.array<RongLianShopItem>(offers);
    }
    // Creates the offer with this index on the present page from the row of the page.
    ShopVo offerAt(int index) const {
        constexpr int32_t unlimited = 9900;
        const Value& row = pageRow(page_);
        ShopVo offer;
        offer.npcType = page_;
        offer.index = index;
        offer.cid = row["shop_item"][index].i();
        offer.showConts = row["item_num"][index].i();  // how many items the player gets for the price
        offer.week = row["limit_num"][index].i();      // how often he can buy it
        offer.cnt = offer.week - control_.state->boughtOf(page_, index);
        offer.is_visible = offer.week < unlimited;  // whether the limit is shown
        offer.money = row["sub_num"][index].i();
        offer.MoneyType = MoneyUtil::RONGLIANBI;
        return offer;
    }

    RongLianDataControl& control_ = session<RongLianDataControl>();
    TabPane& tabs_ = add<TabPane>(then(&RongLianShop::choose), false);
    int page_ = 0;  // the last page that the player has chosen and that was open
};

const Registered<RongLianShop> rongLianShop;
const OfferRow<RongLianShopItem> wareRow;

}  // namespace
