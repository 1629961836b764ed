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

// What a floor brings to whoever clears it for the first time, and the way on. The server says when a chapter is over.
class TongTianTaChenggong : public tongtianta_zhangjieUI {
public:
    TongTianTaChenggong() {
        award_.setPosition(140, 110);
        click(btn_next, [] { session<WayOut>().take(); });
        click(putong, [] { session<WayOut>().takeAnother(Events::s_tongtiantuichu); });
    }
    void show() override {
        constexpr int toRead = 8;
        int32_t floor = session<MapData>().dangguan;
        showIf(floor >= session<Tower>().maxGuan && !Tower::rowOf(floor + 1).isNull(), btn_next);
        const Value& award = Tower::rowOf(floor)["first_award"];
        setBoundAward(award_, award["award_item"], award["award_num"]);
        session<WayOut>().open(*this, toRead, {goOn, floor}, wenzi);
    }

private:
    static void goOn(int32_t floor) {
        if (MapUtil::here() != MAP_TONGTIAN) return;
        myself().hp > 0 ? SendEvent(Events::s_tongtiannext, floor) : SendEvent(Events::s_tongtiantuichu);
    }

    BaseBoxpanel& award_ = add<BaseBoxpanel>(3, 1, SlotLook{.offx = 20, .big = true});
};

const Registered<TongTianTaChenggong> tongTianTaChenggong("TongTianTaCheng", BesideTheWorld);

}  // namespace
