#include "session/MainSprite.h"

#include "base/report.h"
#include "config/Bug.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "screens/alerts/SystemAlert.h"
#include "session/FirstAnswers.h"
#include "session/hud/HudModes.h"
#include "session/MainControl.h"
#include "velm/App.h"
#include "world/DisplaySettings.h"
#include "world/map/MapSprite.h"
#include "world/map/ScenceLoading.h"
#include "world/replication/MapControl.h"

namespace {

constexpr int framesToStart = 20;
constexpr int partsPerFrame = 3;

}  // namespace

void MainSprite::start() {
    session<FirstAnswers>();
    App::getBottom().addChild(self());
    session<ScenceLoading>().Show();
    session<ScenceLoading>().showProgress2(0, "初始化地图,请稍等...");
    doFrameOnce(framesToStart, [this] { isStarting_ = true; });
}

bool MainSprite::startOn() {
    if (!isStarting_ || !session<FirstAnswers>().areThere) return false;
    if (!guarded("start of the session", [this] { isStarting_ = initOther(); })) isStarting_ = false, startFailed();
    return true;
}

// Whoever is made before another hears of each event and message first: the scene and the player before the features,
// and those before what is seen of them.
bool MainSprite::initOther() try {
    switch (step_++) {
        case 0: return makeWorld(), true;
        case 1: return session().start(), true;
    }
    for (int i = 0; i < partsPerFrame; ++i)
        if (!HudModes::addPart(*this, parts_++)) {
            session<MapSprite>().sceneChange(myself().sceneId);
            return false;
        }
    return true;
} catch (const std::exception& error) {
    Bug::sendBug("地图初始化报错 " + std::string(error.what()));
    throw;
}

void MainSprite::makeWorld() {
    session<MainControl>();
    session<MapControl>();
    DisplaySettings::apply();
    session<MapSprite>();
    session<ScenceLoading>().showProgress2(0, "正在加载界面...");
}

void MainSprite::startFailed() {
    auto& loading = session<ScenceLoading>();
    std::string text = "地图初始化报错," + loading.getlables();
    loading.showProgress2(0, text);
    App::addChild(make<SystemAlert>(text, then([] { SendEvent(Events::restGame); })));
}
