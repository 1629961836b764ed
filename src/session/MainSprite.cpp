#include "session/MainSprite.h"

#include "base/report.h"
#include "config/Bug.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "screens/alerts/SystemAlert.h"
#include "session/hud/HudModes.h"
#include "session/MainControl.h"
#include "velm/App.h"
#include "world/DisplaySettings.h"
#include "world/map/MapSprite.h"
#include "world/map/ScenceLoading.h"
#include "world/replication/MapControl.h"

namespace {

constexpr int framesToStart = 30;

}  // namespace

void MainSprite::start() {
    App::getBottom().addChild(self());
    session<ScenceLoading>().Show();
    session<ScenceLoading>().showProgress2(0, "初始化地图,请稍等...");
    doFrameOnce(framesToStart, [this] {
        if (!guarded("start of the session", [this] { initOther(); })) startFailed();
    });
}

// Whoever is made before another hears of each event and message first: the scene and the player before the features,
// and those before what is seen of them.
void MainSprite::initOther() try {
    auto& control = session<MainControl>();
    session<MapControl>();
    DisplaySettings::apply();
    auto& map = session<MapSprite>();
    session<ScenceLoading>().showProgress2(0, "正在加载界面...");
    session().start();
    HudModes::addParts(*this);
    map.sceneChange(myself().sceneId);
    control.initData();
} catch (const std::exception& error) {
    Bug::sendBug("地图初始化报错 " + std::string(error.what()));
    throw;
}

void MainSprite::startFailed() {
    auto& loading = session<ScenceLoading>();
    std::string text = "地图初始化报错," + loading.getlables();
    loading.showProgress2(0, text);
    App::addChild(make<SystemAlert>(text, then([] { SendEvent(Events::restGame); })));
}
