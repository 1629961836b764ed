#include "base/text.h"
#include "features/activities/frame/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Recharges.h"
#include "screens/panels/room.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "yuekaUI.h"

namespace {

using All = XinHuoDongGanS;

constexpr int tab = 3;  // of the window of privileges

// What all its days bring together, as it is said where cards are sold.
int32_t valueOf(Recharges::Card card) {
    for (const Value::Field& row : table("backstage_recharge").fields())
        if (row.value.i("month_card") == card + 1) return row.value.i("gold_num");
    return 0;
}

// Something for every day of a week or a month.
class CardView : public yuekaUI {
public:
    CardView() {
        awards_.targetObj(gezi);
        click(btn_gm, &CardView::press);
    }
    void showCard(Recharges::Card card) {
        card_ = card;
        All::Rows days = Recharges::getLicaiTouData(card);
        int32_t day = Recharges::dayOf(card), last = static_cast<int32_t>(days.size());
        bool isDue = Recharges::isCardDue(card), runs = day && day <= last;
        lab_name.text(card == Recharges::Weekly ? "周卡" : "月卡");
        value_.text(std::to_string(valueOf(card)));
        day ? lab_lq.fillIn(std::max(0, last - day)) : lab_lq.text("在商城购买后使用即可激活");
        btn_gm.label(runs ? language(Texts::claim) : "前往商城");
        ObjFilterUtil::showEffect(btn_gm, isDue);
        showIf(runs, yijihuo);
        showIf(!runs || isDue, btn_gm);
        showIf(runs && !isDue, lab_ylq);
        if (days.empty()) return awards_.cleartItem();
        today_ = days[static_cast<size_t>(std::clamp(day, 1, last)) - 1];
        setAwaditem(awards_, today_.row["award_items"], today_.row["award_num"]);
    }

private:
    void press() {
        if (Recharges::isCardDue(card_)) All::sendDatas(All::tzilc, today_.kindex, 0);
        else UIopenManager::Open({"new_shangcheng", 1, MenuParams::OPEN});
    }

    ClipText& value_ = addOver<ClipText>(clip_zuanshi);
    BaseBoxpanel& awards_ = add<BaseBoxpanel>(5, 1, SlotLook{.offx = 3});
    Recharges::Card card_{};
    All::Row today_{};
};

class XinTouZiLiCaiView : public View {
public:
    XinTouZiLiCaiView() {
        weekly_.name = "zhouka";
        monthly_.name = "yueka";
        monthly_.x(weekly_.width() + 12);
        addEvent(Events::up_touziyuekadatas, &XinTouZiLiCaiView::redraw);
    }
    void addedToStage() override { redraw(); }

private:
    void redraw() {
        if (!scene()) return;
        weekly_.showCard(Recharges::Weekly);
        monthly_.showCard(Recharges::Monthly);
    }
    CardView &weekly_ = add<CardView>(), &monthly_ = add<CardView>();
};

// Reminds, once, of the last thing that a card brings.
class CardNotices : public Owner {
public:
    CardNotices() { addEvent(Events::up_touziyuekadatas, &CardNotices::check); }
    void show(Recharges::Card card) {
        if (!has(Recharges::cards, card) || has(tzyk_show, card)) return;
        tzyk_show.push_back(card);
        const char* text = card == Recharges::Weekly ? "周卡今天到期，记得领取奖励！" : "月卡今天到期，记得领取奖励！";
        auto open = [] { UIopenManager::Open({"quanli", tab, MenuParams::OPEN}); };
        HuiMangestAlert(text, open, {}, "前往领取");
    }

    std::vector<Recharges::Card> tzyk_show;  // the cards of which the player was reminded

private:
    void check() {
        for (Recharges::Card card : Recharges::cards) {
            bool isLast = Recharges::dayOf(card) == static_cast<int32_t>(Recharges::getLicaiTouData(card).size());
            if (!isLast || !Recharges::isCardDue(card) || has(tzyk_show, card)) continue;
            if (!takeTurn(Turn::Offer, then(&CardNotices::check))) return;
            return show(card);
        }
    }
};

const Controller<CardNotices> cardNotices;
const Registered<XinTouZiLiCaiView> view;
const RedDot dot("quanli", tab, Recharges::LicaiTouBoo);
const OfferAs cardNotice[] = {
    {"JiJinJieShuView.setDatas", &CardNotices::show},
    {"GlobalVar.tzyk_show", &CardNotices::tzyk_show},
    {"GlobalVar.tzyk_show=",
     [](std::optional<std::vector<Recharges::Card>> shown) {
         session<CardNotices>().tzyk_show = shown.value_or(std::vector<Recharges::Card>());
     }},
};
const OfferMember cardNews[] = {{"setDate", &XinTouZiLiCaiView::addedToStage},
                                {"returnAward", &XinTouZiLiCaiView::addedToStage}};

}  // namespace
