#include "config/ServerConfig.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/battles/opening.h"
#include "features/crossserver/season/events.h"
#include "features/crossserver/zombies/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "kuafurongyao_sangshiUI.h"
#include "sangshi_pipei_listUI.h"
#include "sangshi_pipeiUI.h"
#include "screens/panels/RankedPlace.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/Sheet.h"
#include "velm/OfferRow.h"

namespace {

struct SangshiItem : sangshi_pipei_listUI {
    void dataSource(const Numbered<BattleRanked>& ranked) {
        lab_pm.text(std::to_string(ranked.index));
        lab_name.text(ranked.row.name);
        lab_dw.text(std::to_string(ranked.row.id / 100000));
        lab_jf.text(std::to_string(ranked.row.jifen));
        const Value& awards = siegeTerms()["last_award"];
        int tier = MoreUtil::rankOf(awards["rank"], ranked.index);
        item1.visible(tier >= 0);
        item1.show(awards["award_item"][tier][0].i(), awards["award_num"][tier][0].d());
    }
};
// The best defenders, over the page.
class SangShiPaihang : public sangshi_pipeiUI {
public:
    SangShiPaihang() {
        lab_dw.text(std::to_string(ServerConfig::isp));
        click(btn_qianwang, [this] { removeSelf(); });
        addEvent(Events::returnsangshilist, [this](const OwnPlace& own, const std::vector<BattleRanked>& rows) {
            Flist.array<SangshiItem>(numbered(rows));
            lab_name.text(myself().nickname);
            lab_pm.text(placeText(own.index));
            lab_jf.text(std::to_string(own.jifen));
        });
    }
    void dataSource(const Value&) override { session<KuaFuDataControl>().s_SangshiList(); }
};

// Leads into a siege of the dead.
class SangShiView : public kuafurongyao_sangshiUI {
public:
    SangShiView() {
        setAwaditem(award_, siegeTerms()["show_item"], {});
        click(btn_qianwang, [this] { SendEvent(Events::MobileKuaFuMate, Map_SangShi, battle().state ? 0 : 1); });
        click(btn_pipei, [this] {
            if (SangShiPaihang* ranking = ranking_.turn()) ranking->dataSource(Value());
        });
        redrawOn(Events::MobileKuaFuMateState, &SangShiView::refresh);
        follow(*this, [] { return battle().waited(); }).tell([this](int32_t waited) {
            showIf(waited >= 0, lab_pipei);
            if (waited >= 0) lab_pipei.fillIn(DateUtil::getPeriodTimes(waited));
        });
    }
    void dataSource(const Value&) override {
        session<KuaFuDataControl>().s_State(Map_SangShi);
        refresh();
    }

private:
    static const KuaFuDataControl::Battle& battle() { return session<KuaFuDataControl>().battle(Map_SangShi); }
    void refresh() {
        btn_qianwang.label(battle().state ? "取消匹配" : "开始匹配");
        lab_num.fillIn(std::max(siegeTerms().i("award_num") - battle().awardnum, 0));
        lab_time.text(openingOf(siegeTerms()));
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(itme1, 3, 1);
    Sheet<SangShiPaihang>& ranking_ = add<Sheet<SangShiPaihang>>();
};

const Registered<SangShiView> sangShiView;
const OfferRow<SangshiItem, Numbered<BattleRanked>> defenderRow;

}  // namespace
