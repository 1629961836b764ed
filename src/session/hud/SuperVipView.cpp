#include "chaojivipUI.h"
#include "config/MobileConfig.h"
#include "gamedata/GameStatic.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "login/TamselUtil.h"
#include "screens/panels/UIopenManager.h"
#include "session/hud/SuperVipRule.h"
#include "svipUI.h"

namespace {

// The button that opens the personal customer service of the channel. It is only shown if the channel has one.
struct SuperVipView : svipUI {
    SuperVipView() {
        click(serviceButton, [] { TamselUtil::SuperVip(myself().vip, session<GameStatic>().chongzhiNum); });
        addEvent(Events::UpDateClient, &SuperVipView::showSuperVIP);
        showSuperVIP();
    }
    void showSuperVIP() { serviceButton.visible(MobileConfig::svip > 0); }
};

// The window that explains the offer for players who have bought many ingots.
struct ChaoJiVipView : chaojivipUI {
    ChaoJiVipView() {
        click(rechargeButton, [] { UIopenManager::Open({"quanli", 2}); });
    }
    void opened() override {
        auto rule = SuperVipRule::current();
        offerImage.skin(rule ? rule->picture : "");
    }
};

const Registered<SuperVipView> entry;
const Registered<ChaoJiVipView> window("chaojivip");

}  // namespace
