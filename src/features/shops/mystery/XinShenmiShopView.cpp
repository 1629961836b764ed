#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "screens/alerts/renewal.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/ActivityTime.h"
#include "screens/texts.h"
#include "screens/widgets/Countdown.h"
#include "script/session.h"
#include "shenmi_shangdianUI.h"
#include "shenmishangdian_listUI.h"
#include "velm/OfferRow.h"

namespace {

using Activities = XinHuoDongGanS;

// The shop has several places. The server chooses which of all possible offers is sold at each of them.
struct Goods {
    int32_t cid = 0, count = 0;  // the item, and how many the player gets
    int32_t price = 0, currency = 0;
    int32_t bought = 0;          // how many the player has bought
    int32_t slot = 0;            // the place in the shop
    int32_t offer = 0;           // the index in the list of all possible offers
    int32_t hid = 0, ptype = 0;  // the ids of the activity and of its group

    std::string name() const { return table("item")[cid].s("name"); }
    // Whether this offer is still sold at its place.
    bool isAvailable() const {
        const XinHuoDong* shop = session<Activities>().getAwartdBySounInd(hid);
        auto isThis = [this](const XinHuoDong::Row& place) { return place.index == slot && place.value == offer; };
        return shop && any(shop->state, isThis);
    }
};

// The row with all possible offers of the shop. Its columns are lists with an entry for each offer.
Value offersOf(int32_t hid) {
    auto rows = session<Activities>().getOtherHDArr(hid);
    return rows.empty() ? Value() : rows[0].row;
}
// Returns the goods that the mystery shop sells now.
std::vector<Goods> goodsOf(int32_t hid, int32_t ptype) {
    std::vector<Goods> goods;
    Value offers = offersOf(hid);
    const XinHuoDong* shop = session<Activities>().getAwartdBySounInd(hid);
    if (!shop) return goods;
    for (const auto& [slot, offer] : shop->state)
        goods.push_back({.cid = offers["award_items"][offer].i(),
                         .count = offers["award_num"][offer].i(),
                         .price = offers["consume_num"][offer].i(),
                         .currency = offers["consume_item"][offer].i(),
                         .bought = shop->countOf(slot),
                         .slot = slot,
                         .offer = offer,
                         .hid = hid,
                         .ptype = ptype});
    return goods;
}

class XinShenmiShopListItem : public shenmishangdian_listUI {
public:
    XinShenmiShopListItem() { click(btn_sd, &XinShenmiShopListItem::buy); }
    void dataSource(const Goods& goods) {
        goods_ = goods;
        item1.show(goods.cid, goods.count);
        lab_name.text(goods.name());
        lab_yb.text(MoneyUtil::getMoneyShowStr(goods.price));
        yb.skin(MoneyUtil::showMoneyIcon(goods.currency));
        disabled(goods.bought >= goods.count);
    }

private:
    void buy() { MyAlert({askToBuy, goods_}); }
    static Asking askToBuy(const Goods& goods) {
        if (!goods.isAvailable()) {
            Alert(Texts::wareHasChanged);
            return Asking();
        }
        Deal deal{.costs = {{goods.currency, goods.price}}, .brings = {{goods.cid, goods.count}}};
        return deal.buying({Activities::sendDatas, goods.hid, goods.slot, goods.ptype});
    }

    Goods goods_;
};

// The page of the mystery shop (神秘商店). It sells a few items that change from time to time, or at once for ingots.
class XinShenmiShopView : public shenmi_shangdianUI, public ActivityRowsPanel {
public:
    XinShenmiShopView() { click(renewButton, &XinShenmiShopView::renew); }
    void clears() override { countdown_.stop(); }

private:
    void redraw() override {
        descriptionLabel.text(info().s("activity_desc"));
        timeLabel.text(activityTime(hid_, true));
        if (!activity() || offersOf(hid_).isNull()) return;
        wareList.array<XinShenmiShopListItem>(goodsOf(hid_, ptype_));
        priceLabel.text(MoneyUtil::getMoneyShowStr(priceOfRenewal(hid_)));
        countdown_.start(GlobalConfig::daojishi(nextFreeRenewal()));
    }
    void renew() { MyAlert({askToRenew, hid_, ptype_, nextFreeRenewal()}, beforeRenewal); }
    // `seenRenewal` is the time of the next free renewal that the player has seen. If it has changed, the goods were
    // renewed for free while he was reading the question.
    static Asking askToRenew(int32_t hid, int32_t ptype, int32_t seenRenewal) {
        bool wasRenewed = seenRenewal != nextFreeRenewal();
        return renewal(wasRenewed, {MoneyUtil::Yuanbao, priceOfRenewal(hid)}, {renewGoods, hid, ptype});
    }
    static void renewGoods(int32_t hid, int32_t ptype) {
        constexpr int32_t newGoods = -1;                    // in place of an offer
        session<Activities>().keeyAwardDic({hid, {}, {}});  // the shop is empty until the server answers
        Activities::sendDatas(hid, newGoods, ptype);
    }
    static double priceOfRenewal(int32_t hid) { return offersOf(hid).d("get_condition1"); }
    static int32_t nextFreeRenewal() { return session<Activities>().special(Activities::MysteryShopEnd); }

    Countdown countdown_{renewalLabel, DateUtil::getPeriodTimes};
};
const ActivityKind<XinShenmiShopView> xinShenmiShopView(58);
const OfferRow<XinShenmiShopListItem> goodsRow([](const Value& record) {
    auto goods = goodsOf(record.i("hid"), record.i("ptype"));
    const Goods* found = findIn(goods, record.i("index"), &Goods::slot);
    if (!found) throw ScriptError("nothing lies in this place of the shop");
    return *found;
});

}  // namespace
