#include "base/number.h"
#include "features/mall/auction/events.h"
#include "features/mall/auction/messages.h"
#include "features/mall/auction/rows.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "net/Asked.h"
#include "net/Connection.h"
#include "paimaihang_chushou1UI.h"
#include "screens/Watcher.h"
#include "screens/whyDear.h"
#include "screens/widgets/Itembox.h"
#include "screens/widgets/ListItemPanel.h"
#include "screens/widgets/ShopNumControl.h"
#include "screens/widgets/ToolFlyUtlis.h"

namespace {

// The page on which the player offers an item of his bag for sale. He chooses the price within the limits for this
// item.
struct NewPaimaiChuShouView : paimaihang_chushou1UI {
    static constexpr int32_t noPrice = 0;   // the player hasn't typed a price
    std::shared_ptr<const PropsVO> chosen;  // the item to sell; null for none
    int32_t sortCountWhenChosen = 0;        // ItemDataManager::order when the item was chosen
    Itembox& slot = add<Itembox>("");
    ListItemPanel& panel =
        add<ListItemPanel>("paimaihang", ListItemPanel::Look{.row = 6, .col = 20, .offx = 10, .offy = 10});
    ShopNumControl count{moreButton, lessButton, countInput};
    BaseControl server_;
    const std::string hint = itemLabel.text();

    NewPaimaiChuShouView() {
        slot.setPosition(itemImage.x(), itemImage.y());
        slot.isShowTipsBut = false;
        panel.setPosition(540, 56);
        panel.showTips = false;
        panel.setClickhander(then(&NewPaimaiChuShouView::itemClick));
        // The label with the total is updated whenever the price or the number changes.
        follow(*this, [this] { return int64_t{price()} * count.getNum(); }).tell([this](int64_t total) {
            totalLabel.text(std::to_string(total));
        });
        // When the player begins to type a price, the old one disappears. When he has typed it, setPrice() brings it
        // within the limits.
        listen(priceInput, UIEvent::focusIn, [this] { priceInput.text(""); });
        listen(priceInput, UIEvent::focusOut, [this] { setPrice(price()); });
        click(resetButton, [this] { choose(nullptr); });
        click(sellButton, &NewPaimaiChuShouView::ask);
        // Clears the page when the server has accepted the item. If the connection was lost before the answer, the page
        // is cleared as well, because the server may have accepted it.
        server_.reply(offerInAuction, *this, &NewPaimaiChuShouView::sold);
        server_.unknown(offerInAuction, *this, [this](const Asked<AuctionOffer>& offer) { sold(offer); });
        redrawOn(Events::fubenfubendata, &NewPaimaiChuShouView::list);  // the bag has changed
    }
    void itemClick(ListItem* cell) {
        if (!cell->data) return;
        UIBase3D* clicked = panel.getCell(cell->index);
        if (auto* box = dynamic_cast<Basebox*>(clicked->getChildByName(std::to_string(cell->data->cid)))) fly(*box);
        choose(std::dynamic_pointer_cast<const PropsVO>(cell->data));
    }
    // Shows the icon flying from the bag into the slot for the chosen item.
    void fly(const Basebox& from) const {
        ToolFlyUtlis::flyImgBuySkin(from.icon(), StageObj::toUI(from.devicePlace(0, 0)),
                                    StageObj::toUI(slot.devicePlace(0, 0)));
    }
    void startOver() override { choose(nullptr); }
    // `seq` is the slot of an item that is chosen at once, or 0 for none.
    void dataSource(const Value& seq) override {
        list();
        if (seq.i()) choose(session<ItemDataManager>().getVobyseq(seq.i()));
    }
    // Clears the page after the sale, unless the player has chosen another item in the meantime.
    void sold(const Asked<AuctionOffer>& offer) {
        if (chosen && chosen->id == offer->seq.told) choose(nullptr);
    }
    // Shows the items in the bag that can be sold: those with a price that aren't bound to the player.
    void list() {
        std::vector<Hooks::Item> items;
        for (const auto& item : session<ItemDataManager>().itemarr())
            if (item && !item->bind && item->price) items.push_back(item);
        panel.setData(items);
        // The chosen item is given up when it isn't in the bag any more. It is also given up when the bag was sorted,
        // because another item of the same kind may lie in its slot now.
        bool wasSorted = sortCountWhenChosen != session<ItemDataManager>().order;
        bool isGone = placeOf(keyOf(chosen), items) < 0;
        if (chosen && (wasSorted || isGone)) choose(nullptr);
    }

    int32_t price() const { return toInt(toNumber(priceInput.text())); }
    // Sets the price for one item, within the limits for its kind. With `noPrice` the highest allowed price is set.
    void setPrice(int32_t wanted) {
        if (!chosen) return priceInput.text("0");
        const Value& limits = table("item")[chosen->cid]["price"];  // the highest price, and then the lowest one
        int32_t highest = limits[0].i(), lowest = std::min(limits[1].i(1), highest);
        if (wanted == noPrice) wanted = highest;
        priceInput.text(std::to_string(std::clamp(wanted, lowest, highest)));
        priceRangeLabel.text(std::to_string(lowest) + " - " + std::to_string(highest));
    }
    // Chooses the item to sell. Null chooses none.
    void choose(std::shared_ptr<const PropsVO> item) {
        chosen = std::move(item);
        sortCountWhenChosen = session<ItemDataManager>().order;
        slot.data(chosen);
        if (!chosen) panel.clearSelected();
        sellButton.disabled(!chosen);
        showIf(chosen != nullptr, priceCurrencyClip, rangeCurrencyClip, totalCurrencyClip);
        itemLabel.text(chosen ? chosen->name : hint);
        priceRangeLabel.text("0");
        if (chosen)
            for (Clip* clip : {&priceCurrencyClip, &rangeCurrencyClip, &totalCurrencyClip})
                clip->index(currencyOf(chosen->cid) - 1);
        setPrice(noPrice);
        count.MaxNum = chosen ? static_cast<int>(chosen->counts) : 1;
        count.setNum(count.MaxNum);
    }

    // Called when the player taps the button. He has to confirm the sale.
    void ask() {
        constexpr int32_t priceIsMissing = 101252;
        setPrice(price());
        if (price() <= 0) return alertLanguage(priceIsMissing);
        MyAlert({selling, OwnSlot(*chosen), price(), count.getNum()});
    }
    // The question before the sale. The stack may have become smaller since the player chose the number.
    static Asking selling(const OwnSlot& slot, int32_t price, int32_t count) {
        constexpr int32_t askToSell = 215306;
        auto item = slot.find();
        if (!item) return {};
        count = static_cast<int32_t>(std::min<int64_t>(count, item->counts));
        return {language(askToSell, Price(currencyOf(item->cid), price).text(), withReason(*item), count),
                {Events::s_sellPro, slot, item->cid, price, count}};
    }
};

const Registered<NewPaimaiChuShouView> newPaimaiChuShouView;

}  // namespace
