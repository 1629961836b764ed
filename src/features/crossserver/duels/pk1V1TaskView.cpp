#include "combat/attackRules.h"
#include "combat/FightConfig.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_rongyaoUI.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "world/leaving.h"
#include "world/map/MapUtil.h"
#include "world/notices/NpcPkdaojishi.h"

namespace {

// Leads through a duel, also through a match of the season: first nobody may strike, then the fight has its time.
class pk1V1TaskView : public renwuyindao_rongyaoUI {
public:
    pk1V1TaskView() {
        award_.targetObj(0, width());
        click(but_tuichu, [this] { SendEvent(Events::MobileKuaFuExitBattleground, scene_); });
    }
    void dataSource(const Value& scene) override {
        scene_ = scene.i();
        lab_name.text(MapUtil::getScene().s("name"));
        setAwaditem(award_, table("kf_battle")[scene_]["showitem"], {});
        doLoop(1000, &pk1V1TaskView::tick);
        showTime();
    }
    void removedFromStage() override { clearTimer(&pk1V1TaskView::tick); }

private:
    const KuaFuDataControl::Battle& battle() const { return session<KuaFuDataControl>().battle(scene_); }

    void showTime() {
        int32_t toBegin = battle().toBegin();
        if (toBegin) BattlePhases::here().pkstate = false;
        else if (!BattlePhases::here().pkstate) session<FightConfig>().beginDuel();
        lab_time.text(DateUtil::getPeriodTimes(toBegin ? toBegin : battle().toEnd()));
    }
    // The server ends the duel, and the player reads how. Only when it doesn't, he goes by himself.
    void tick() {
        constexpr int32_t patience = 6;
        auto& clock = session<NpcPkdaojishi>();
        showTime();
        if (!battle().toBegin()) clock.close();
        else if (!clock.isPopup()) clock.updatetime(battle().toBegin());
        if (!battle().ends || GlobalConfig::daojishi(battle().ends) > -patience) return;
        clearTimer(&pk1V1TaskView::tick);
        SendEvent(Events::MobileKuaFuExitBattleground, scene_);
    }

    int32_t scene_ = Map_1v1;
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(gezi1, 2, 1);
};

const Registered<pk1V1TaskView> pk1V1TaskViewRow;
const AtStake duels([] { return MapUtil::here() == Map_1v1 || MapUtil::here() == Map_Saiji || MapUtil::isAi1V1(); },
                    [] { return language(Texts::askToGiveUp); });

}  // namespace
