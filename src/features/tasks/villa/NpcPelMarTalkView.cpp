#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "npc_pm_listUI.h"
#include "npc_pmszgsmjUI.h"
#include "screens/panels/NpcPage.h"
#include "script/session.h"
#include "session/events.h"
#include "session/MainControl.h"
#include "world/map/MapUtil.h"

namespace {

enum State : int32_t { Lives, IsAway, IsDead };

struct NpcPelmarListItem : npc_pm_listUI {
    EliteMonster boss{};

    NpcPelmarListItem() { clickHandler(then(&NpcPelmarListItem::goThere)); }
    void dataSource(const Value& told) override {
        npc_pm_listUI::dataSource(told);
        dataSource(EliteMonster{.mid = told.i("id"), .mstate = told.i("time")});
    }
    void dataSource(const EliteMonster& shown) {
        constexpr std::pair<int32_t, uint32_t> looks[] = {{130074, 0x00FF00}, {215460, 0xFFFF00}, {215462, 0xFF0000}};
        boss = shown;
        lab_dizhi.text(table("robot")[boss.mid].s("name"));
        bool isKnown = boss.mstate >= Lives && boss.mstate <= IsDead;
        if (isKnown) lab_zt.text("(" + language(looks[boss.mstate].first) + ")");
        for (Label* label : {&lab_dizhi, &lab_zt}) label->color(isKnown ? looks[boss.mstate].second : 0xF9F5E0);
    }
    void goThere() {
        auto route = RouteTarget{.scene = MapUtil::here(), .thing = boss.mid}.route();
        if (!route) return;
        if (boss.mstate == IsAway) route->thingId = 0;
        SendEvent(Events::player_automove, *route);
    }
};

// The steward of the villa knows where its bosses are.
struct NpcPelMarTalkView : npc_pmszgsmjUI {
    NpcPelMarTalkView() { addEvent(Events::player_jymonster, &NpcPelMarTalkView::fill); }
    void dataSource(const Value&) override { fill(); }
    void fill() { shop_listy.array<NpcPelmarListItem>(session<MainControl>().listedElites()); }
};

const NpcPage<NpcPelMarTalkView> steward(451);

}  // namespace
