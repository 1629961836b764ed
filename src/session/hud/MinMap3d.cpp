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

constexpr int32_t longestPing = 460, openDay = 8;
constexpr int nameSize = 20, longNameSize = 18;

// 3 is the best.
int level(int32_t ping) { return ping > 300 ? 0 : ping > 200 ? 1 : ping > 100 ? 2 : 3; }

}  // namespace

MinMap3d::MinMap3d() {
    click(b9iaoti, [] { UIopenManager::Open({"worldmap"}); });
    click(but_yincang, [this] { showRightView(false); });
    click(btn_jingjian, [] { SendEvent(Events::MobileJingJianMoShi, !session<HudModes>().mode().isJingJian); });
    click(but_dakai, [this] { showRightView(true); });
    addEvent(Events::playersendmaxmap, &MinMap3d::upDateInfo);
    addEvent(Events::minmapChangeid, [this](int32_t scene) {
        upDateInfo();
        showRightView(MapUtil::isShowJinYing(scene) == openDay);  // only days of activities have the room for it
    });
    follow(*this, [] {
        return std::pair(MapUtil::here(), session<MapData>().since);  // the next floor begins anew
    }).tell([this](const auto&) { showName(); });
    follow(*this, isNearbyShown).tell([this](bool on) {
        if (on) showRightView(false);
    });
    addEvent(Events::GamePING, &MinMap3d::returnGamePing);
    session<KeyboardControl>().addPanelKey(b9iaoti, Key{'M'}, "worldmap");
    doLoop(1000, &MinMap3d::showTime);
    but_dakai.visible(false);
    followTishi(but_dakai, 22, -6, [] { return session<NewYouShangView>().isHaveRedPrompt(); });
    returnGamePing(0);
    showTime();
}

// Each floor of the miners' tower has its own.
void MinMap3d::showName() {
    std::string floor = MapUtil::here() == Map_WKTTT ? MapUtil::getCurrObj().s("dituname") : "";
    mapname_lab.text(floor.empty() ? MapUtil::getScene().s("name") : floor);
    mapname_lab.size(nameSize);
    if (mapname_lab.textWidth() > mapname_lab.width()) mapname_lab.size(longNameSize);
}

void MinMap3d::upDateInfo() {
    Cell cell = session<MapData>().currPoint;
    bool safe = MapUtil::issafety(cell);
    lab_1.visible(!safe);
    lab_2.visible(safe);
    pos_lab.text(std::to_string(cell.x) + "," + std::to_string(cell.y));
}

void MinMap3d::returnGamePing(int32_t milliseconds) {
    milliseconds = std::min(milliseconds, longestPing);
    bool isWifi = DeviceUtils::getNetworkType() == "wifi";
    clip_wifi.visible(isWifi);
    clipWifi.visible(!isWifi);
    (isWifi ? clip_wifi : clipWifi).index(level(milliseconds));
    pos_lab1.text(std::to_string(milliseconds) + "ms");
}

void MinMap3d::showTime() {
    if (ServerConfig::serverErr) returnGamePing(longestPing);
    Calendar now = GlobalConfig::getDate();
    std::string time = DateUtil::formatShow(now.hours) + ":" + DateUtil::formatShow(now.minutes);
    if (pos_lab2.text() != time) pos_lab2.text(time);
}

void MinMap3d::showRightView(bool expand, bool remember) {
    if (MapUtil::notClickMap(MapUtil::here())) expand = remember = false;
    if (remember) isdakai_ = expand;
    but_yincang.visible(expand);
    but_dakai.visible(!expand);
    session<GameStatic>().isUnfolded = expand;
    SendEvent(Events::MObileHideRightUp, expand);
}

static const Registered<MinMap3d> minMap3d;
static const OfferMember folds("showRightView", &MinMap3d::showRightView, true);
static const Offer<&MinMap3d::autoThis> unfolds;
