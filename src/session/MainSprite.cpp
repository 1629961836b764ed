#include "session/MainSprite.h"

#include "base/report.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "screens/alerts/SystemAlert.h"
#include "session/MainControl.h"
#include "velm/App.h"
#include "world/DisplaySettings.h"
#include "world/map/MapSprite.h"
#include "world/map/ScenceLoading.h"
#include "world/replication/MapControl.h"

namespace {

constexpr int framesToStart = 30;

// What listens before there is anything to see.
constexpr std::string_view controllers[] = {"ThinginfoControl",  "GuoZhanControl",   "ActivityControlS",  "WarVar",
                                            "MainActivityYuGao", "PaoDianTishiView", "NPCPaodianTakeView"};

// The parts of the main screen, from the lowest on; one that nobody has written yet is missing. Most are placed and
// hidden by HudModes.
constexpr std::string_view parts[] = {
    "MobileTaskView",             // tasks, at the left edge
    "MenuLiaotianView",           // the latest lines of the chat
    "MliaotianList",              // its channels
    "MZhuKong3D",                 // orbs, bars and the menu
    "BagOpenView",                // the bag, and fighting by itself
    "MobileZuoShangTiShi3DView",  // the next goal
    "SuperVipView",
    "MinMap3d",
    "KaiQiYouView",       // what opens next
    "NewYouShangView",    // the buttons of activities
    "HHZhaoJiView",       // calls the guild
    "NpcYouDi",           // what guides through a place
    "NpcTeShuTaskPanel",  // or the tasks that are done there
    "TaskButtonPanel",    // and the tabs for all of them
    "MobileReceivePromptView",
    "GamePidView",  // the stick that a thumb walks with
    "MSkill3D",
    "XinCangBaoTuView",
    "YinCangBaoBtn",
    "MRoleView3D",      // the portrait
    "SeverRollView3D",  // what the servers announce
    "Mother3DView",     // whom the player has chosen: another player
    "MbossShow3DView",  // or a boss
    "HudModes",
};

}  // namespace

void MainSprite::start() {
    App::getBottom().addChild(self());
    session<ScenceLoading>().Show();
    session<ScenceLoading>().showProgress2(0, "初始化地图,请稍等...");
    doFrameOnce(framesToStart, [this] {
        if (!guarded("start of the session", [this] { initOther(); })) startFailed();
    });
}

// Whoever stands before another hears of each event and message first.
void MainSprite::initOther() {
    auto& control = session<MainControl>();
    session<MapControl>();
    DisplaySettings::apply();
    auto& map = session<MapSprite>();
    session<ScenceLoading>().showProgress2(0, "正在加载界面...");
    initUI();
    session().start();
    map.sceneChange(myself().sceneId);
    control.initData();
}

void MainSprite::initUI() {
    for (std::string_view name : controllers)
        if (findClass(name)) guarded(name, [&] { session().getInstanceScript(name); });
    for (std::string_view name : parts)
        if (findClass(name))
            guarded(name, [&] {
                if (auto* part = dynamic_cast<Node3D*>(session().getInstanceScript(name))) addChild(*part);
            });
}

void MainSprite::startFailed() {
    auto& loading = session<ScenceLoading>();
    std::string text = "地图初始化报错," + loading.getlables();
    loading.showProgress2(0, text);
    App::addChild(make<SystemAlert>(text, then([] { SendEvent(Events::restGame); })));
}
