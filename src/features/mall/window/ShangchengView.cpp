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

// The mall's row for an outfit; null if it doesn't sell it.
const Value& rowOfOutfit(int32_t cid) {
    static const Value none;
    for (const Value& row : table("mall")[Mall::Fashion].items())
        if (row.i("item_id") == cid) return row;
    return none;
}

// The row of an outfit, with its price and a button to buy it.
class ClothItem : public shangcheng_shizhuang_listUI {
public:
    ClothItem() {
        addChild(limitedImage);
        click(buyButton, &ClothItem::buy);
    }
    void dataSource(const ShopVo& offer) {
        offer_ = offer;
        itemSlot.show(offer.cid);
        nameLabel.text(offer.name());
        currencyImage.skin(MoneyUtil::showMoneyIcon(offer.MoneyType));
        priceLabel.text(std::to_string(offer.money));
        std::string usual = rowOfOutfit(offer.cid).s("normal_price");
        usualPriceLabel.text(usual.empty() ? "" : "原价" + usual);
        limitedImage.visible(offer.statr.size());
        showIf(offer.cnt >= 0, leftLabel);
        leftLabel.text("限购:" + std::to_string(offer.cnt) + "/" + std::to_string(offer.week));
    }

private:
    void buy() { MessageAlert({buying, offer_}, {.id = Again::Shop}); }
    // The question before the purchase. A player who has the outfit can buy a second one, for example for a friend.
    static Asking buying(const ShopVo& outfit) {
        Deal deal{.costs = {{outfit.MoneyType, outfit.money}}, .brings = {{outfit.cid, 1}}};
        return deal.buying({Events::s_buy_shangcheng, outfit});
    }

    ShopVo offer_;
};

// The button of a category of outfits. Its arrow shows whether the category is unfolded.
struct ClothBtn : shangcheng_shizhuang_list2UI {
    void setSelected() { foldClip.index(1); }
    void clearSelected() { foldClip.index(0); }
};

// The page with the outfits (时装). For the chosen outfit it shows the look and the attributes.
class ShopClothView : public shangcheng_shizhuangUI {
public:
    ShopClothView() {
        outfitList.selectHandler(then(&ShopClothView::select));
        constexpr int32_t outfitsLabel = 21472, othersLabel = 21473;
        outfits_.categoryButton.label(language(outfitsLabel));
        others_.categoryButton.label(language(othersLabel));
        click(outfits_.categoryButton, &ShopClothView::fold);
    }
    // Lists the outfits. Those that are only sold during the present festival come first, and those of other festivals
    // are left out.
    void setListData(std::vector<ShopVo> offers) {
        if (isFolded) return;
        outfits_.setSelected();
        auto isForFestival = [](const ShopVo& offer) { return offer.statr.size() > 0; };
        drop(offers, [&](const ShopVo& offer) { return isForFestival(offer) && !Mall::isOn(offer.statr); });
        std::ranges::stable_partition(offers, isForFestival);
        outfitList.array<ClothItem>(std::move(offers));
        outfitList.keep();
    }
    // For scripts, which can have a mall of their own: reduces the number that is left after a purchase.
    void updateShopItemCnt(const ShopVo& sold) {
        for (int i = 0; i < outfitList.length(); ++i) {
            ShopVo offer = *outfitList.getItem<ShopVo>(i);
            if (offer.cid == sold.cid && offer.cnt > 0) {
                --offer.cnt;
                outfitList.changeItem(i, offer);
            }
        }
    }
    bool isFolded = false;  // the category is folded up, so that only its button is shown

private:
    void fold() {
        constexpr int32_t outfits = 6;
        isFolded = !isFolded;
        if (isFolded) {
            outfits_.clearSelected();
            outfitList.array<ClothItem>(std::vector<ShopVo>());
        } else SendEvent(Events::FASHION_MALL_CHANGE_DATA, outfits);
    }
    void select(int row) {
        const ShopVo* offer = outfitList.getItem<ShopVo>(row);
        if (!offer) return;
        const Value& item = table("item")[offer->cid];
        nameLabel.text(offer->name());
        descriptionLabel.text(item.s("des"));
        modelView.showOutfit(offer->cid);
        attributes_.setData(getNeedProArr(item["property"], myself().faction));
    }

    ProPanlView& attributes_ = add<ProPanlView>(attributesBox);
    ClothBtn &outfits_ = part("btn_hy"), &others_ = part("btn_ch");
};

// The page of the table "mall" for each tab. The first tab has the changing offers instead.
constexpr int32_t pages[] = {0, Mall::ForIngots, Mall::ForCoins, Mall::Fashion, Mall::ForPoints};

// The cell of an offer. It has a red dot if the player can pay for an item that is sold in a limited number.
struct Shangchengitem : shangcheng_itemUI {
    // Shows the item with its price, the discount, and the privilege that the player needs to buy it. A sold-out offer
    // is grey.
    void dataSource(const ShopVo& offer) {
        itemSlot.show(offer.cid);
        auto* item = dynamic_cast<const PropsVO*>(itemSlot.data().get());
        if (item) nameLabel.text(ColorUtil::nameOf(*item));
        currencyImage.skin(MoneyUtil::showMoneyIcon(offer.MoneyType));
        priceLabel.text(std::to_string(offer.money));
        gray(offer.cnt == 0);
        bool isChangingOffer = offer.xsli != 0;
        bool hasDiscount = isChangingOffer && offer.type;  // of the changing offers `type` is the discount
        showIf(offer.vip > 0, privilegeClip);
        showIf(hasDiscount, discountImage, discountClip, discountLabel);
        privilegeClip.index(offer.vip - 1);
        discountClip.index(offer.type - 1);
        bool isLimited = offer.cnt > 0 && !isChangingOffer;
        double dotX = itemSlot.x() + itemSlot.width() - 20, dotY = itemSlot.y() - 8;
        followTishi(*this, dotX, dotY, [isLimited, price = offer.money, type = offer.MoneyType] {
            return isLimited && MoneyUtil::haveMoenyByType(price, type, Silently, false);
        });
    }
};

// A page with offers. Beside the list it shows the chosen one.
struct ShopBangyuanView : shangcheng_bangyuanUI {
    // The offer that the player has chosen. When it disappears, no other one is chosen in its place, because he could
    // buy that one by mistake.
    ShopVo chosen;

    ShopBangyuanView() { offerList.selectHandler(then(&ShopBangyuanView::select)); }
    void startOver() override {
        chosen = {};
        chosenView.cleartLab();
    }
    // Lists the offers, and selects the chosen one again. If the player hasn't chosen any yet, the first one is
    // selected.
    void setListArr(const std::vector<ShopVo>& offers) {
        offerList.array<Shangchengitem>(offers);
        bool isFirstTime = !chosen.cid && !offers.empty();
        int row = isFirstTime ? 0 : placeOf(keyOf(chosen), offers);  // -1 if the chosen offer has disappeared
        offerList.selectedIndex(row);
        select(row);
    }
    // Shows an offer beside the list. For row -1 nothing is shown there.
    void select(int row) {
        const ShopVo* offer = offerList.getItem<ShopVo>(row);
        chosenView.visible(offer);
        if (!offer) return chosenView.cleartLab();
        chosen = *offer;
        chosenView.setShowVo(chosen);
    }
};

// The page with the changing offers (限时). The server tells which of them are sold, and how many items are left.
struct XianShiShop : ShopBangyuanView {
    int32_t group = 0;  // the number of the shown group of offers

    XianShiShop() { addEvent(Events::up_xianshishopdata, &XianShiShop::showOffers); }
    void startOver() override {
        ShopBangyuanView::startOver();
        setListArr({});
    }
    void setData() { SendEvent(Events::s_smshopdate); }
    // Shows the offers that the server has sent. `index` is the number of their group. When another group begins, the
    // player's choice is forgotten.
    void showOffers(const std::vector<LimitedOffer>& offers, int32_t index) {
        if (!visible()) return;
        if (group != index) {
            group = index;
            chosen = {};
        }
        auto rows = Mall::limitedRows(group).items();
        std::vector<ShopVo> shown;
        for (const LimitedOffer& offer : offers) {
            auto row = std::ranges::find_if(rows, [&](const Value& row) { return isShown(row, offer); });
            if (row != rows.end()) shown.push_back(session<Mall>().limitedOffer(*row));
        }
        setListArr(shown);
    }
    // Whether this row of the table belongs to the offer, and the offer is shown.
    static bool isShown(const Value& row, const LimitedOffer& offer) {
        bool isGone = row.i("type_param") == ShangChengShowBuy::leavesWhenSoldOut && offer.num <= 0;
        return row.i("item_id") == offer.cid && row.i("show") == 1 && !isGone;
    }
};

// The mall (商城). Each tab has the offers for another currency, and there are tabs for changing offers and for
// outfits.
struct ShangchengView : shangchengdiUI {
    std::vector<ShopVo> offers;  // those of the shown tab
    XianShiShop& limitedPage = part("xianshi");
    ShopBangyuanView& offersPage = part("bangyuan");
    int32_t outfitPage = Mall::Fashion;  // the page of the table "mall" with the unfolded category of outfits
    TabPane& tab = add<TabPane>(then(&ShangchengView::showTab));
    ShopClothView& outfitsPage = add<ShopClothView>();

    ShangchengView() {
        tab.addBtnArr({&limitedTabButton, &ingotsTabButton, &coinsTabButton, &outfitsTabButton, &pointsTabButton});
        outfitsPage.setPosition(22, 118);
        addEvent(Events::updateBangYuanShangCheng, &ShangchengView::stockCame);
        // The player has unfolded a category of outfits. Its number is one less than that of its page in the table.
        addEvent(Events::FASHION_MALL_CHANGE_DATA, [this](int32_t category) {
            outfitPage = category + 1;
            if (!showsOutfits()) return;
            readOffers();
            fill();
        });
        // Each tab has a red dot as long as Mall::hasRarity() is true for its page. Outfits never cause one.
        for (size_t i = 0; i < std::size(pages); ++i) {
            int32_t page = pages[i];
            if (page == Mall::Fashion) continue;
            UIButton* button = tab.getBut(static_cast<int>(i));
            followTishi(*button, button->width() - 24, -4, [page] { return session<Mall>().hasRarity(page); });
        }
    }
    void opened() override {
        SendEvent(Events::s_zhuangbeijifen);
        tab.setindex(limitedTabButton.visible() ? index : 1, true);
    }
    // Tells the server and the window for buying an item that the mall is closed. After the player's first visit the
    // mall's button on the main screen has no red dot any more.
    void close(const std::string& type) override {
        shangchengdiUI::close(type);
        SendEvent(Events::s_shenmilist_5);
        session<Mall>().wasThere = true;
    }

    void startOver() override {
        limitedPage.startOver();
        offersPage.startOver();
        outfitsPage.isFolded = false;
        outfitPage = Mall::Fashion;
    }
    bool showsOutfits() const { return pages[tab.index()] == Mall::Fashion; }
    int32_t shownPage() const { return showsOutfits() ? outfitPage : pages[tab.index()]; }
    void showTab(int index) {
        bool isLimited = index == 0;
        showIf(isLimited, limitedPage);
        showIf(showsOutfits(), outfitsPage);
        showIf(!isLimited && !showsOutfits(), offersPage);
        if (isLimited) return limitedPage.setData();
        readOffers();
        fill();
        SendEvent(Events::s_shenmilist, shownPage());  // asks how many items are left
    }
    // Collects the offers of the shown page that are for the player's class and gender.
    void readOffers() {
        offers.clear();
        for (const Value& row : table("mall")[shownPage()].items()) {
            if (!Mall::isOffered(row) || ItemUtil::isItemJopOrSex(row.i("item_id"))) continue;
            offers.push_back(session<Mall>().offer(shownPage(), row));
        }
        sortBy(offers, [](const ShopVo& offer) { return offer.index; });
    }
    // Called when the server has sent how many items are left.
    void stockCame() {
        const Mall& mall = session<Mall>();
        for (ShopVo& offer : offers)
            if (mall.stock.contains(offer.type)) offer.cnt = mall.leftOf(offer.type, offer.cid, offer.MoneyType);
        fill();
    }
    void fill() {
        if (showsOutfits()) outfitsPage.setListData(offers);
        else offersPage.setListArr(offers);
    }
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
const OfferMember stockOfTheirs("setDateArr", &XianShiShop::showOffers, 1);
// The traders in the villages open the mall's tab for coins.
const NpcService trader(1, [](int32_t npc) {
    openAt(npc, {.type = "new_shangcheng", .index = 2, .action = MenuParams::OPEN});
});

}  // namespace
