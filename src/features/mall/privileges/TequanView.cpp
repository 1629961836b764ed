#include "features/mall/privileges/events.h"
#include "features/mall/privileges/Privileges.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "tequanUI.h"
#include "velm/ObjFilterUtil.h"
#include "world/replication/events.h"

namespace {

constexpr int cards = 3;

const Value& levels() { return table("VIP")["vip_month"]; }

void fill(tequan_listUI& card, int32_t level) {
    card.visible(level <= static_cast<int32_t>(levels().size()));
    const Value& row = levels()[level - 1];
    auto* items = dynamic_cast<BaseBoxpanel*>(card.getChildByName("items"));
    if (!items) {
        items = &card.addOver<BaseBoxpanel>(card.item1, cards, 1);
        items->name = "items";
        items->targetObj(0, card.width());
    }
    setAwaditem(*items, row["award_item"], row["award_num"]);
    card.lab_dj.text("特权" + std::to_string(level) + "级");
    showPerks(card.panel_jy, row.s("xxx"));
    int32_t own = myself().tequanLvl;
    bool waits = level == own && Privileges::isOpen(session<Privileges>().privilege.taken, level);
    showIf(waits, card.btn_chongzhi1), showIf(level == own && !waits, card.yilingqu), showIf(level < own, card.yijihuo);
}

// The levels of privileges, three beside each other. They come with what the player buys.
class TequanView : public tequanUI {
public:
    TequanView() {
        click(btn_zuo, [this] { showCards(first_ - 1); });
        click(btn_you, [this] { showCards(first_ + 1); });
        for (tequan_listUI* card : tequan) {
            click(card->btn_chongzhi1, [] { SendEvent(Events::s_tequanaward); });
            ObjFilterUtil::showEffect(card->btn_chongzhi1, true);
        }
        addEvent(Events::zuoshangvip1, &TequanView::upDateTeQuan);
    }
    void startOver() override { level_ = -1; }
    void addedToStage() override {
        SendEvent(Events::s_tequandata);
        if (std::exchange(level_, myself().tequanLvl) != myself().tequanLvl) first_ = level_ - 1;
        upDateTeQuan();
    }

private:
    void upDateTeQuan() {
        showCards(first_);
        showNext();
    }
    void showCards(int first) {
        int last = std::max(0, static_cast<int>(levels().size()) - cards);
        first_ = std::clamp(first, 0, last);
        showIf(first_ > 0, btn_zuo), showIf(first_ < last, btn_you);
        for (int i = 0; i < cards; ++i) fill(*tequan[i], first_ + i + 1);
    }
    void showNext() {
        int32_t own = myself().tequanLvl;
        lab_dangqian.text("当前特权等级 " + std::to_string(own));
        if (own >= static_cast<int32_t>(levels().size())) return lab_xiaji.text("已是最高特权");
        int32_t missing = levels()[own]["gold_tote"][0].i() - session<Privileges>().privilege.total;
        lab_xiaji.text(missing < 0 ? "下一级特权已激活" : "再充值" + std::to_string(missing) + "元宝可升级");
    }

    int first_ = 0, level_ = 0;
};

const Registered<TequanView> tequanView;

}  // namespace
