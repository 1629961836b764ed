#include "session/MainSprite.h"

#include "app/App.h"
#include "base/report.h"
#include "gamedata/UserData.h"
#include "screens/alerts/SystemAlert.h"
#include "session/MainControl.h"
#include "session/ScenceLoading.h"
#include "world/map/MapSprite.h"
#include "world/replication/MapControl.h"

namespace {

constexpr int framesToStart = 30;

// What talks with the server before there is anything to see.
constexpr std::string_view controllers[] = {"ThinginfoControl", "GuoZhanControl", "ActivityControlS"};

// The parts of the main screen, from the lowest on. Each one finds its own place; one that nobody has written yet is
// missing.
constexpr std::string_view parts[] = {
    "MobileTaskView",           // tasks, at the left edge
    "MenuLiaotianView",         // the latest lines of the chat
    "MliaotianList",            // its channels
    "MZhuKong3D",               // orbs, bars and the menu
    "BagOpenView",              // the bag, and fighting by itself
    "MobileZuoShangTiShi3DView",  // the next goal
    "SuperVipView",
    "MinMap3d",
    "KaiQiYouView",             // what opens next
    "NewYouShangView",          // the buttons of activities
    "NpcYouDi",
    "MobileReceivePromptView",
    "GamePidView",              // the stick that a thumb walks with
    "MSkill3D",
    "XinCangBaoTuView",
    "YinCangBaoBtn",
    "MRoleView3D",              // the portrait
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
    App::addChild(make<SystemAlert>(text, then([] { SendEvent("restGame"); })));
}
