#include "combat/attackRules.h"
#include "combat/FightConfig.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/duels/DuelControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_rongyaoUI.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "session/hud/NpcPkdaojishi.h"

namespace {

// Leads through a duel: first nobody may strike, then the fight has its time.
class pk1V1TaskView : public renwuyindao_rongyaoUI {
public:
    pk1V1TaskView() {
        click(but_tuichu, [] {
            MessageAlert(language(Texts::givesUp), {Events::MobileKuaFuExitBattleground, Map_1v1});
        });
    }
    void dataSource(const Value&) override {
        setAwaditem(award_, DuelControl::terms()["showitem"], {});
        doLoop(1000, &pk1V1TaskView::tick);
        showTime();
    }
    void removedFromStage() override {
        clearTimer(&pk1V1TaskView::tick);
        session<BattlePhases>().pkstate = false;
    }

private:
    static const KuaFuDataControl::Battle& battle() { return session<KuaFuDataControl>().battle(Map_1v1); }

    void showTime() {
        int32_t toBegin = battle().toBegin();
        if (toBegin) session<BattlePhases>().pkstate = false;
        else if (!session<BattlePhases>().pkstate) session<FightConfig>().beginDuel();
        lab_time.text(DateUtil::getPeriodTimes(toBegin ? toBegin : battle().toEnd()));
    }
    // The server ends the duel. Only when it doesn't, the player goes by himself.
    void tick() {
        constexpr int32_t patience = 3;
        auto& clock = session<NpcPkdaojishi>();
        showTime();
        if (!battle().toBegin()) clock.close();
        else if (!clock.isPopup()) clock.updatetime(battle().toBegin());
        if (!battle().ends || GlobalConfig::daojishi(battle().ends) > -patience) return;
        clearTimer(&pk1V1TaskView::tick);
        SendEvent(Events::MobileKuaFuExitBattleground, Map_1v1);
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(gezi1, 2, 1);
};

const Registered<pk1V1TaskView> pk1V1TaskViewRow;

}  // namespace
