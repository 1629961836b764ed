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

// The panel beside a floor of the miners' tower, on which the player fights a boss.
class TaskWkTTTView : public FloorPanel {
public:
    TaskWkTTTView() : FloorPanel(Map_WKTTT, "renwuyindao_tttwk") {
        addEvent(Events::update_wkttt, &TaskWkTTTView::upDateview);
        addEvent(Events::upwkttt_killok, &TaskWkTTTView::killOk);
    }
    void dataSource(const Value&) override { upDateview(); }

    // Shows the floor, and lets the player's role fight automatically.
    void upDateview() {
        if (!isThere()) return;
        floor_ = session<GameStatic>().currTTT + 1;
        const Value& row = rowOf(floor_);
        showFloor({row.s("dituname"), row, row, 1, 1, session<MapData>().since});
        session<HookDataControl>().startHook();
    }
    // The boss is dead. A window shows the reward and leads to the next floor, if there is one.
    void killOk() {
        constexpr int secondsToRead = 10;
        if (!isThere()) return;
        count(0);
        const Value& row = rowOf(floor_);
        bool isLastFloor = rowOf(floor_ + 1).isNull();
        Order next, exit = [] { session<GuajiControl>().s_exit(); };
        if (!isLastFloor) next = [] { session<GuajiControl>().s_next(); };
        FloorOver over{row.s("dituname"), row, secondsToRead, next, exit};
        UIopenManager::Open({"daojishi", 0, MenuParams::OPEN, over});
    }

private:
    void leave() override { session<GuajiControl>().s_exit(); }

    int32_t floor_ = 0;
};

const Registered<TaskWkTTTView> taskWkTTTView;
const Offer<&TaskWkTTTView::upDateview, &TaskWkTTTView::killOk> floorOfMines;
const OfferMember leadsOn("sendNext", [](TaskWkTTTView&, int32_t leaves) {
    if (leaves) session<GuajiControl>().s_exit();
    else session<GuajiControl>().s_next();
});

}  // namespace
