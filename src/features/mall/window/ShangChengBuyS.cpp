#include "features/mall/window/ShopCounter.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Mall.h"
#include "gamedata/MoneyUtil.h"
#include "goumaiUI.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/SystemOpen.h"
#include "script/session.h"

namespace {

// Buys one thing, wherever the player found out that he lacks it.
struct ShangChengBuyS : goumaiUI {
    ShopCounter counter{but_jia, but_jiang, btn_zuidashuliang, text_num, lab_jiage};

    ShangChengBuyS() {
        closeOther = false;
        click(but_goumai, [this] { close(), counter.buy(); });
    }
    void setShop(const ShopVo& offer, Callback shop = {}) {
        constexpr int32_t soldOut = 10130;
        if (!offer.cnt) return session<ItemDataManager>().isBuyCId.clear(), alertLanguage(soldOut);
        img_item.show(std::to_string(offer.cid));
        if (auto* item = dynamic_cast<const PropsVO*>(img_item.data().get()))
            lab_name.text(colored(ColorUtil::getColorStr(ColorUtil::getStrByColor(item->color)), item->name));
        for (Image* coin : {&money_img, &money_img1}) coin->skin(MoneyUtil::showMoneyIcon(offer.MoneyType));
        danjia.text(std::to_string(offer.money));
        counter.show(offer, std::move(shop));
        popup();
    }
};

// The mall's own offer goes before one that is there for a while.
std::shared_ptr<const ShopVo> getShopVo(const std::string& cid) {
    for (const Value::Field& page : table("mall").fields())
        for (const Value& row : page.value.items()) {
            if (row.s("item_id") != cid || !reachLvl(row.i("is_visible"))) continue;
            return std::make_shared<ShopVo>(session<Mall>().offer(page.key.i(), row));
        }
    for (const Value::Field& page : table("time_limit_store").fields())
        for (const Value& row : page.value.items()) {
            if (row.s("item_id") != cid) continue;
            auto offer = std::make_shared<ShopVo>();
            offer->cid = row.i("item_id"), offer->MoneyType = row["price"][0].i(), offer->money = row["price"][1].i();
            offer->xsli = 1, offer->cnt = 1, offer->vip = row.i("vip");
            return offer;
        }
    return nullptr;
}

const Answer offers(Hooks::getShopVo, getShopVo);
const Answer sells(Hooks::buy, [](const ShopVo& offer) { session<ShangChengBuyS>().setShop(offer); });
const Answer sellsForOthers(Hooks::buyFrom, [](const ShopVo& offer, Callback shop) {
    session<ShangChengBuyS>().setShop(offer, std::move(shop));
});

}  // namespace
