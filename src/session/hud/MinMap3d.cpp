#include "session/hud/MinMap3d.h"

#include "combat/MSkill3D.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Scenes.h"
#include "login/events.h"
#include "platform/DeviceUtils.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "session/hud/HudModes.h"
#include "session/hud/NewYouShangView.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/KeyboardControl.h"

namespace {

constexpr int32_t longestPing = 460;  // milliseconds; longer ones aren't shown
constexpr int32_t activityScene = 8;  // a kind of scene
constexpr int nameSize = 20, longNameSize = 18;

// The picture for the quality of the connection: 3 is the best, 0 the worst.
int qualityOf(int32_t ping) {
    if (ping > 300) return 0;
    if (ping > 200) return 1;
    return ping > 100 ? 2 : 3;
}

}  // namespace

// Connects the buttons, and keeps the name of the scene, the cell, the connection and the time up to date.
MinMap3d::MinMap3d() {
    click(titleImage, [] { UIopenManager::Open({"worldmap"}); });
    click(foldButton, [this] { showRightView(false); });
    click(clearScreenButton, [] { SendEvent(Events::MobileJingJianMoShi, !session<HudModes>().mode().isJingJian); });
    click(unfoldButton, [this] { showRightView(true); });
    addEvent(Events::playersendmaxmap, &MinMap3d::upDateInfo);  // the player has moved
    addEvent(Events::minmapChangeid, [this](int32_t scene) {    // he has entered another scene
        upDateInfo();
        showRightView(MapUtil::isShowJinYing(scene) == activityScene);
    });
    // The name is also updated when the player comes to another floor of the same scene.
    follow(*this, [] { return std::pair(MapUtil::here(), session<MapData>().since); }).tell([this](const auto&) {
        showName();
    });
    follow(*this, isNearbyShown).tell([this](bool on) {
        if (on) showRightView(false);  // the list of players nearby needs the place
    });
    addEvent(Events::GamePING, &MinMap3d::returnGamePing);
    session<KeyboardControl>().addPanelKey(titleImage, Key{'M'}, "worldmap");
    doLoop(1000, &MinMap3d::showTime);
    unfoldButton.visible(false);
    followTishi(unfoldButton, 22, -6, [] { return session<NewYouShangView>().isHaveRedPrompt(); });
    returnGamePing(0);
    showTime();
}

// Shows the name of the scene. In the miners' tower each floor has a name of its own.
void MinMap3d::showName() {
    std::string floor = MapUtil::here() == Map_WKTTT ? MapUtil::getCurrObj().s("dituname") : "";
    sceneLabel.text(floor.empty() ? MapUtil::getScene().s("name") : floor);
    sceneLabel.size(nameSize);
    if (sceneLabel.textWidth() > sceneLabel.width()) sceneLabel.size(longNameSize);
}

void MinMap3d::upDateInfo() {
    Cell cell = session<MapData>().currPoint;
    bool isSafe = MapUtil::issafety(cell);
    dangerLabel.visible(!isSafe);
    safeLabel.visible(isSafe);
    cellLabel.text(std::to_string(cell.x) + "," + std::to_string(cell.y));
}

void MinMap3d::returnGamePing(int32_t milliseconds) {
    milliseconds = std::min(milliseconds, longestPing);
    bool isWifi = DeviceUtils::getNetworkType() == "wifi";
    wifiClip.visible(isWifi);
    mobileNetworkClip.visible(!isWifi);
    Clip& shownClip = isWifi ? wifiClip : mobileNetworkClip;
    shownClip.index(qualityOf(milliseconds));
    pingLabel.text(std::to_string(milliseconds) + "ms");
}

void MinMap3d::showTime() {
    if (ServerConfig::serverErr) returnGamePing(longestPing);
    Calendar now = GlobalConfig::getDate();
    std::string time = DateUtil::formatShow(now.hours) + ":" + DateUtil::formatShow(now.minutes);
    if (clockLabel.text() != time) clockLabel.text(time);
}

void MinMap3d::showRightView(bool expand, bool remember) {
    bool areActivitiesHidden = MapUtil::notClickMap(MapUtil::here());  // in some battles
    if (areActivitiesHidden) expand = remember = false;
    if (remember) wasUnfolded_ = expand;
    foldButton.visible(expand);
    unfoldButton.visible(!expand);
    session<GameStatic>().isUnfolded = expand;
    SendEvent(Events::MObileHideRightUp, expand);
}

static const Registered<MinMap3d> minMap3d;
static const OfferMember folds("showRightView", &MinMap3d::showRightView, true);
static const Offer<&MinMap3d::autoThis> unfolds;
