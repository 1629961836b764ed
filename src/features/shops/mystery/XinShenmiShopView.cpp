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

using All = XinHuoDongGanS;

constexpr int32_t refresh = -1;

// A place of the shop, and which of the goods lies there now.
struct Goods {
    int32_t cid = 0, count = 0, price = 0, currency = 0, bought = 0, slot = 0, offer = 0, hid = 0, ptype = 0;
    std::string name() const { return table("item")[cid].s("name"); }
    bool isThere() const {
        const XinHuoDong* shop = session<All>().getAwartdBySounInd(hid);
        return shop &&
               any(shop->state, [this](const XinHuoDong::Row& one) { return one.index == slot && one.value == offer; });
    }
};

Value offersOf(int32_t hid) {
    auto rows = session<All>().getOtherHDArr(hid);
    return rows.empty() ? Value() : rows[0].row;
}
std::vector<Goods> goodsOf(int32_t hid, int32_t ptype) {
    std::vector<Goods> goods;
    Value all = offersOf(hid);
    if (const XinHuoDong* shop = session<All>().getAwartdBySounInd(hid))
        for (const auto& [slot, offer] : shop->state)
            goods.push_back({all["award_items"][offer].i(), all["award_num"][offer].i(), all["consume_num"][offer].i(),
                             all["consume_item"][offer].i(), shop->countOf(slot), slot, offer, hid, ptype});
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
    void buy() {
        auto buying = [](const Goods& wanted) -> Asking {
            if (!wanted.isThere()) {
                Alert(Texts::wareHasChanged);
                return Asking();
            }
            return Deal{{{wanted.currency, wanted.price}}, {{wanted.cid, wanted.count}}}.buying(
                {All::sendDatas, wanted.hid, wanted.slot, wanted.ptype});
        };
        MyAlert({buying, goods_});
    }

    Goods goods_;
};

// The server lays out some of its goods; for ingots, or after a while, they are others.
class XinShenmiShopView : public shenmi_shangdianUI, public ActivityRowsPanel {
public:
    XinShenmiShopView() { click(btn_zidong, &XinShenmiShopView::renew); }
    void clears() override { left_.stop(); }

private:
    void redraw() override {
        tiaojian.text(info().s("activity_desc"));
        time.text(activityTime(hid_, true));
        Value all = offersOf(hid_);
        if (!activity() || all.isNull()) return;
        list_sd.array<XinShenmiShopListItem>(goodsOf(hid_, ptype_));
        lab_yb.text(MoneyUtil::getMoneyShowStr(all.d("get_condition1")));
        left_.start(GlobalConfig::daojishi(end()));
    }
    void renew() {
        auto renewing = [](int32_t hid, int32_t ptype, int32_t seenEnd) {
            auto renew = [](int32_t hid, int32_t ptype) {
                session<All>().keeyAwardDic({hid, {}, {}});  // until the server tells, nobody knows what lies there
                All::sendDatas(hid, refresh, ptype);
            };
            return renewal(seenEnd != end(), {MoneyUtil::Yuanbao, offersOf(hid).d("get_condition1")},
                           {renew, hid, ptype});
        };
        MyAlert({renewing, hid_, ptype_, end()}, beforeRenewal);
    }
    static int32_t end() { return session<All>().special(All::MysteryShopEnd); }

    Countdown left_{sy_mf, DateUtil::getPeriodTimes};
};
const ActivityKind<XinShenmiShopView> xinShenmiShopView(58);
const OfferRow<XinShenmiShopListItem> goodsRow([](const Value& told) {
    auto goods = goodsOf(told.i("hid"), told.i("ptype"));
    const Goods* there = findIn(goods, told.i("index"), &Goods::slot);
    if (!there) throw ScriptError("nothing lies in this place of the shop");
    return *there;
});

}  // namespace
