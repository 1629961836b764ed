#include "features/guild/city/events.h"
#include "features/guild/city/LongChengControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/ShopVo.h"
#include "longchengbaoge_listUI.h"
#include "longchengbaogeUI.h"
#include "npc_longcheng5UI.h"
#include "screens/hooks.h"
#include "screens/widgets/TabPane.h"
#include "velm/OfferRow.h"

namespace {

// An item that the shop sells.
struct CityWare {
    int32_t lvl;    // the layer of the shop, from 0
    int32_t index;  // counts the items of all layers
    const Value& row() const { return table("guojia_shop")[lvl][index - firstIndex(lvl)]; }
    // The index of the first item in a layer.
    static int32_t firstIndex(int32_t layer) {
        int32_t itemsBelow = 0;
        for (int i = 0; i < layer; ++i) itemsBelow += static_cast<int32_t>(table("guojia_shop")[i].size());
        return itemsBelow;
    }
};

// A row of the shop: an item, its price, and how many the player can still buy today.
class LcShopItem : public longchengbaoge_listUI {
public:
    LcShopItem() { click(buyButton, &LcShopItem::buy); }
    void dataSource(const CityWare& ware) {
        ware_ = ware;
        const Value& row = ware.row();
        offer_ = makeOffer(row);
        itemSlot.show(offer_.cid, offer_.showConts);
        nameLabel.text(offer_.name());
        priceLabel.text(std::to_string(offer_.money));
        leftLabel.text(std::to_string(offer_.cnt) + "/" + row.s("limit_num"));
        moneyIcon.index(offer_.MoneyType == MoneyUtil::LCjifen ? dragonCoinFrame : offer_.MoneyType - 1);
        int32_t fullPrice = std::max(1, row.i("money_num"));
        showDiscount(offer_.money * 10 / fullPrice);
        disabled(!offer_.cnt);
    }

private:
    static constexpr int shopType = 999, dragonCoinFrame = 4;

    // The price is lower for players of the side that rules over the dragon city.
    ShopVo makeOffer(const Value& row) const {
        ShopVo offer;
        offer.type = shopType;
        offer.cid = row.i("item_id");
        offer.showConts = row.i("item_num");
        offer.MoneyType = row.i("money_type");
        offer.money = row.i(city().IsMyZhenYing() ? "money_dz" : "money_num");
        offer.cnt = std::max(0, row.i("limit_num") - boughtToday());  // how many he can still buy today
        return offer;
    }
    int32_t boughtToday() const {
        return fieldOf(city().shopObj.bought, ware_.index, &CityBought::index, &CityBought::count);
    }
    // Shows a label such as "8折" when the price is 8 tenths of the full one.
    void showDiscount(int32_t tenths) {
        bool isCheaper = tenths > 0 && tenths < 10;
        showIf(isCheaper, discountImage, discountLabel, discountClip);
        if (isCheaper) discountClip.index(tenths - 1);
    }
    void buy() {
        constexpr int32_t layerIsClosed = 215185;
        if (ware_.lvl > city().shopObj.lvl) return alertLanguage(layerIsClosed);
        auto order = [](int32_t layer, int32_t index, int32_t count) { city().s_buy(layer, index, count); };
        Hooks::buyFrom(offer_, {order, ware_.lvl, ware_.index});
    }

    CityWare ware_{};
    ShopVo offer_;
};

// The shop of the dragon city (龙城宝阁). All players of the side that rules over the city get a discount.
class LongChengShop : public longchengbaogeUI {
public:
    LongChengShop() {
        tabs_.addBtnArr({&layerTab1, &layerTab2, &layerTab3});
        redrawOn(Events::longchengshop, &LongChengShop::showWares);
    }
    void opened() override {
        tabs_.setindex(0, true);
        city().s_shop();
    }

private:
    // Shows the items of the selected layer, without those for other classes or the other gender.
    void showWares() {
        int32_t layer = tabs_.index();
        std::vector<CityWare> wares;
        for (int32_t i = CityWare::firstIndex(layer); i < CityWare::firstIndex(layer + 1); ++i) {
            CityWare ware{layer, i};
            bool isForOthers = ItemUtil::isItemJopOrSex(ware.row().i("item_id"));
            if (!isForOthers) wares.push_back(ware);
        }
        layerLabel.fillIn(layer + 1);
        wareList.array<LcShopItem>(wares);
        coinsLabel.text(MoneyUtil::getMoneyShowStr(city().shopObj.longbi));
    }

    TabPane& tabs_ = add<TabPane>(then([this](int) { showWares(); }));
};

// The window in which the player claims his salary (俸禄): a share of what the city has earned today.
class LongChengZhangfang : public npc_longcheng5UI {
public:
    LongChengZhangfang() {
        click(claimButton, [] { city().s_award(); });
        redrawOn(Events::longchengshop, &LongChengZhangfang::showFunds);
    }
    void opened() override {
        showFunds();
        city().s_shop();
    }

private:
    void showFunds() {
        int32_t funds = city().shopObj.money;
        double share = city().dataObj ? table("guojia")[city().dataObj->lvl].d("award_rate") / 100 : 0;
        fundsLabel.fillIn(funds);
        salaryLabel.fillIn(static_cast<int32_t>(share * funds));
        claimButton.disabled(!funds);
    }
};

const Registered<LongChengShop> shop("lcshop");
const Registered<LongChengZhangfang> accounts("lczhangfang");
const OfferRow<LcShopItem, CityWare> wareRow;

}  // namespace
