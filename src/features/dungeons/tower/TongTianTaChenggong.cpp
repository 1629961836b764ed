#include "gamedata/Scenes.h"
#include "gamedata/Tower.h"
#include "gamedata/UserData.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "tongtianta_zhangjieUI.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/WayOut.h"

namespace {

// The window after a floor is cleared for the first time, with the reward for it. The server opens it after the last
// floor of a chapter.
class TongTianTaChenggong : public tongtianta_zhangjieUI {
public:
    TongTianTaChenggong() {
        award_.setPosition(140, 110);
        click(nextButton, [] { session<WayOut>().take(); });
        click(leaveButton, [] { session<WayOut>().takeAnother(Events::s_tongtiantuichu); });
    }
    void show() override {
        constexpr int secondsToRead = 8;
        int32_t floor = session<MapData>().dangguan;
        bool hasNext = floor >= session<Tower>().maxGuan && !Tower::rowOf(floor + 1).isNull();
        showIf(hasNext, nextButton);
        const Value& award = Tower::rowOf(floor)["first_award"];
        setBoundAward(award_, award["award_item"], award["award_num"]);
        session<WayOut>().open(*this, secondsToRead, {goOn, floor}, timeLabel);
    }

private:
    // Takes the player to the next floor, or out of the tower if he is dead.
    static void goOn(int32_t floor) {
        if (MapUtil::here() != MAP_TONGTIAN) return;
        if (myself().hp > 0) SendEvent(Events::s_tongtiannext, floor);
        else SendEvent(Events::s_tongtiantuichu);
    }

    BaseBoxpanel& award_ = add<BaseBoxpanel>(3, 1, SlotLook{.offx = 20, .big = true});
};

const Registered<TongTianTaChenggong> tongTianTaChenggong("TongTianTaCheng", BesideTheWorld);

}  // namespace
