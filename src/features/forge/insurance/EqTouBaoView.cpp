#include "features/forge/insurance/events.h"
#include "features/forge/insurance/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/Prompts.h"
#include "screens/Deal.h"
#include "screens/hooks.h"
#include "screens/texts.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/TapAway.h"
#include "script/Offer.h"
#include "toubao_1UI.h"

namespace {

constexpr int32_t fullyInsuredText = 215195;

// The row with the price and the highest number of insurances for a kind of equipment.
const Value& getTouBao(int32_t cid) { return table("equip_baohu")[cid]; }

// Updates a piece of equipment that has been insured.
struct InsuranceControl : BaseControl {
    InsuranceControl() {
        reply(Events::s_toubao, [](int32_t seq, int32_t count) {
            auto equip = asEquip(session<ItemDataManager>().getByserProvse(seq));
            if (!equip) return;
            equip->jianding = count;
            session<ItemDataManager>().announce(equip);
        });
    }
};

// The window in which the player insures a piece of equipment. He can buy several insurances at once, and each one
// costs more than the one before.
class EqTouBaoView : public TapAway<toubao_1UI> {
public:
    ItemDataManager::Equip vo;  // the piece

    EqTouBaoView() {
        click(moreButton, [this] { choose(std::min(count_ + 1, maxCount_)); });
        click(fewerButton, [this] { choose(count_ > 1 ? count_ - 1 : count_); });
        click(maximumButton, [this] { choose(maxCount_); });
        click(insureButton, &EqTouBaoView::insure);
        click(cancelButton, [this] { close(); });
        addEvent(Events::eqdata_update, &EqTouBaoView::bagChanged);
        server_.reply(Events::s_toubao, *this, [this](int32_t seq, int32_t) {
            if (isPopup() && vo->id == seq) ShowData(vo);
        });
    }
    // Opens the window for a piece of equipment. One insurance is chosen at first.
    void ShowData(const ItemDataManager::Equip& equip) {
        constexpr int usualLimit = 10;
        vo = equip;
        itemBox.data(equip);
        nameLabel.text(equip->name);
        int limit = row().i("maxcount", usualLimit);
        maxCount_ = std::max(limit - equip->jianding, 0);
        insuredLabel.text(std::to_string(equip->jianding));
        limitLabel.text(std::to_string(limit));
        materialCaption.text(table("item")[row().s("sub_item")].s("name"));
        choose(std::min(maxCount_, 1));
        show();
    }

private:
    const Value& row() const { return getTouBao(vo->cid); }
    // Shows the piece again and keeps the chosen number, or closes the window if the piece is gone. The object has to
    // be looked up by its slot, because it is another one when the server has sent the whole bag again.
    void bagChanged() {
        auto equip = asEquip(session<ItemDataManager>().getByserProvse(vo->id));
        if (!equip || equip->cid != vo->cid) return close();
        int chosenCount = count_;
        ShowData(equip);
        choose(std::min(chosenCount, maxCount_));
    }
    // Sets the number of insurances that the player wants to buy.
    void choose(int count) {
        count_ = count;
        hasEnough_ = showShare(materialLabel, Needed(row()).held(), priceOf(*vo, count));
        countLabel.text(std::to_string(count));
    }
    void insure() {
        if (!hasEnough_) return Prompts::showKuaiJie("toubao");
        if (!count_) return alertLanguage(fullyInsuredText);
        MyAlert({askToInsure, OwnSlot(*vo), count_}, {.id = Again::Insurance});
    }
    static Asking askToInsure(const OwnSlot& slot, int count) {
        constexpr int32_t question = 215196;
        auto equip = asEquip(slot.find());
        if (!equip) return {};
        Price price{getTouBao(equip->cid).i("sub_item"), priceOf(*equip, count)};
        return paying(price, language(question, Deal::sum, count), {Events::s_toubao, slot, count});
    }
    // The price of the next `count` insurances for this piece.
    static int32_t priceOf(const EquipVO& equip, int count) {
        const Value& prices = getTouBao(equip.cid)["sub_num"];
        int32_t sum = 0;
        for (int i = 0; i < count; ++i) sum += prices[equip.jianding + i].i();
        return sum;
    }

    BaseControl server_;
    int count_ = 0;           // the number of insurances that the player wants to buy
    int maxCount_ = 0;        // the highest number that he can buy
    bool hasEnough_ = false;  // he has enough to pay for them
};

// Opens the window for a piece of equipment. Returns false, and tells the player why, if it can't be insured now.
bool offer(const Hooks::Item& item) {
    auto equip = asEquip(session<ItemDataManager>().getByserProvse(item->id));
    if (!equip) return false;
    if (equip->jianding >= getTouBao(equip->cid).i("maxcount")) {
        alertLanguage(fullyInsuredText);
        return false;
    }
    int32_t firstDay = table("fight_sundry")["31"].i();
    if (DateUtil::kfDayNum() + 1 < firstDay) {
        Alert(language(Texts::opensOnDay, firstDay));
        return false;
    }
    session<EqTouBaoView>().ShowData(equip);
    return true;
}

const Controller<InsuranceControl> control;
const Registered<EqTouBaoView> eqTouBaoView;
const Offer<&EqTouBaoView::ShowData, &EqTouBaoView::vo> insurance;
const OfferAs insurePiece("PlayerControl.s_toubao",
                          [](OwnSlot piece, int32_t count) { SendEvent(Events::s_toubao, piece, count); });
const Answer insures(Hooks::insure, offer);

}  // namespace
