#include "features/mall/privileges/events.h"
#include "features/mall/privileges/Privileges.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "tequan_listUI.h"
#include "tequanUI.h"
#include "velm/ObjFilterUtil.h"
#include "world/replication/events.h"

namespace {

constexpr int cards = 3;

const Value& levels() { return table("VIP")["vip_month"]; }

// What a level brings, and whether he has taken it.
struct tequanItem : tequan_listUI {
    BaseBoxpanel& items = addOver<BaseBoxpanel>(item1, cards, 1);

    tequanItem() {
        items.targetObj(0, width());
        click(btn_chongzhi1, [] { SendEvent(Events::s_tequanaward); });
        ObjFilterUtil::showEffect(btn_chongzhi1, true);
    }
    void dataSource(const Value& row) override { show(row.i("index")); }  // of a script
    void show(int32_t level) {
        visible(level <= static_cast<int32_t>(levels().size()));
        const Value& row = levels()[level - 1];
        setAwaditem(items, row["award_item"], row["award_num"]);
        lab_dj.text("特权" + std::to_string(level) + "级");
        showPerks(panel_jy, row.s("xxx"));
        if (level_ != level) {
            level_ = level;
            panel_jy.scrollTo(0);
        }
        int32_t own = myself().tequanLvl;
        bool waits = level == own && Privileges::isOpen(session<Privileges>().privilege.taken, level);
        showIf(waits, btn_chongzhi1);
        showIf(level == own && !waits, yilingqu);
        showIf(level <= own, yijihuo);
    }

    int32_t level_ = 0;
};

// The levels of privileges, three beside each other. They come with what the player buys.
class TequanView : public tequanUI {
public:
    TequanView() {
        click(btn_zuo, [this] { showCards(first_ - 1); });
        click(btn_you, [this] { showCards(first_ + 1); });
        addEvent(Events::zuoshangvip1, &TequanView::upDateTeQuan);
    }
    void startOver() override { level_ = -1; }
    void addedToStage() override {
        SendEvent(Events::s_tequandata);
        upDateTeQuan();
    }

private:
    void upDateTeQuan() {
        if (level_ != myself().tequanLvl) {
            level_ = myself().tequanLvl;
            first_ = level_ - 1;
        }
        showCards(first_);
        showNext();
    }
    void showCards(int first) {
        int last = std::max(0, static_cast<int>(levels().size()) - cards);
        first_ = std::clamp(first, 0, last);
        showIf(first_ > 0, btn_zuo);
        showIf(first_ < last, btn_you);
        left_.show(first_ + 1);
        middle_.show(first_ + 2);
        right_.show(first_ + 3);
    }
    void showNext() {
        int32_t own = myself().tequanLvl;
        lab_dangqian.text("当前特权等级 " + std::to_string(own));
        if (own >= static_cast<int32_t>(levels().size())) return lab_xiaji.text("已是最高特权");
        int32_t missing = levels()[own]["gold_tote"][0].i() - session<Privileges>().privilege.total;
        lab_xiaji.text(missing < 0 ? "下一级特权已激活" : "再充值" + std::to_string(missing) + "元宝可升级");
    }

    tequanItem &left_ = part("tequan1"), &middle_ = part("tequan2"), &right_ = part("tequan3");
    int first_ = 0, level_ = 0;
};

const Registered<TequanView, tequanItem> tequanView;

}  // namespace
