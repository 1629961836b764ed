#include "combat/HookDataControl.h"
#include "features/dungeons/mining/events.h"
#include "features/dungeons/mining/GuajiControl.h"
#include "features/dungeons/tower/FloorCleared.h"
#include "features/dungeons/tower/FloorPanel.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Scenes.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "world/map/MapData.h"

namespace {

const Value& rowOf(int32_t floor) { return table("wk_tongguan")[floor]; }

// Leads through the tower of the mines, where a boss waits on each floor.
class TaskWkTTTView : public FloorPanel {
public:
    TaskWkTTTView() : FloorPanel(Map_WKTTT, "renwuyindao_tttwk") {
        addEvent(Events::update_wkttt, &TaskWkTTTView::upDateview);
        addEvent(Events::upwkttt_killok, &TaskWkTTTView::killOk);
    }
    void dataSource(const Value&) override { upDateview(); }

    void upDateview() {
        if (!isThere()) return;
        floor_ = session<GameStatic>().currTTT + 1;
        const Value& row = rowOf(floor_);
        showFloor({row.s("dituname"), row, row, 1, 1, session<MapData>().since});
        session<HookDataControl>().startHook();
    }
    void killOk() {
        if (!isThere()) return;
        count(0);
        Order next, exit = [] { session<GuajiControl>().s_exit(); };
        if (!rowOf(floor_ + 1).isNull()) next = [] { session<GuajiControl>().s_next(); };
        UIopenManager::Open(
            {"daojishi", 0, MenuParams::OPEN, FloorOver{rowOf(floor_).s("dituname"), rowOf(floor_), 10, next, exit}});
    }

private:
    void leave() override { session<GuajiControl>().s_exit(); }

    int32_t floor_ = 0;
};

const Registered<TaskWkTTTView> taskWkTTTView;
const Offer<&TaskWkTTTView::upDateview, &TaskWkTTTView::killOk> floorOfMines;
const OfferMember leadsOn("sendNext", [](TaskWkTTTView&, int32_t leaves) {
    leaves ? session<GuajiControl>().s_exit() : session<GuajiControl>().s_next();
});

}  // namespace
