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

constexpr int32_t fullyInsuredText = 215195, askToInsure = 215196;
constexpr int usualMost = 10;

const Value& getTouBao(int32_t cid) { return table("equip_baohu")[cid]; }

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

// How often a piece of equipment is to be insured. Each time costs more.
class EqTouBaoView : public TapAway<toubao_1UI> {
public:
    ItemDataManager::Equip vo;

    EqTouBaoView() {
        click(btn_jia, [this] { choose(std::min(toubaoNum_ + 1, toubaoMax_)); });
        click(btn_jian, [this] { choose(toubaoNum_ > 1 ? toubaoNum_ - 1 : toubaoNum_); });
        click(btn_zuidashuliang, [this] { choose(toubaoMax_); });
        click(btn_toubao, &EqTouBaoView::insure);
        click(btn_qx, [this] { close(); });
        addEvent(Events::eqdata_update, &EqTouBaoView::bagChanged);  // what was paid goes after the answer
        server_.reply(Events::s_toubao, *this, [this](int32_t seq, int32_t) {
            if (isPopup() && vo->id == seq) ShowData(vo);
        });
    }
    void ShowData(const ItemDataManager::Equip& equip) {
        vo = equip;
        img_item.data(equip);
        lab_name.text(equip->name);
        int most = row().i("maxcount", usualMost);
        toubaoMax_ = std::max(most - equip->jianding, 0);
        number.text(std::to_string(equip->jianding));
        max_number.text(std::to_string(most));
        lab_xiaohao.text(table("item")[row().s("sub_item")].s("name"));
        choose(std::min(toubaoMax_, 1));
        show();
    }

private:
    const Value& row() const { return getTouBao(vo->cid); }
    // A new list has brought other objects.
    void bagChanged() {
        auto equip = asEquip(session<ItemDataManager>().getByserProvse(vo->id));
        if (!equip || equip->cid != vo->cid) return close();
        int wanted = toubaoNum_;
        ShowData(equip);
        choose(std::min(wanted, toubaoMax_));
    }
    void choose(int count) {
        toubaoNum_ = count;
        int32_t price = priceOf(*vo, count);
        int64_t held = Needed(row()).held();
        numOk_ = showShare(lab_jifen, held, price);
        shuliang.text(std::to_string(count));
    }
    void insure() {
        if (!numOk_) return Prompts::showKuaiJie("toubao");
        if (!toubaoNum_) return alertLanguage(fullyInsuredText);
        MyAlert({insuring, OwnSlot(*vo), toubaoNum_}, {.id = Again::Insurance});
    }
    static Asking insuring(const OwnSlot& asked, int count) {
        auto equip = asEquip(asked.find());
        if (!equip) return {};
        return paying({getTouBao(equip->cid).i("sub_item"), priceOf(*equip, count)},
                      language(askToInsure, Deal::sum, count), {Events::s_toubao, asked, count});
    }
    static int32_t priceOf(const EquipVO& equip, int count) {
        int32_t price = 0;
        for (int i = 0; i < count; ++i) price += getTouBao(equip.cid)["sub_num"][equip.jianding + i].i();
        return price;
    }

    BaseControl server_;
    int toubaoNum_ = 0, toubaoMax_ = 0;
    bool numOk_ = false;
};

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
const OfferAs asksTo("PlayerControl.s_toubao",
                     [](OwnSlot piece, int32_t count) { SendEvent(Events::s_toubao, piece, count); });
const Answer insures(Hooks::insure, offer);

}  // namespace
