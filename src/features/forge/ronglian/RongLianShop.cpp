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

struct RongLianShopItem : ronglianshangcheng_listUI {
    ShopVo offer;

    RongLianShopItem() {
        click(btn_queren, [this] { Hooks::buyFrom(offer, {buy, offer.npcType, offer.index}); });
    }
    static void buy(int32_t page, int32_t entry, int32_t count) {
        session<RongLianDataControl>().duihuan({page, entry, count});
    }
    void dataSource(const ShopVo& shown) {
        offer = shown;
        img_wuping.show(offer.cid, offer.showConts);
        number_1.text(MoneyUtil::getMoneyShowStr(offer.money));
        number_2.text(offer.name());
        sl_1.text(std::to_string(offer.cnt) + "/" + std::to_string(offer.week));
        showIf(offer.is_visible, sl_1);
        btn_queren.disabled(offer.cnt <= 0);
    }
};

// What the furnace's money buys. The better pages ask for a furnace of a higher level.
class RongLianShop : public ronglianlu_shangchengUI {
public:
    RongLianShop() {
        tabs_.addBtnArr({&btn_1, &btn_2, &btn_3, &btn_4, &btn_5});
        list_shang.selectEnable = false;
        redrawOn(Events::r_rongliandata, &RongLianShop::redraw);
    }
    void dataSource(const Value&) override {
        control_.s_Data();
        tabs_.setindex(0, true);
    }

private:
    static const Value& pageRow(int page) { return RongLianDataControl::rules("shop")[page]; }

    bool isOpen(int page) const { return !control_.dataObj || control_.dataObj->lvl + 1 >= pageRow(page).i("level"); }
    void choose(int page) {
        constexpr int32_t tooLow = 180203;
        if (isOpen(page)) page_ = page;
        else Alert(language(tooLow, pageRow(page).i("level")));
        redraw();
    }
    // A record may come late, or with a new period of the activity, and close the page that he was let into.
    void redraw() {
        if (!isOpen(page_)) page_ = 0;
        tabs_.setselected(page_);
        if (!control_.dataObj) return;
        lab_huobi.fillIn(control_.dataObj->money);
        std::vector<ShopVo> offers;
        for (int i = 0; i < static_cast<int>(pageRow(page_)["shop_item"].size()); ++i)
            if (isFor(table("item")[pageRow(page_)["shop_item"][i].i()], myself().faction))
                offers.push_back(offerAt(i));
        list_shang.array<RongLianShopItem>(offers);
    }
    ShopVo offerAt(int entry) const {
        constexpr int32_t endless = 9900;
        const Value& row = pageRow(page_);
        ShopVo offer;
        offer.npcType = page_;
        offer.index = entry;
        offer.cid = row["shop_item"][entry].i();
        offer.showConts = row["item_num"][entry].i();
        offer.week = row["limit_num"][entry].i();
        offer.is_visible = offer.week < endless;
        offer.cnt = offer.week - control_.dataObj->boughtOf(page_, entry);
        offer.money = row["sub_num"][entry].i();
        offer.MoneyType = MoneyUtil::RONGLIANBI;
        return offer;
    }

    RongLianDataControl& control_ = session<RongLianDataControl>();
    TabPane& tabs_ = add<TabPane>(then(&RongLianShop::choose), false);
    int page_ = 0;  // the last one that he was let into
};

const Registered<RongLianShop> rongLianShop;
const OfferRow<RongLianShopItem> wareRow;

}  // namespace
