#include "features/mall/window/ShopClothView.h"

#include "base/lists.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Mall.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/widgets/events.h"
#include "screens/widgets/Itembox.h"
#include "shangcheng_shizhuang_listUI.h"

namespace {

class ClothItem : public shangcheng_shizhuang_listUI {
public:
    ClothItem() {
        slot_.setPosition(img_gz1.x(), img_gz1.y()), img_gz1.visible(false);
        addChild(xianshiyq);
        click(but_buy, &ClothItem::buy);
    }
    void dataSource(const ShopVo& offer) {
        offer_ = offer;
        slot_.show(std::to_string(offer.cid));
        lab_name.text(offer.name());
        clip_qianbi.skin(MoneyUtil::showMoneyIcon(offer.MoneyType));
        lab_jiage.text(std::to_string(offer.money));
        xianshiyq.visible(offer.statr.size());
        showIf(offer.cnt >= 0, xiangoushuliang);
        xiangoushuliang.text("限购:" + std::to_string(offer.cnt) + "/" + std::to_string(offer.week));
    }

private:
    void buy() {
        auto send = then([this] { SendEvent(Events::s_buy_shangcheng, offer_); });
        if (offer_.MoneyType == MoneyUtil::Yuanbao) alertYuBaoText(offer_.money, send);
        else send();
    }

    ShopVo offer_;
    Itembox& slot_ = add<Itembox>();
};

}  // namespace

ShopClothView::ShopClothView() {
    model_.setPosition(view_model.x(), view_model.y());
    shop_listy.selectHandler(then(&ShopClothView::select));
}

// Those of the present festival stand first; those of others aren't there.
void ShopClothView::setListData(std::vector<ShopVo> offers) {
    drop(offers, [](const ShopVo& offer) { return offer.statr.size() && !Mall::isOn(offer.statr); });
    std::ranges::stable_partition(offers, [](const ShopVo& offer) { return offer.statr.size() > 0; });
    int before = shop_listy.selectedIndex(), last = static_cast<int>(offers.size()) - 1;
    shop_listy.array<ClothItem>(std::move(offers));
    shop_listy.selectedIndex(std::min(std::max(before, 0), last));
    select(shop_listy.selectedIndex());
}

void ShopClothView::select(int place) {
    const ShopVo* offer = shop_listy.getItem<ShopVo>(place);
    if (!offer) return;
    const Value& item = table("item")[offer->cid];
    constexpr int32_t wings = 52, steps = 54;
    int32_t type = item.i("type");
    lab_name.text(offer->name()), lab_des.text(item.s("des"));
    model_.scale(type >= wings && type < steps ? .6 : type < wings && type >= 50 ? .8 : 1);
    model_.setSourcedata("neiguan", std::to_string(offer->cid), true);
    attributes_.setData(getNeedProArr(item["property"], myself().faction));
}
