#include "combat/HookDataControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/SceneHours.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_shenweiyuUI.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/TaskUtil.h"
#include "session/events.h"
#include "session/guide/floors.h"
#include "session/messages.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/PlayerRoute.h"

namespace {

// Leads through the divine domain: who guards the floor, and what the way up costs.
class NpcShenWeiTaskView : public renwuyindao_shenweiyuUI {
public:
    NpcShenWeiTaskView() {
        follow(*this, [] { return openLeft(MAP_SHENWEI, DateUtil::getMiaoNum()); }).tell([this](int32_t left) {
            left ? time.fillIn(DateUtil::getPeriodTimes(left)) : time.text("");
        });
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit); });
        click(btn_name, &NpcShenWeiTaskView::goToBoss);
        click(jisha, &NpcShenWeiTaskView::goToBoss);
        click(btn_xiayiceng, [this] { lead(buttons_.next()); });
        addEvent(Events::up_shenweiboss, &NpcShenWeiTaskView::upDateBoss);
        follow(*this, [this] { return passes(); }).tell([this](const std::string& held) { qian.text(held); });
    }
    void dataSource(const Value&) override {
        boss_ = floorBoss();
        buttons_.find(0, FloorButtons::First);  // gates play no part there
        showBoss(false);
    }

private:
    static void lead(const std::optional<AutoRouteVO>& goal) {
        if (goal) session<PlayerRoute>().leaveFor(*goal);
    }
    void goToBoss() { lead(getThingVo(MapUtil::here(), boss_)); }
    // Whoever leads on from this floor takes passes.
    const Value& station() const {
        int32_t guide = buttons_.next() ? buttons_.next()->thingId : 0;
        return table("post")[table("robot")[guide].i("type")];
    }
    const Value& pass() const { return station()["type1"][0]; }

    std::string passes() const {
        constexpr int32_t tooFew = 130072, enough = 130073;
        if (pass().isNull()) return "";
        int64_t held = heldOf(pass().i()), needed = station()["type1_num"][0].i();
        return "通 行 证：" + language(held < needed ? tooFew : enough, held, needed);
    }
    void upDateBoss(const std::vector<EliteMonster>& bosses) {
        if (auto* known = findIn(bosses, boss_, &EliteMonster::mid)) showBoss(known->mstate > 0);
    }
    void showBoss(bool isDown) {
        session<HookDataControl>().shenweiBoss = isDown;
        if (!boss_) return jisha.text("");
        std::string name = table("robot")[boss_].s("name") + " ";
        if (isDown) jisha.text(colored(TaskUtil::GREEN, name + language(Texts::bossKilled)));
        else
            jisha.text(hrefAndU(name, "", TaskUtil::GREEN) + colored(Color::PALE_RED_S, language(Texts::bossAppeared)));
    }

    FloorButtons buttons_{*this, btn_xiayiceng, but_tuichu};
    int32_t boss_ = 0;
};

const Registered<NpcShenWeiTaskView> npcShenWeiTaskView;

}  // namespace
