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

// The states of a boss in EliteMonster::mstate.
enum State : int32_t { Alive, Away, Dead };

// A row with a boss of the villa and the boss's state. A tap on the row leads the player to the boss.
struct NpcPelmarListItem : npc_pm_listUI {
    EliteMonster boss{};

    NpcPelmarListItem() { clickHandler(then(&NpcPelmarListItem::goThere)); }
    // Scripts fill the row with a record of their own.
    void dataSource(const Value& record) override {
        npc_pm_listUI::dataSource(record);
        dataSource(EliteMonster{.mid = record.i("id"), .mstate = record.i("time")});
    }
    void dataSource(const EliteMonster& shown) {
        constexpr int32_t hasAppeared = 130074, hasLeft = 215460, isDefeated = 215462;
        constexpr int32_t texts[] = {hasAppeared, hasLeft, isDefeated};  // by the State
        constexpr uint32_t colors[] = {0x00FF00, 0xFFFF00, 0xFF0000}, usualColor = 0xF9F5E0;
        boss = shown;
        nameLabel.text(table("robot")[boss.mid].s("name"));
        bool isKnownState = boss.mstate >= Alive && boss.mstate <= Dead;
        if (isKnownState) stateLabel.text("(" + language(texts[boss.mstate]) + ")");
        uint32_t color = isKnownState ? colors[boss.mstate] : usualColor;
        nameLabel.color(color);
        stateLabel.color(color);
    }
    void goThere() {
        auto route = RouteTarget{.scene = MapUtil::here(), .thing = boss.mid}.route();
        if (!route) return;
        // A boss that has left its place can't be the goal, so the player only goes to the place.
        if (boss.mstate == Away) route->thingId = 0;
        SendEvent(Events::player_automove, *route);
    }
};

// The page of the villa's steward, who tells the player where the bosses of the villa are.
struct NpcPelMarTalkView : npc_pmszgsmjUI {
    NpcPelMarTalkView() { addEvent(Events::player_jymonster, &NpcPelMarTalkView::showBosses); }
    void dataSource(const Value&) override { showBosses(); }
    void showBosses() { bossList.array<NpcPelmarListItem>(session<MainControl>().listedElites()); }
};

const NpcPage<NpcPelMarTalkView> steward(451);

}  // namespace
