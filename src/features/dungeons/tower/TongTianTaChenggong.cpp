#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/Tower.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "tongtianta_zhangjieUI.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"

namespace {

// What a floor brings to whoever clears it for the first time, and the way on. The server says when a chapter is over.
class TongTianTaChenggong : public tongtianta_zhangjieUI {
public:
    TongTianTaChenggong() {
        award_.setPosition(140, 110);
        left_.overHandler(then(&TongTianTaChenggong::goOn));
        click(btn_next, &TongTianTaChenggong::goOn);
        click(putong, [this] { close(), SendEvent(Events::s_tongtiantuichu); });
    }
    void show() override {
        constexpr int toRead = 8;
        floor_ = session<MapData>().dangguan;
        showIf(floor_ >= session<Tower>().maxGuan && !Tower::rowOf(floor_ + 1).isNull(), btn_next);
        const Value& award = Tower::rowOf(floor_)["first_award"];
        setAwaditem(award_, award["award_item"], award["award_num"], false);
        closeOther = false;
        tongtianta_zhangjieUI::show();
        left_.start(toRead);
    }
    void removedFromStage() override { left_.stop(); }

private:
    void goOn() {
        close();
        if (MapUtil::here() == MAP_TONGTIAN) SendEvent(Events::s_tongtiannext, floor_);
    }

    BaseBoxpanel& award_ = add<BaseBoxpanel>(3, 1, SlotLook{.offx = 20, .big = true});
    Countdown left_{wenzi};
    int32_t floor_ = 0;
};

const Registered<TongTianTaChenggong> tongTianTaChenggong("TongTianTaCheng");

}  // namespace
