/*
 * Shows the outfits on sale as a list that can be folded away, with a preview, a description and
 * attributes for the selected one. Unfolding only sends an event that asks for the category; the
 * rows appear once setListData is called with offers. Each row sends its own purchase, while the
 * view handles filtering, order and selection.
 */
#include "features/mall/window/ShopClothView.h"

#include "features/mall/window/events.h"
#include "gamedata/Mall.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/widgets/events.h"
#include "shangcheng_shizhuang_listUI.h"

namespace {

// Searches the fashion page row by row. The empty row is static, so the returned reference stays
// valid when no row has this item.
const Value& rowOf(int32_t cid) {
    static const Value none;
    for (const Value& row : table("mall")[Mall::Fashion].items())
        if (row.i("item_id") == cid) return row;
    return none;
}

class ClothItem : public shangcheng_shizhuang_listUI {
public:
    ClothItem() {
        addChild(xianshiyq);
        click(but_buy, &ClothItem::buy);
    }
    void dataSource(const ShopVo& offer) {
        offer_ = offer;
        img_gz1.show(offer.cid);
        lab_name.text(offer.name());
        clip_qianbi.skin(MoneyUtil::showMoneyIcon(offer.MoneyType));
        lab_jiage.text(std::to_string(offer.money));
        std::string usual = rowOf(offer.cid).s("normal_price");
        base_price.text(usual.empty() ? "" : "原价" + usual);
        xianshiyq.visible(offer.statr.size());
        // A negative count means that there is no limit. With cnt 2 and week 5 the label reads
        // 限购:2/5.
        showIf(offer.cnt >= 0, xiangoushuliang);
        xiangoushuliang.text("限购:" + std::to_string(offer.cnt) + "/" + std::to_string(offer.week));
    }

private:
    void buy() {
        Order send{Events::s_buy_shangcheng, offer_};
        if (offer_.MoneyType == MoneyUtil::Yuanbao) alertYuBaoText(offer_.money, send);
        else send();
    }

    ShopVo offer_;
};

}  // namespace

ShopClothView::ShopClothView() {
    shop_listy.selectHandler(then(&ShopClothView::select));
    btn_hy.label(language(21472));
    click(btn_hy, &ShopClothView::fold);
}

void ShopClothView::fold() {
    constexpr int32_t outfits = 6;
    isFolded = !isFolded;
    clip_jj.index(!isFolded);  // it tells that there is more
    if (isFolded) shop_listy.array<ClothItem>(std::vector<ShopVo>());
    else SendEvent(Events::FASHION_MALL_CHANGE_DATA, outfits);
}

// Those of the present festival stand first; those of others aren't there.
void ShopClothView::setListData(std::vector<ShopVo> offers) {
    // Offers that arrive after folding would otherwise fill the emptied list again.
    if (isFolded) return;
    clip_jj.index(1);
    drop(offers, [](const ShopVo& offer) { return offer.statr.size() && !Mall::isOn(offer.statr); });
    std::ranges::stable_partition(offers, [](const ShopVo& offer) { return offer.statr.size() > 0; });
    // Read before the rows are replaced. With 3 new offers an old index of 5 becomes 2, and -1
    // becomes 0. Without offers the result is -1, which std::clamp couldn't give, as its bounds
    // would be reversed.
    int before = shop_listy.selectedIndex(), last = static_cast<int>(offers.size()) - 1;
    shop_listy.array<ClothItem>(std::move(offers));
    shop_listy.selectedIndex(std::min(std::max(before, 0), last));
    select(shop_listy.selectedIndex());
}

void ShopClothView::select(int place) {
    const ShopVo* offer = shop_listy.getItem<ShopVo>(place);
    if (!offer) return;
    const Value& item = table("item")[offer->cid];
    lab_name.text(offer->name()), lab_des.text(item.s("des"));
    view_model.show(std::to_string(offer->cid));
    attributes_.setData(getNeedProArr(item["property"], myself().faction));
}
