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

// A ware of the season's shop.
struct SaiJiShopItem : saiji_shangchenglistUI {
    ShopVo ware;
    SaiJiShopItem() {
        click(buyButton, [this] { Hooks::buyFrom(ware, {Events::buySaijiShop, ware.cid}); });
    }
    void dataSource(const ShopVo& shownWare) {
        ware = shownWare;
        wareSlot.show(ware.cid, ware.showConts);
        priceLabel.text(MoneyUtil::getMoneyShowStr(ware.money));
        nameLabel.text(ware.name());
        stockLabel.text(std::to_string(ware.cnt) + "/" + std::to_string(ware.week));
        buyButton.disabled(ware.cnt <= 0);
    }
};

// The shop for coins of the season. Of each ware the player can buy only a limited number.
class SaiJiShop : public saiji_shangchengUI {
public:
    SaiJiShop() { redrawOn(Events::upDateSaijiMoney, &SaiJiShop::refresh); }
    void dataSource(const Value&) override {
        refresh();
        session<SaiJiControl>().buyShop(0, 0);
    }

private:
    // Lists the wares for the player's class and gender. 0 means that a ware is for all.
    void refresh() {
        const auto& control = session<SaiJiControl>();
        coinsLabel.text(MoneyUtil::getMoneyShowStr(control.money));
        std::vector<ShopVo> wares;
        for (const Value& row : table("kf_config")["new_shop"].items()) {
            const Value& item = table("item")[row.s("item_id")];
            bool isForOtherClass = item.i("job") && item.i("job") != myself().faction;
            bool isForOtherGender = item.i("sex") && item.i("sex") != myself().gender;
            if (!isForOtherClass && !isForOtherGender) wares.push_back(wareOf(row));
        }
        waresList.array<SaiJiShopItem>(wares);
    }
    static ShopVo wareOf(const Value& row) {
        ShopVo ware;
        ware.cid = row.i("item_id");
        ware.showConts = row.i("item_num");
        ware.week = row.i("limit_num");
        ware.cnt = ware.week - valueIn(session<SaiJiControl>().shopdic, ware.cid);  // how many he can still buy
        ware.money = row.i("sub_num");
        ware.MoneyType = row.i("sub_item");
        return ware;
    }
};

const Registered<SaiJiShop> saiJiShop;
const OfferRow<SaiJiShopItem, ShopVo> wareRow;

}  // namespace
