#include "features/mall/window/events.h"
#include "features/mall/window/messages.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/Mall.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/buttons.h"
#include "screens/panels/events.h"
#include "screens/panels/NpcService.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/events.h"
#include "screens/widgets/ProPanlView.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "shangcheng_bangyuanUI.h"
#include "shangcheng_itemUI.h"
#include "shangcheng_shizhuang_list2UI.h"
#include "shangcheng_shizhuang_listUI.h"
#include "shangcheng_shizhuangUI.h"
#include "shangchengdiUI.h"
#include "velm/OfferRow.h"

namespace {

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
        showIf(offer.cnt >= 0, xiangoushuliang);
        xiangoushuliang.text("限购:" + std::to_string(offer.cnt) + "/" + std::to_string(offer.week));
    }

private:
    // He may want a second one for a friend.
    void buy() {
        auto buying = [](const ShopVo& outfit) {
            return Deal{{{outfit.MoneyType, outfit.money}}, {{outfit.cid, 1}}}.buying(
                {Events::s_buy_shangcheng, outfit});
        };
        MessageAlert({buying, offer_}, {.id = Again::Shop});
    }

    ShopVo offer_;
};

// Folds and unfolds a category of outfits, as its arrow shows.
struct ClothBtn : shangcheng_shizhuang_list2UI {
    void setSelected() { clip_jj.index(1); }
    void clearSelected() { clip_jj.index(0); }
};

// Outfits in the mall: what each looks like and gives, and a button to buy it.
class ShopClothView : public shangcheng_shizhuangUI {
public:
    ShopClothView() {
        shop_listy.selectHandler(then(&ShopClothView::select));
        outfits_.btn_ch.label(language(21472));
        others_.btn_ch.label(language(21473));
        click(outfits_.btn_ch, &ShopClothView::fold);
    }
    // Those of the present festival stand first; those of others aren't there.
    void setListData(std::vector<ShopVo> offers) {
        if (isFolded) return;
        outfits_.setSelected();
        drop(offers, [](const ShopVo& offer) { return offer.statr.size() && !Mall::isOn(offer.statr); });
        std::ranges::stable_partition(offers, [](const ShopVo& offer) { return offer.statr.size() > 0; });
        shop_listy.array<ClothItem>(std::move(offers));
        shop_listy.keep();
    }
    // For scripts, whose mall has sold one.
    void updateShopItemCnt(const ShopVo& sold) {
        for (int i = 0; i < shop_listy.length(); ++i) {
            ShopVo offer = *shop_listy.getItem<ShopVo>(i);
            if (offer.cid == sold.cid && offer.cnt > 0) {
                --offer.cnt;
                shop_listy.changeItem(i, offer);
            }
        }
    }
    bool isFolded = false;  // only the button of the category is there

private:
    void fold() {
        constexpr int32_t outfits = 6;
        isFolded = !isFolded;
        if (isFolded) {
            outfits_.clearSelected();
            shop_listy.array<ClothItem>(std::vector<ShopVo>());
        } else SendEvent(Events::FASHION_MALL_CHANGE_DATA, outfits);
    }
    void select(int place) {
        const ShopVo* offer = shop_listy.getItem<ShopVo>(place);
        if (!offer) return;
        const Value& item = table("item")[offer->cid];
        lab_name.text(offer->name());
        lab_des.text(item.s("des"));
        view_model.showOutfit(offer->cid);
        attributes_.setData(getNeedProArr(item["property"], myself().faction));
    }

    ProPanlView& attributes_ = add<ProPanlView>(view_sx);
    ClothBtn &outfits_ = part("btn_hy"), &others_ = part("btn_ch");
};

// By tab; the first one has a table of its own.
constexpr int32_t pages[] = {0, Mall::ForIngots, Mall::ForCoins, Mall::Fashion, Mall::ForPoints};

struct Shangchengitem : shangcheng_itemUI {
    void dataSource(const ShopVo& offer) {
        img_wuping.show(offer.cid);
        auto* item = dynamic_cast<const PropsVO*>(img_wuping.data().get());
        if (item) number_2.text(ColorUtil::nameOf(*item));
        yuanbao.skin(MoneyUtil::showMoneyIcon(offer.MoneyType));
        number_1.text(std::to_string(offer.money));
        gray(offer.cnt == 0);
        bool isCheaper = offer.xsli && offer.type;
        showIf(offer.vip > 0, clip_vip);
        showIf(isCheaper, biaoqian, clip_num, zhe);
        clip_vip.index(offer.vip - 1);
        clip_num.index(offer.type - 1);
        bool isRare = offer.cnt > 0 && !offer.xsli;
        followTishi(*this, img_wuping.x() + img_wuping.width() - 20, img_wuping.y() - 8,
                    [isRare, price = offer.money, type = offer.MoneyType] {
                        return isRare && MoneyUtil::haveMoenyByType(price, type, Silently, false);
                    });
    }
};

// A shelf of goods, and beside it the one that is looked at.
struct ShopBangyuanView : shangcheng_bangyuanUI {
    ShopVo chosen;  // nothing is bought in its place when it is sold out and gone

    ShopBangyuanView() { list_shang.selectHandler(then(&ShopBangyuanView::select)); }
    void startOver() override {
        chosen = {};
        view_you.cleartLab();
    }
    void setListArr(const std::vector<ShopVo>& shelf) {
        list_shang.array<Shangchengitem>(shelf);
        int place = chosen.cid || shelf.empty() ? placeOf(keyOf(chosen), shelf) : 0;
        list_shang.selectedIndex(place);
        select(place);
    }
    void select(int place) {
        const ShopVo* offer = list_shang.getItem<ShopVo>(place);
        view_you.visible(offer);
        if (!offer) return view_you.cleartLab();
        chosen = *offer;
        view_you.setShowVo(chosen);
    }
};

// What is there for a while: the server tells what is left of it.
struct XianShiShop : ShopBangyuanView {
    int32_t day = 0;  // whose goods lie there

    XianShiShop() { addEvent(Events::up_xianshishopdata, &XianShiShop::setDateArr); }
    void startOver() override {
        ShopBangyuanView::startOver();
        setListArr({});
    }
    void setData() { SendEvent(Events::s_smshopdate); }
    void setDateArr(const std::vector<LimitedOffer>& offers, int32_t index) {
        if (!visible()) return;
        if (day != index) {
            day = index;
            chosen = {};
        }
        std::vector<ShopVo> shelf;
        for (const LimitedOffer& known : offers) {
            auto rows = Mall::limitedRows(index).items();
            auto row = std::ranges::find_if(rows, [&](const Value& row) {
                bool isGone = row.i("type_param") == ShangChengShowBuy::leaves && known.num <= 0;
                return row.i("item_id") == known.cid && row.i("show") == 1 && !isGone;
            });
            if (row != rows.end()) shelf.push_back(session<Mall>().limitedOffer(*row));
        }
        setListArr(shelf);
    }
};

// The mall, by its tabs.
struct ShangchengView : shangchengdiUI {
    std::vector<ShopVo> shelf;
    XianShiShop& limited = part("xianshi");
    ShopBangyuanView& goods = part("bangyuan");
    int32_t outfits = Mall::Fashion;  // the page of the table with the category that is open
    TabPane& tab = add<TabPane>(then(&ShangchengView::showTab));
    ShopClothView& clothes = add<ShopClothView>();

    ShangchengView() {
        tab.addBtnArr({&btn_xianshi, &btn_yuanbao, &but_bangyuan, &btn_shizhuang, &btn_jifensd});
        clothes.setPosition(22, 118);
        addEvent(Events::updateBangYuanShangCheng, &ShangchengView::updateBangYuan);
        addEvent(Events::FASHION_MALL_CHANGE_DATA, [this](int32_t category) {
            outfits = category + 1;
            if (hasClothes()) {
                fillShelf();
                fill();
            }
        });
        for (size_t i = 0; i < std::size(pages); ++i)
            if (UIButton* button = tab.getBut(static_cast<int>(i)); pages[i] != Mall::Fashion)
                followTishi(*button, button->width() - 24, -4,
                            [page = pages[i]] { return session<Mall>().hasRarity(page); });
    }
    void opened() override {
        SendEvent(Events::s_zhuangbeijifen);
        tab.setindex(btn_xianshi.visible() ? index : 1, true);
    }
    // From now on the button on the main screen keeps still.
    void close(const std::string& type) override {
        shangchengdiUI::close(type);
        SendEvent(Events::s_shenmilist_5);
        session<Mall>().wasThere = true;
    }

    void startOver() override {
        limited.startOver();
        goods.startOver();
        clothes.isFolded = false;
        outfits = Mall::Fashion;
    }
    bool hasClothes() const { return pages[tab.index()] == Mall::Fashion; }
    int32_t shownPage() const { return hasClothes() ? outfits : pages[tab.index()]; }
    void showTab(int place) {
        showIf(!place, limited);
        showIf(hasClothes(), clothes);
        showIf(place && !hasClothes(), goods);
        if (!place) return limited.setData();
        fillShelf();
        fill();
        SendEvent(Events::s_shenmilist, shownPage());  // how much is left of what there isn't without end
    }
    void fillShelf() {
        shelf.clear();
        for (const Value& row : table("mall")[shownPage()].items()) {
            if (!Mall::isOffered(row) || ItemUtil::isItemJopOrSex(row.i("item_id"))) continue;
            shelf.push_back(session<Mall>().offer(shownPage(), row));
        }
        sortBy(shelf, [](const ShopVo& offer) { return offer.index; });
    }
    void updateBangYuan() {
        const Mall& mall = session<Mall>();
        for (ShopVo& offer : shelf)
            if (mall.stock.contains(offer.type)) offer.cnt = mall.leftOf(offer.type, offer.cid, offer.MoneyType);
        fill();
    }
    void fill() { hasClothes() ? clothes.setListData(shelf) : goods.setListArr(shelf); }
};

const ButtonSign festival("new_shangcheng", {"png.zhukong.you.xianshi", Mall::isFestival, 3});
const Registered<ShangchengView> new_shangcheng("new_shangcheng");
const OfferRow<Shangchengitem, ShopVo> offerRow;
const OfferRow<ClothItem> outfitRow;
const Registered<ClothBtn, ShopBangyuanView, XianShiShop, ShopClothView> partsOfIt;
const Offer<&ClothBtn::setSelected, &ClothBtn::clearSelected, &ShopBangyuanView::setListArr, &XianShiShop::setData,
            &ShopClothView::setListData, &ShopClothView::updateShopItemCnt>
    ofTheirs;
const OfferMember unfolds("cleaAll", [](ShopClothView& outfits) { outfits.isFolded = false; });
const OfferMember stockOfTheirs("setDateArr", &XianShiShop::setDateArr, 1);
// Traders of villages sell for coins.
const NpcService trader(1, [](int32_t npc) {
    openAt(npc, {.type = "new_shangcheng", .index = 2, .action = MenuParams::OPEN});
});

}  // namespace
