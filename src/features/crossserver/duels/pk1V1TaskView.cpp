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

// The panel that is shown during a duel or a match of the season, with the time that is left. First both players
// prepare and can't attack, then the fight begins.
class pk1V1TaskView : public renwuyindao_rongyaoUI {
public:
    pk1V1TaskView() {
        award_.targetObj(0, width());
        click(leaveButton, [this] { SendEvent(Events::MobileKuaFuExitBattleground, scene_); });
    }
    // Shows the panel for a scene with a duel. `scene` is the number of the scene.
    void dataSource(const Value& scene) override {
        scene_ = scene.i();
        sceneLabel.text(MapUtil::getScene().s("name"));
        setAwaditem(award_, table("kf_battle")[scene_]["showitem"], {});
        doLoop(1000, &pk1V1TaskView::tick);
        showTime();
    }
    void removedFromStage() override { clearTimer(&pk1V1TaskView::tick); }

private:
    const KuaFuDataControl::Battle& battle() const { return session<KuaFuDataControl>().battle(scene_); }

    void showTime() {
        int32_t secondsToBegin = battle().toBegin();
        bool isFighting = BattlePhases::here().pkstate;
        if (secondsToBegin) BattlePhases::here().pkstate = false;
        else if (!isFighting) session<FightConfig>().beginDuel();
        timeLeftLabel.text(DateUtil::getPeriodTimes(secondsToBegin ? secondsToBegin : battle().toEnd()));
    }
    // Runs each second. Before the fight a large clock counts down. Normally the server ends the duel, and the player
    // sees the result. If nothing comes from the server, he leaves the scene some seconds after the end.
    void tick() {
        constexpr int32_t longestDelay = 6;
        auto& clock = session<NpcPkdaojishi>();
        showTime();
        if (!battle().toBegin()) clock.close();
        else if (!clock.isPopup()) clock.updatetime(battle().toBegin());
        bool isOverdue = battle().ends && GlobalConfig::daojishi(battle().ends) <= -longestDelay;
        if (!isOverdue) return;
        clearTimer(&pk1V1TaskView::tick);
        SendEvent(Events::MobileKuaFuExitBattleground, scene_);
    }

    int32_t scene_ = Map_1v1;
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 2, 1);
};

const Registered<pk1V1TaskView> pk1V1TaskViewRow;
const AtStake duels([] { return MapUtil::here() == Map_1v1 || MapUtil::here() == Map_Saiji || MapUtil::isAi1V1(); },
                    [] { return language(Texts::askToGiveUp); });

}  // namespace
