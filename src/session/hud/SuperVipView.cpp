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

// Leads to the operator's own service, where he has one.
struct SuperVipView : svipUI {
    SuperVipView() {
        click(btn_xing, [] { TamselUtil::SuperVip(myself().vip, session<GameStatic>().chongzhiNum); });
        addEvent(Events::UpDateClient, &SuperVipView::showSuperVIP);
        showSuperVIP();
    }
    void showSuperVIP() { btn_xing.visible(MobileConfig::svip > 0); }
};

struct ChaoJiVipView : chaojivipUI {
    ChaoJiVipView() {
        click(but_cz, [] { UIopenManager::Open({"quanli", 2}); });
    }
    void opened() override {
        auto rule = SuperVipRule::current();
        chaojivip1.skin(rule ? rule->picture : "");
    }
};

const Registered<SuperVipView> entry;
const Registered<ChaoJiVipView> window("chaojivip");

}  // namespace
