#include "features/mall/window/events.h"
#include "features/mall/window/ShopCounter.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/Mall.h"
#include "gamedata/MoneyUtil.h"
#include "goumaiUI.h"
#include "screens/hooks.h"
#include "screens/panels/checkPrivilege.h"
#include "screens/panels/events.h"
#include "screens/panels/KuaiSuGouMaiView.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "script/ScriptDetails.h"
#include "script/session.h"
#include "script/SpendsNothing.h"

namespace {

// The picture of a currency. Some shops have currencies that the mall doesn't know.
std::string coinOf(int32_t currency) {
    switch (currency) {
        case MoneyUtil::LCjifen: return "png.comp.longbi";
        case MoneyUtil::SAIJIBI: return "png.kuafu.1v1.bi";
        case MoneyUtil::RONGLIANBI: return "png.comp.ronglianbi";
        default: return MoneyUtil::showMoneyIcon(currency);
    }
}

// The window in which the player buys one kind of item. It opens from all places where he needs an item.
struct ShangChengBuyS : goumaiUI {
    ShopCounter counter{moreButton, lessButton, mostButton, countInput, totalLabel};

    ShopVo shown;
    bool isOfOtherShop = false;  // the item isn't sold by the mall
    ShangChengBuyS() {
        closeOther = false;
        click(buyButton, [this] {
            close();
            counter.buy();
        });
        follow(*this, [this] { return presentOffer(); }).tell([this](const std::pair<int32_t, int32_t>& present) {
            update(present.first, present.second);
        });
        addEvent(Events::s_shenmilist_5, [this] { close(); });  // the player has closed the mall
    }
    // How many items the player can still buy, and the present price. Both are 0 if the item isn't sold any more.
    std::pair<int32_t, int32_t> presentOffer() const {
        auto offer = isOfOtherShop ? shown : session<Mall>().now(shown);
        return offer ? std::pair(offer->cnt, offer->money) : std::pair(0, 0);
    }
    // Shows the new price and the number that is left. If the item isn't sold any more, the window closes.
    void update(int32_t left, int32_t price) {
        if (shown.cnt == left && shown.money == price) return;
        ShopVo offer = shown;
        offer.cnt = left;
        offer.money = price;
        if (!left) close();
        setShop(offer);
    }
    // Shows an offer. If another shop than the mall sells the item, `shop` is called when the player buys, with the
    // number of items.
    void setShop(const ShopVo& offer, CountOrder shop = {}) {
        if (!offer.cnt) return alertLanguage(Texts::allBought);
        shown = offer;
        isOfOtherShop = static_cast<bool>(shop);
        itemSlot.show(offer.cid, offer.showConts);
        if (auto* item = dynamic_cast<const PropsVO*>(itemSlot.data().get())) nameLabel.text(ColorUtil::nameOf(*item));
        for (Image* coin : {&priceImage, &totalImage}) coin->skin(coinOf(offer.MoneyType));
        priceLabel.text(std::to_string(offer.money));
        if (!isPopup()) counter.clear();
        counter.show(offer, std::move(shop));
        popup();
    }
};

using ShopRow = std::shared_ptr<const ShopVo>;

// Returns the mall's offer for an item, or null. The page for coins comes first. The page for points is left out,
// because the player should decide himself for what he uses his points.
ShopRow getShopVo(int32_t cid) {
    constexpr int32_t pages[] = {3, 2, 1, 5, 6, 7, 8};
    for (int32_t page : pages)
        for (const Value& row : table("mall")[page].items())
            if (row.i("item_id") == cid) return std::make_shared<ShopVo>(session<Mall>().offer(page, row));
    return nullptr;
}

// Returns the offer for an item among the changing offers of the mall, or null.
ShopRow getLimitShop(int32_t cid) {
    const Mall& mall = session<Mall>();
    for (const Value& row : Mall::limitedRows(mall.store).items())
        if (row.i("item_id") == cid) return std::make_shared<ShopVo>(mall.limitedOffer(row));
    return nullptr;
}
// Whether the mall sells the item at present. This depends on the first row for the item that has a condition.
bool canShowCid(int32_t cid) {
    for (const Value::Field& page : table("mall").fields())
        for (const Value& row : page.value.items())
            if (row.i("item_id") == cid && !row["is_visible"].isNull()) return Mall::isOffered(row);
    return false;
}
// Returns the first offer of the mall for an item, or else the one among the changing offers. Null if there is none.
ShopRow firstOffer(int32_t cid) {
    for (const Value::Field& page : table("mall").fields())
        for (const Value& row : page.value.items())
            if (row.i("item_id") == cid) return std::make_shared<ShopVo>(session<Mall>().offer(page.key.i(), row));
    return getLimitShop(cid);
}
ShopRow quickOffer(int32_t cid) {
    bool isSold = canShowCid(cid) || getLimitShop(cid);
    return isSold ? firstOffer(cid) : nullptr;
}

const Answer getsOffer(Hooks::getShopVo, getShopVo);
const Answer quick(KuaiSuGouMaiView::offerOf, quickOffer);
const Answer sells(Hooks::buy, [](const ShopVo& offer) {
    if (SpendsNothing::all) return;
    bool isAllowed = !offer.xsli || checkPrivilege(offer.vip);
    if (isAllowed) session<ShangChengBuyS>().setShop(offer);
});
const Answer sellsForOthers(Hooks::buyFrom, [](const ShopVo& offer, CountOrder shop) {
    session<ShangChengBuyS>().setShop(offer, std::move(shop));
});

// An offer as scripts get it. Besides the fields of ShopVo it has the name of the item, and a function conle() that
// returns a copy.
struct ShopRecord : ScriptMap {
    static ScriptValue of(const ShopVo& offer) {
        auto record = std::make_shared<ShopRecord>();
        ScriptValue fields = toScript(offer);
        for (const std::string& field : fields.object()->keys()) record->set(field, fields.get(field));
        record->set("name", offer.name());
        return ScriptValue(std::move(record));
    }
    ScriptValue get(const std::string& name) override {
        if (name == "name") return table("item")[ScriptMap::get("cid").whole()].s("name");
        if (name != "conle") return ScriptMap::get(name);
        return scriptFunction([self = shared_from_this()](const ScriptValue&, ScriptArgs&) {
            ScriptValue copy = of({});
            for (const char* field : {"type", "id", "cid", "money", "MoneyType", "conts", "npcid"})
                copy.object()->set(field, self->get(field));
            return copy;
        });
    }
};
const OfferAs anOffer("ShopVo.new", [] { return ShopRecord::of({}); });
void addName(ScriptObject& offer, int) { offer.set("name", table("item")[offer.get("cid").whole()].s("name")); }
const ScriptDetails namesOfOffers({"BangYuanShopReturn", "s_buyh_shop", "s_buynpcshop", "s_buy_shangcheng",
                                   "shenmibuyreutrn", "updateBangYuanShangCheng"},
                                  [](const ScriptArgs& values) { ScriptDetails::each(values[0], addName); });
// The mall's offer for `count` items; empty if it doesn't sell them.
std::optional<ShopVo> offerOf(int32_t cid, int32_t count) {
    ShopRow sold = getShopVo(cid);
    if (!sold) return {};
    ShopVo offer = *sold;
    offer.conts = count;
    return offer;
}
ScriptValue recordOf(const ShopRow& offer) { return offer ? ShopRecord::of(*offer) : nullptr; }
const OfferAs shopRules[] = {
    {"ItemDataManager.getShopVo", [](int32_t cid) { return recordOf(firstOffer(cid)); }},
    {"ItemDataManager.getLimitShop", [](int32_t cid) { return recordOf(getLimitShop(cid)); }},
    {"ItemDataManager.isXianShop", [](int32_t cid) { return getLimitShop(cid) != nullptr; }},
    {"ItemDataManager.canShowCid", canShowCid},
};
// The functions of the window that scripts can call. ShangChengBuy._instance returns the class ShangChengBuyS, so a
// call of ShangChengBuy._instance.setShop(offer, bought) reaches ShangChengBuyS.setShop.
const OfferAs dialogs[] = {
    {"ShangChengBuy._instance", Told{[] { return Script::getDef("ShangChengBuyS"); }}},
    {"ShangChengBuyS.getShopVo",
     [](int32_t cid, int32_t count) -> ScriptValue {
         std::optional<ShopVo> offer = offerOf(cid, count);
         return offer ? ShopRecord::of(*offer) : nullptr;
     },
     1},
    // All items that the mall sells in a limited number.
    {"ShangChengBuyS._xianGouArr", Told{[] {
         std::vector<ShopVo> limited;
         for (const auto& [page, offers] : session<Mall>().stock)
             for (const auto& [key, left] : offers)
                 limited.push_back({.cid = key.first, .type = page, .MoneyType = key.second, .cnt = left});
         return limited;
     }}},
    {"ShangChengBuyS.showCID",
     [](int32_t cid, int32_t count) {
         std::optional<ShopVo> offer = offerOf(cid, count);
         if (offer) session<ShangChengBuyS>().setShop(*offer);
         return offer.has_value();
     },
     1},
    {"ShangChengBuyS.ShowB",
     [](ShopVo offer) {
         offer.cnt = session<Mall>().leftOf(offer.type, offer.cid, offer.MoneyType);
         session<ShangChengBuyS>().setShop(offer);
     }},
    {"ShangChengBuyS.MaxClicks", [] { session<ShangChengBuyS>().counter.MaxClicks(); }},
    {"XianShiBuyView.shendBuyb",
     [](ShopVo offer) {
         offer.xsli = 1;
         Hooks::buy(offer);
     }},
    {"ShangChengBuyS.setShop",
     [](ShopVo offer, std::optional<Callback> bought) {
         auto buys = [](const Callback& bought, int32_t cid, int32_t count) { bought(cid, count); };
         session<ShangChengBuyS>().setShop(offer, bought ? CountOrder(buys, *bought, offer.cid) : CountOrder());
     }},
};

}  // namespace
