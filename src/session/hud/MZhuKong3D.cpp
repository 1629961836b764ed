#include "combat/events.h"
#include "combat/StateMap.h"
#include "screens/Column.h"
#include "script/Screen.h"
#include "session/hud/events.h"
#include "session/hud/ExpBar.h"
#include "session/hud/MenuDots.h"
#include "session/hud/MenuRow.h"
#include "session/hud/MZhuTishi3DS.h"
#include "session/hud/Orb.h"
#include "session/hud/PkMode.h"
#include "velm/App.h"
#include "velm/StageObj.h"
#include "world/replication/events.h"
#include "zhukongUI.h"

namespace {

const Screen<UIBase3D> stateList("UserStateInfo");

constexpr double promptsAbove = 20;

// The foot of the main screen: life and mana, experience, the menu, and whom the player fights.
class MZhuKong3D : public zhukongUI {
public:
    MZhuKong3D() {
        layOut();
        keepClearOf(*this);
        prompts_.y(zhukong_tishi.y() - promptsAbove);
        addStates();
        addEvent(Events::mobile_zhukong_visible, &MZhuKong3D::shown);
        addEvent(Events::renturnchangetranlvl, [] { SendEvent(Events::up_zhuansheng_lvls); });
        App::addStageEvent(Input::Press, then([this] {
                               if (menu_.isOpen()) menu_.sheButVis(false);
                           }));
    }
    void updateLayout() override {
        zhukongUI::updateLayout();
        layOut();
        pk_.removeMoshi();
    }

private:
    // It stands in the middle, and its lowest parts reach from edge to edge.
    void layOut() {
        double left = (width() - StageObj::startWidth) / 2;
        zhezhao.x(left), zhezhao.width(StageObj::startWidth);
        exp_.layOut(left);
    }
    // The states that the player is in, when there are any.
    void addStates() {
        states_ = make<ButtonPopup>(but_buff, std::static_pointer_cast<UIBase3D>(stateList.shared().self()));
        click(but_buff, [this] { states_->toggle(); });
        addEvent(Events::playerBUFFValue, [this](int32_t count) { but_buff.disabled(count <= 0); });
        but_buff.disabled(session<StateMap>().own().empty());
    }
    void shown(bool on) {
        menu_.panelShown(on);
        pk_.removeMoshi(), states_->close();
    }
    Orb orb_{*this};
    ExpBar exp_{*this};
    PkMode pk_{*this};
    MZhuTishi3DS& prompts_ = add<MZhuTishi3DS>();
    MenuRow menu_{*this, prompts_};
    MenuDots dots_{*this};
    std::shared_ptr<ButtonPopup> states_;
};

const Registered<MZhuKong3D> panel;

}  // namespace
