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

// Where a thing stands: `index` counts the things of all layers.
struct CityWare {
    int32_t lvl, index;
    const Value& row() const { return table("guojia_shop")[lvl][index - first(lvl)]; }
    static int32_t first(int32_t layer) {
        int32_t before = 0;
        for (int i = 0; i < layer; ++i) before += static_cast<int32_t>(table("guojia_shop")[i].size());
        return before;
    }
};

class LcShopItem : public longchengbaoge_listUI {
public:
    LcShopItem() { click(btn_queren, &LcShopItem::buy); }
    void dataSource(const CityWare& ware) {
        ware_ = ware;
        const Value& row = ware.row();
        offer_ = {};
        offer_.cid = row.i("item_id");
        offer_.showConts = row.i("item_num");
        offer_.type = kind;
        offer_.MoneyType = row.i("money_type");
        offer_.money = row.i(city().IsMyZhenYing() ? "money_dz" : "money_num");
        offer_.cnt = std::max(0, row.i("limit_num") - bought());
        img_wuping.show(row.i("item_id"), offer_.showConts);
        number_2.text(offer_.name());
        number_1.text(std::to_string(offer_.money));
        sl_1.text(std::to_string(offer_.cnt) + "/" + row.s("limit_num"));
        clip_qianbi.index(offer_.MoneyType == MoneyUtil::LCjifen ? coinFrame : offer_.MoneyType - 1);
        showDzhe(offer_.money * 10 / std::max(1, row.i("money_num")));
        disabled(!offer_.cnt);
    }

private:
    static constexpr int kind = 999, coinFrame = 4;

    int32_t bought() const {
        return fieldOf(city().shopObj.bought, ware_.index, &CityBought::index, &CityBought::count);
    }
    void showDzhe(int32_t tenths) {
        bool isCheaper = tenths > 0 && tenths < 10;
        showIf(isCheaper, biaoqian, zhe, clip_num);
        if (isCheaper) clip_num.index(tenths - 1);
    }
    void buy() {
        constexpr int32_t floorClosedText = 215185;
        if (ware_.lvl > city().shopObj.lvl) return alertLanguage(floorClosedText);
        auto order = [](int32_t layer, int32_t index, int32_t count) { city().s_buy(layer, index, count); };
        Hooks::buyFrom(offer_, {order, ware_.lvl, ware_.index});
    }

    CityWare ware_{};
    ShopVo offer_;
};

// The shop of the player's side. Who rules over the city buys at a discount.
class LongChengShop : public longchengbaogeUI {
public:
    LongChengShop() {
        tabs_.addBtnArr({&btn_lc1, &btn_lc2, &btn_lc3});
        redrawOn(Events::longchengshop, &LongChengShop::fill);
    }
    void opened() override {
        tabs_.setindex(0, true);
        city().s_shop();
    }

private:
    void fill() {
        std::vector<CityWare> wares;
        for (int32_t i = CityWare::first(tabs_.index()); i < CityWare::first(tabs_.index() + 1); ++i)
            if (CityWare ware{tabs_.index(), i}; !ItemUtil::isItemJopOrSex(ware.row().i("item_id")))
                wares.push_back(ware);
        lab_cengshu.fillIn(tabs_.index() + 1);
        list_shang.array<LcShopItem>(wares);
        number_1.text(MoneyUtil::getMoneyShowStr(city().shopObj.longbi));
    }

    TabPane& tabs_ = add<TabPane>(then([this](int) { fill(); }));
};

// Pays a share of what the city took in today.
class LongChengZhangfang : public npc_longcheng5UI {
public:
    LongChengZhangfang() {
        click(but_lingqu, [] { city().s_award(); });
        redrawOn(Events::longchengshop, &LongChengZhangfang::showFunds);
    }
    void opened() override {
        showFunds();
        city().s_shop();
    }

private:
    void showFunds() {
        int32_t funds = city().shopObj.money;
        double rate = city().dataObj ? table("guojia")[city().dataObj->lvl].d("award_rate") / 100 : 0;
        lab_zijin.fillIn(funds);
        lab_fenglu.fillIn(static_cast<int32_t>(rate * funds));
        but_lingqu.disabled(!funds);
    }
};

const Registered<LongChengShop> shop("lcshop");
const Registered<LongChengZhangfang> accounts("lczhangfang");
const OfferRow<LcShopItem, CityWare> wareRow;

}  // namespace
