/*
 * Shows, for one row of the table "chanchu", buttons with links and a list of shop offers.
 * Scripts, prompts and the buttons added with addBtn() all end in showKuaiJie(), which stores the
 * row, lays out the links, then the shop part, and then shows the window. The stored row is used
 * again in close(), to decide whether the shops' stock is requested.
 */
#include "screens/panels/KuaiSuGouMaiView.h"

#include "base/lists.h"
#include "base/Tell.h"
#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/Prompts.h"
#include "gamedata/ShopVo.h"
#include "screens/hooks.h"
#include "screens/panels/events.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Offer.h"
#include "script/session.h"
#include "script/SpendsNothing.h"
#include "suishengshangdian_itemUI.h"
#include "velm/OfferRow.h"

namespace {

constexpr int margin = 20;

// The index of a currency's picture. The pictures are in the order of the currencies 1 to 5, and the last one is for
// currency 16.
int32_t pictureOf(int32_t currency) { return currency == 16 ? 5 : currency - 1; }

struct KuaiSuBuyItem : suishengshangdian_itemUI {
    std::shared_ptr<const ShopVo> offer;

    KuaiSuBuyItem() {
        click(buyButton, [this] {
            if (offer) Hooks::buy(*offer);
        });
    }
    // Shows an item with its price in the shops. If no shop sells it to the player, or if it is sold out, the row is
    // disabled.
    void dataSource(int32_t cid) {
        itemSlot.show(cid);
        auto* item = dynamic_cast<const PropsVO*>(itemSlot.data().get());
        nameLabel.text(item ? item->name : "");
        offer = KuaiSuGouMaiView::offerOf(cid);
        bool isOnlyForVip = offer && offer->vip > 0;
        bool isSoldOut = offer && offer->cnt == 0;
        showIf(isOnlyForVip, vipClip);
        showIf(offer != nullptr, currencyClip, priceLabel);
        disabled(!offer || isSoldOut);
        if (!offer) return;
        // With a `vip` of 0 the index is -1, but the clip is hidden then.
        vipClip.index(offer->vip - 1);
        currencyClip.index(pictureOf(offer->MoneyType));
        priceLabel.text(std::to_string(offer->money));
    }
};

}  // namespace

KuaiSuGouMaiView::KuaiSuGouMaiView()
    : firstPlace_{linkButton1.x(), linkButton1.y()}, onlyPlace_{onlyLinkPlaceholder.x(), onlyLinkPlaceholder.y()} {
    // Its position was already read into `onlyPlace_` by the initializer above.
    onlyLinkPlaceholder.removeSelf();
    // This refreshes the present rows only. Which items are listed is decided in showShop(), so it
    // stays the same until showKuaiJie() runs again.
    redrawOn(Events::updateBangYuanShangCheng, &KuaiSuGouMaiView::UpShopListDates);
    for (Button* button : linkButton)
        click(*button, [this, button] {
            // The copy keeps the link intact even if showLinks() renames the button before the
            // link is carried out.
            std::string link = button->name;
            close();
            Prompts::exeStr(link);
        });
}

void KuaiSuGouMaiView::showKuaiJie(const std::string& resource) {
    row_ = table("chanchu")[resource];
    // Without a row, a window that still shows another resource is closed too.
    if (row_.isNull()) return close();
    // The parts from split() are views into this string, so it must live until showLinks()
    // returns.
    std::string links = row_.s("get");
    showLinks(split(links, '|'));
    showShop();
    show();
}

void KuaiSuGouMaiView::showLinks(const std::vector<std::string_view>& links) {
    // A single link moves the first button to the place of the placeholder. The other buttons are
    // never moved.
    UIPoint place = links.size() == 1 ? onlyPlace_ : firstPlace_;
    linkButton1.setPosition(place.x, place.y);
    for (size_t i = 0; i < linkButton.size(); ++i) {
        Button& button = *linkButton[i];
        // With links "a|b" the first two buttons get the names "a" and "b", and the rest get an
        // empty name, which hides them. Links beyond the number of buttons are dropped.
        button.name = i < links.size() ? links[i] : "";
        button.visible(!button.name.empty());
        button.label(TaskUtil::getStrName(button.name));
    }
}

void KuaiSuGouMaiView::showShop() {
    std::vector<int32_t> sold;
    for (const Value& cid : row_["item"].items())
        if (offerOf(cid.i())) sold.push_back(cid.i());
    showIf(!sold.empty(), shopGroundImage, shopLabel);
    shopList.array<KuaiSuBuyItem>(sold);
    shopList.fit(3, {});
    // Without offers the background ends where the shop part would begin. Otherwise it ends below
    // the list: at y 200 and height 150 that is 200 + 150 + 20 = 370. So the list must be filled
    // and fitted first.
    groundImage.height(sold.empty() ? shopGroundImage.y() : shopList.y() + shopList.height() + margin);
    height(groundImage.height());
}

void KuaiSuGouMaiView::addBtn(UIBase3D& button, UIBase3D& target, const std::string& resource) {
    // Adding a button again replaces its entry, and entries whose target is gone are dropped.
    drop(openers_, [&](const Opener& known) { return known.button == &button || known.target.expired(); });
    openers_.push_back({&button, target.self(), resource});
    click(button, [this, button = &button] { clickBtn(*button); });
}

void KuaiSuGouMaiView::clickBtn(const UIBase3D& button) {
    auto opener = std::ranges::find(openers_, &button, &Opener::button);
    if (opener == openers_.end()) return;
    target_ = opener->target;
    showKuaiJie(opener->resource);
    // The window may have stayed closed for want of a row, and then there is nothing to watch.
    if (isPopup()) doFrameLoop(1, &KuaiSuGouMaiView::watchTarget);
}

void KuaiSuGouMaiView::watchTarget() {
    auto target = target_.lock();
    if (!target || !target->scene()) close();
}

void KuaiSuGouMaiView::close(const std::string& type) {
    // Stops the watch even if the window is already closed.
    clearTimer(&KuaiSuGouMaiView::watchTarget);
    if (!isPopup()) return;
    TapAway::close(type);
    if (!row_["item"].isNull())
        for (int shop : {2, 3, 4}) SendEvent(Events::s_shenmilist, shop);  // requests the shops' stock again
}

static const OfferAs forScripts("KuaiSuGouMaiView.getInstance", [] { return &session<KuaiSuGouMaiView>(); });
static const OfferRow<KuaiSuBuyItem> soldRow;
static const OfferMember ways[] = {
    {"showKuaiJie", &KuaiSuGouMaiView::showKuaiJie},
    {"UpShopListDates", &KuaiSuGouMaiView::UpShopListDates},
    {"addBtn",
     [](KuaiSuGouMaiView& ways, UIBase3D* button, UIBase3D* target, std::string resource) {
         if (button && target) ways.addBtn(*button, *target, resource);
     }},
    {"clickBtn",
     [](KuaiSuGouMaiView& ways, UIBase3D* button) {
         if (button) ways.clickBtn(*button);
     }},
};
// The prompt opens nothing while either of these two flags is set.
static const Answer more(Prompts::showKuaiJie, [](const std::string& resource) {
    if (!SpendsNothing::all && !Quietly::all) session<KuaiSuGouMaiView>().showKuaiJie(resource);
});
