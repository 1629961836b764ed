#include "base/random.h"
#include "features/guidepanels/domains/events.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/SceneHours.h"
#include "gamedata/Scenes.h"
#include "gamedata/Spots.h"
#include "renwuyindao_xingchenUI.h"
#include "screens/Column.h"
#include "screens/panels/Here.h"
#include "screens/Watcher.h"
#include "session/hud/PaoDianTishiView.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/replication/events.h"

namespace {

// In some places of the sea of stars one gains more than in others.
constexpr int rates[] = {1, 2, 4, 8};
const Value& spots() { return table("activity_xcxl")[MAP_XINGCHEN]["range_pos"]; }

// Beside those who bathe there: what it has brought them, and the way to better places.
class TaskGuideXingchen : public renwuyindao_xingchenUI {
public:
    TaskGuideXingchen() {
        follow(*this, [] { return openLeft(table("activity")[10]["open_time"]); }).tell([this](int32_t left) {
            left ? lab_time.fillIn(DateUtil::getPeriodTimes(left)) : lab_time.text("");
        });
        follow(*this, [] {
            return rates[Spots::kindAt(spots(), session<MapData>().currPoint)];
        }).tell([this](int rate) { lab_dqexp.fillIn(rate); });
        keepClearOf(list1);
        list1.fillFrom(215443);
        list1.choose(then(&TaskGuideXingchen::gotoPoint));
        click(but_tuichu1, [this] { list1.turn(); });
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit); });
        addEvent(Events::XINGCHENXILIPAODIAN_EXP, &TaskGuideXingchen::updateExp);
        addEvent(Events::XINGCHENXILIPAODIAN_PRESTIGE, &TaskGuideXingchen::updatePrestige);
    }
    void dataSource(const Value&) override {
        showIf(false, list1);
        updateExp(0);
        updatePrestige(0);
    }

private:
    void updateExp(int64_t gain) {
        lab_kdjy.fillIn(gain);
        lab_ydjy.fillIn(*session<PaoDianTishiView>().isMobai);
    }
    void updatePrestige(int32_t gain) {
        *prestige_ += gain;
        lab_kdsw.fillIn(gain);
        lab_ydsh.fillIn(*prestige_);
    }
    void gotoPoint(int way) {
        showIf(false, list1);
        if (auto spot = Spots::pick(spots()[way + 1], chance()))
            SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MapUtil::here(), .cell = spot});
    }

    Here<int32_t> prestige_;
};

const Registered<TaskGuideXingchen> taskGuideXingchen;

}  // namespace
