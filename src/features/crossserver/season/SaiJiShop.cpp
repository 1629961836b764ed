#include "base/maps.h"
#include "features/crossserver/season/events.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "saiji_shangchenglistUI.h"
#include "saiji_shangchengUI.h"
#include "screens/hooks.h"
#include "screens/widgets/events.h"
#include "velm/OfferRow.h"

namespace {

struct SaiJiShopItem : saiji_shangchenglistUI {
    ShopVo ware;
    SaiJiShopItem() {
        click(btn_queren, [this] { Hooks::buyFrom(ware, {Events::buySaijiShop, ware.cid}); });
    }
    void dataSource(const ShopVo& shown) {
        ware = shown;
        img_wuping.show(ware.cid, ware.showConts);
        number_1.text(MoneyUtil::getMoneyShowStr(ware.money));
        number_2.text(ware.name());
        sl_1.text(std::to_string(ware.cnt) + "/" + std::to_string(ware.week));
        btn_queren.disabled(ware.cnt <= 0);
    }
};

// Sells for the money of the season, each thing a few times.
class SaiJiShop : public saiji_shangchengUI {
public:
    SaiJiShop() { redrawOn(Events::upDateSaijiMoney, &SaiJiShop::refresh); }
    void dataSource(const Value&) override {
        refresh();
        session<SaiJiControl>().buyShop(0, 0);
    }

private:
    void refresh() {
        const auto& control = session<SaiJiControl>();
        lab_paiming.text(MoneyUtil::getMoneyShowStr(control.money));
        std::vector<ShopVo> wares;
        for (const Value& row : table("kf_config")["new_shop"].items()) {
            const Value& item = table("item")[row.s("item_id")];
            if (item.i("job") && item.i("job") != myself().faction) continue;
            if (item.i("sex") && item.i("sex") != myself().gender) continue;
            ShopVo ware;
            ware.cid = row.i("item_id");
            ware.showConts = row.i("item_num");
            ware.week = row.i("limit_num");
            ware.cnt = ware.week - valueIn(control.shopdic, ware.cid);
            ware.money = row.i("sub_num");
            ware.MoneyType = row.i("sub_item");
            wares.push_back(ware);
        }
        list_shang.array<SaiJiShopItem>(wares);
    }
};

const Registered<SaiJiShop> saiJiShop;
const OfferRow<SaiJiShopItem, ShopVo> wareRow;

}  // namespace
