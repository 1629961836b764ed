#include "features/mall/privileges/events.h"
#include "features/mall/privileges/Privileges.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"
#include "velm/ScrollBar.h"
#include "VIP_libao_listUI.h"
#include "VIP_libaoUI.h"
#include "world/notices/events.h"
#include "world/replication/events.h"

namespace {

const Value& vipLevels() { return table("VIP")["vip_item"]; }
// Not one that is lent: who tries it sees what makes it his own.
int32_t ownLevel() { return session<UserData>().vipNum(); }

struct zuoButList : VIP_libao_listUI {
    void dataSource(int32_t level) {
        auto& states = session<Privileges>();
        but_vip.label("VIP " + std::to_string(level));
        bool waits = Privileges::isOpen(states.vip.taken, level);
        bool gift = !waits && !*states.fristLi && states.isVipCanBuy(level);
        showTishi(but_vip, level <= ownLevel() && (waits || gift), but_vip.width() - 24, -2);
    }
};

// The VIP levels: what each brings, which boss leads to it, its reward, and then a gift to buy.
class vipView : public VIP_libaoUI {
public:
    vipView() {
        power_.scale(vip_zhanli.height() / 40);
        vip_list.scrollBar()->setTishiClip(clip_la);
        btnbox.selectHandler(then([this](int32_t index) {
            if (index >= 0) setData(index + 1);
        }));
        click(btn_lq, [this] {
            if (!Privileges::isOpen(states_.vip.taken, shown_)) return buy();
            best_ = 0;  // from here to the next reward
            SendEvent(Events::s_getVipAward, shown_);
        });
        click(btn_boss, [this] {
            UIopenManager::Open({.type = "yongzhezhilu", .action = MenuParams::OPEN, .tag = row()["boss_num"][0].i()});
        });
        addEvent(Events::sendVipData, &vipView::fill);
        addEvent({Events::zuoshangvip1, Events::viplibaotishi}, [this] {
            btnbox.refresh();
            setData(shown_);
        });
    }
    void startOver() override { best_ = 0; }
    void addedToStage() override {
        SendEvent(Events::s_vipdata);
        fill();
    }

private:
    // Shows the highest level whose reward waits, or else the next one to reach, until the player chooses another.
    void fill() {
        auto count = static_cast<int32_t>(vipLevels().size()), own = ownLevel(), best = own + 1;
        std::vector<int32_t> all;
        for (int32_t level = 1; level <= count; ++level) {
            all.push_back(level);
            if (level <= own && Privileges::isOpen(states_.vip.taken, level)) best = level;
        }
        btnbox.array<zuoButList>(all);
        bool isChosen = best_ && shown_ != best_;
        best_ = best > count ? 1 : best;
        int32_t level = isChosen ? shown_ : best_;
        btnbox.selectedIndex(level - 1);
        setData(level);
    }
    void setData(int32_t level) {
        constexpr int32_t way = 215404;
        shown_ = level;
        const Value& boss = row()["boss_num"];
        bool isReached = level <= ownLevel(), isTaken = !Privileges::isOpen(states_.vip.taken, level);
        bool hasGift = isTaken && states_.isVipCanBuy(level);
        vip_sj.index(level);
        power_.text(std::to_string(row()["property"][3].i()));
        showPerks(vip_list, row().s("xxx"));
        int32_t needed = boss[1].i(), killed = isReached ? needed : states_.kills(boss[0].i());
        lab_tj.text(language(way, needed, table("robot")[boss[0].i()].s("name"),
                             std::to_string(killed) + "/" + std::to_string(needed)));
        showIf(isReached, yidacheng);
        showIf(!isReached, btn_boss);
        btn_boss.disabled(level != ownLevel() + 1);

        lab_biaoti.text(isTaken ? "等级礼包" : "等级奖励");
        setAwaditem(items_, row()[isTaken ? "vip_item" : "award_item"], row()[isTaken ? "vip_num" : "award_num"]);
        lab_pc.text(row()["xianjia"][1].s() + "元宝");
        base_price.text("原价" + row()["yuanjia"][1].s() + "元宝");
        btn_lq.label(isTaken ? "购买" : "领取");
        btn_lq.disabled(!isTaken && !isReached);
        ObjFilterUtil::showEffect(btn_lq, !isTaken && isReached);
        showIf(hasGift, lab_pc, base_price);
        showIf(!isTaken || hasGift, btn_lq);
        showIf(isTaken && !hasGift, yigoumai);
    }
    void buy() {
        constexpr int32_t trialText = 18038114;
        if (myself().vipLeftTime) return alertLanguage(trialText);
        Price price(MoneyUtil::Yuanbao, row()["xianjia"][1].i());
        std::string pack = "VIP" + std::to_string(shown_) + "礼包";
        MyAlert({paying, price, "确定花费{0}购买" + pack + "吗？", Order(Events::sendvip_libaoinfo, shown_ - 1)});
    }
    const Value& row() const { return vipLevels()[shown_ - 1]; }

    Privileges& states_ = session<Privileges>();
    BaseBoxpanel& items_ = addOver<BaseBoxpanel>(item1, 6, 1);
    ClipText& power_ = addOver<ClipText>(vip_zhanli);
    int32_t shown_ = 1, best_ = 0;
};

const Registered<vipView> vipPage;
const OfferRow<zuoButList> levelRow([](const Value& told) { return told.i("name"); });

}  // namespace
