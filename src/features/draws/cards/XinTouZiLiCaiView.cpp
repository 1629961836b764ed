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

constexpr int cardsTab = 3;  // the tab in the window of privileges

// The value of all rewards of a card together, in ingots.
int32_t valueOf(Recharges::Card card) {
    for (const Value::Field& row : table("backstage_recharge").fields())
        if (row.value.i("month_card") == card + 1) return row.value.i("gold_num");
    return 0;
}

// A card that gives the player a reward on each day of a week (周卡) or of a month (月卡). Each of the two cards fills
// one half of the page.
class CardView : public yuekaUI {
public:
    CardView() {
        rewards_.targetObj(rewardsImage);
        click(claimButton, &CardView::claimOrBuy);
    }
    // Shows the days that are left of the card and today's reward. `today` is 0 if the player doesn't have the card.
    void showCard(Recharges::Card card) {
        card_ = card;
        All::Rows days = Recharges::getLicaiTouData(card);
        int32_t today = Recharges::dayOf(card), dayCount = static_cast<int32_t>(days.size());
        nameLabel.text(card == Recharges::Weekly ? "周卡" : "月卡");
        value_.text(std::to_string(valueOf(card)));
        if (today) daysLeftLabel.fillIn(std::max(0, dayCount - today));
        else daysLeftLabel.text("在商城购买后使用即可激活");
        bool isActive = today && today <= dayCount;
        showState(isActive, Recharges::isCardDue(card));
        if (days.empty()) return rewards_.cleartItem();
        todaysReward_ = days[static_cast<size_t>(std::clamp(today, 1, dayCount)) - 1];
        setAwaditem(rewards_, todaysReward_.row["award_items"], todaysReward_.row["award_num"]);
    }

private:
    void showState(bool isActive, bool isClaimable) {
        claimButton.label(isActive ? language(Texts::claim) : "前往商城");
        ObjFilterUtil::showEffect(claimButton, isClaimable);
        showIf(isActive, activeImage);
        showIf(!isActive || isClaimable, claimButton);
        showIf(isActive && !isClaimable, claimedLabel);
    }
    void claimOrBuy() {
        if (Recharges::isCardDue(card_)) All::sendDatas(All::tzilc, todaysReward_.kindex, 0);
        else UIopenManager::Open({"new_shangcheng", 1, MenuParams::OPEN});
    }

    ClipText& value_ = addOver<ClipText>(valueClip);
    BaseBoxpanel& rewards_ = add<BaseBoxpanel>(5, 1, SlotLook{.offx = 3});
    Recharges::Card card_{};
    All::Row todaysReward_{};
};

// The page with both cards.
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

// Tells the player on the last day of a card that a reward is waiting. It does so once for each card.
class CardNotices : public Owner {
public:
    CardNotices() { addEvent(Events::up_touziyuekadatas, &CardNotices::check); }
    void show(Recharges::Card card) {
        if (!has(Recharges::cards, card) || has(tzyk_show, card)) return;
        tzyk_show.push_back(card);
        const char* text = card == Recharges::Weekly ? "周卡今天到期，记得领取奖励！" : "月卡今天到期，记得领取奖励！";
        auto openCards = [] { UIopenManager::Open({"quanli", cardsTab, MenuParams::OPEN}); };
        HuiMangestAlert(text, openCards, {}, "前往领取");
    }

    std::vector<Recharges::Card> tzyk_show;  // the cards for which the player was told

private:
    void check() {
        for (Recharges::Card card : Recharges::cards) {
            auto lastDay = static_cast<int32_t>(Recharges::getLicaiTouData(card).size());
            bool isLastDay = Recharges::dayOf(card) == lastDay;
            if (!isLastDay || !Recharges::isCardDue(card) || has(tzyk_show, card)) continue;
            if (!takeTurn(Turn::Offer, then(&CardNotices::check))) return;
            return show(card);
        }
    }
};

const Controller<CardNotices> cardNotices;
const Registered<XinTouZiLiCaiView> cardsPage;
const RedDot cardsDot("quanli", cardsTab, Recharges::LicaiTouBoo);
const OfferAs cardNotice[] = {
    {"JiJinJieShuView.setDatas", &CardNotices::show},
    {"GlobalVar.tzyk_show", &CardNotices::tzyk_show},
    {"GlobalVar.tzyk_show=",
     [](std::optional<std::vector<Recharges::Card>> shown) {
         session<CardNotices>().tzyk_show = shown.value_or(std::vector<Recharges::Card>());
     }},
};
// Scripts call these functions when a card has changed.
const OfferMember cardChanged[] = {{"setDate", &XinTouZiLiCaiView::addedToStage},
                                   {"returnAward", &XinTouZiLiCaiView::addedToStage}};

}  // namespace
