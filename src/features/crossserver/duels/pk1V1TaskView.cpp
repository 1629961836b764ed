#include "combat/attackRules.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "net/ConnectionManager.h"
#include "renwuyindao_rongyaoUI.h"
#include "screens/alerts/alerts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "session/hud/NpcPkdaojishi.h"

namespace {

// Leads through a duel: first nobody may strike, then the fight has its time.
class pk1V1TaskView : public renwuyindao_rongyaoUI {
public:
    pk1V1TaskView() {
        constexpr int32_t sure = 215342;
        award_.setPosition(gezi1.x(), gezi1.y());
        gezi1.removeSelf();
        click(but_tuichu, [this] {
            MessageAlert(language(sure), then([] { SendEvent(Events::MobileKuaFuExitBattleground, Map_1v1); }));
        });
        // Whoever has lost his line comes back into a fight that went on.
        ConnectionManager::getConnection().addEventListener(502251, MessageListener::to<Silent>(*this, [this] {
                                                                if (parent()) dataSource({});
                                                            }));
    }
    void dataSource(const Value&) override {
        constexpr int usual = 180;
        const auto& battle = session<KuaFuDataControl>().battle(Map_1v1);
        fight_ = battle.start_time > 0 ? battle.start_time : usual;
        isFight_ = battle.reday_time <= 0, left_ = isFight_ ? fight_ : battle.reday_time;
        setAwaditem(award_, table("kf_battle")[Map_1v1]["showitem"], {});
        show();
        doLoop(1000, &pk1V1TaskView::tick);
    }
    void removedFromStage() override {
        clearTimer(&pk1V1TaskView::tick);
        session<BattlePhases>().pkstate = false;
        renwuyindao_rongyaoUI::removedFromStage();
    }

private:
    void show() {
        session<BattlePhases>().pkstate = isFight_;
        lab_time.text(DateUtil::getPeriodTimes(left_));
    }
    void tick() {
        if (left_ <= 0 && isFight_) {
            clearTimer(&pk1V1TaskView::tick);
            return SendEvent(Events::MobileKuaFuExitBattleground, Map_1v1);
        }
        if (left_ > 0) --left_;
        else isFight_ = true, left_ = fight_;
        auto& clock = session<NpcPkdaojishi>();
        if (isFight_) clock.close();
        else if (!clock.isPopup()) clock.updatetime(left_);
        show();
    }

    BaseBoxpanel& award_ = add<BaseBoxpanel>(2, 1, SlotLook{.autohide = true});
    int fight_ = 0, left_ = 0;
    bool isFight_ = false;
};

const Registered<pk1V1TaskView> entered;

}  // namespace
