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

// Other shops have money of their own.
std::string coinOf(int32_t currency) {
    switch (currency) {
        case MoneyUtil::LCjifen: return "png.comp.longbi";
        case MoneyUtil::SAIJIBI: return "png.kuafu.1v1.bi";
        case MoneyUtil::RONGLIANBI: return "png.comp.ronglianbi";
        default: return MoneyUtil::showMoneyIcon(currency);
    }
}

// Buys one thing, wherever the player found out that he lacks it.
struct ShangChengBuyS : goumaiUI {
    ShopCounter counter{but_jia, but_jiang, btn_zuidashuliang, text_num, lab_jiage};

    ShopVo shown;
    bool isOthers = false;  // another shop sells it

    ShangChengBuyS() {
        closeOther = false;
        click(but_goumai, [this] {
            close();
            counter.buy();
        });
        follow(*this, [this] {
            auto now = isOthers ? shown : session<Mall>().now(shown);
            return now ? std::pair(now->cnt, now->money) : std::pair(0, 0);
        }).tell([this](const std::pair<int32_t, int32_t>& now) { renew(now.first, now.second); });
        addEvent(Events::s_shenmilist_5, [this] { close(); });  // the mall closes
    }
    // There is less of it now, or nothing, or it costs something else.
    void renew(int32_t left, int32_t price) {
        if (shown.cnt == left && shown.money == price) return;
        ShopVo now = shown;
        now.cnt = left;
        now.money = price;
        if (!left) close();
        setShop(now);
    }
    void setShop(const ShopVo& offer, CountOrder shop = {}) {
        if (!offer.cnt) return alertLanguage(Texts::allBought);
        shown = offer;
        isOthers = static_cast<bool>(shop);
        img_item.show(offer.cid, offer.showConts);
        if (auto* item = dynamic_cast<const PropsVO*>(img_item.data().get())) lab_name.text(ColorUtil::nameOf(*item));
        for (Image* coin : {&money_img, &money_img1}) coin->skin(coinOf(offer.MoneyType));
        danjia.text(std::to_string(offer.money));
        if (!isPopup()) counter.clear();
        counter.show(offer, std::move(shop));
        popup();
    }
};

using ShopRow = std::shared_ptr<const ShopVo>;

// What costs coins goes first. Nobody spends his points by the way.
ShopRow getShopVo(int32_t cid) {
    for (int32_t page : {3, 2, 1, 5, 6, 7, 8})
        for (const Value& row : table("mall")[page].items())
            if (row.i("item_id") == cid) return std::make_shared<ShopVo>(session<Mall>().offer(page, row));
    return nullptr;
}

// Of the shop that has things for a while, as long as it has them.
ShopRow getLimitShop(int32_t cid) {
    const Mall& mall = session<Mall>();
    for (const Value& row : Mall::limitedRows(mall.store).items())
        if (row.i("item_id") == cid) return std::make_shared<ShopVo>(mall.limitedOffer(row));
    return nullptr;
}
// The mall's offers are there when the first row that names a level says so.
bool canShowCid(int32_t cid) {
    for (const Value::Field& page : table("mall").fields())
        for (const Value& row : page.value.items())
            if (row.i("item_id") == cid && !row["is_visible"].isNull()) return Mall::isOffered(row);
    return false;
}
// The mall's first offer, or else the other shop's.
ShopRow firstOffer(int32_t cid) {
    for (const Value::Field& page : table("mall").fields())
        for (const Value& row : page.value.items())
            if (row.i("item_id") == cid) return std::make_shared<ShopVo>(session<Mall>().offer(page.key.i(), row));
    return getLimitShop(cid);
}
ShopRow quickOffer(int32_t cid) { return canShowCid(cid) || getLimitShop(cid) ? firstOffer(cid) : nullptr; }

const Answer getsOffer(Hooks::getShopVo, getShopVo);
const Answer quick(KuaiSuGouMaiView::offerOf, quickOffer);
const Answer sells(Hooks::buy, [](const ShopVo& offer) {
    if (!SpendsNothing::all && (!offer.xsli || checkPrivilege(offer.vip))) session<ShangChengBuyS>().setShop(offer);
});
const Answer sellsForOthers(Hooks::buyFrom, [](const ShopVo& offer, CountOrder shop) {
    session<ShangChengBuyS>().setShop(offer, std::move(shop));
});

// An offer for scripts: it knows its name, and gives a copy of itself by conle().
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
std::optional<ShopVo> offerOf(int32_t cid, int32_t count) {
    ShopRow sold = getShopVo(cid);
    if (!sold) return {};
    ShopVo offer = *sold;
    offer.conts = count;
    return offer;
}
ScriptValue told(const ShopRow& offer) { return offer ? ShopRecord::of(*offer) : nullptr; }
const OfferAs shopRules[] = {
    {"ItemDataManager.getShopVo", [](int32_t cid) { return told(firstOffer(cid)); }},
    {"ItemDataManager.getLimitShop", [](int32_t cid) { return told(getLimitShop(cid)); }},
    {"ItemDataManager.isXianShop", [](int32_t cid) { return getLimitShop(cid) != nullptr; }},
    {"ItemDataManager.canShowCid", canShowCid},
};
// ShangChengBuy._instance.setShop(offer, bought).
const OfferAs dialogs[] = {
    {"ShangChengBuy._instance", Told{[] { return Script::getDef("ShangChengBuyS"); }}},
    {"ShangChengBuyS.getShopVo",
     [](int32_t cid, int32_t count) -> ScriptValue {
         std::optional<ShopVo> offer = offerOf(cid, count);
         return offer ? ShopRecord::of(*offer) : nullptr;
     },
     1},
    // How many are left of what there isn't without end.
    {"ShangChengBuyS._xianGouArr", Told{[] {
         std::vector<ShopVo> all;
         for (const auto& [page, offers] : session<Mall>().stock)
             for (const auto& [key, left] : offers)
                 all.push_back({.cid = key.first, .type = page, .MoneyType = key.second, .cnt = left});
         return all;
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
