#include "world/map/MapSprite.h"

#include "base/clock.h"
#include "base/lists.h"
#include "base/Log.h"
#include "config/Config.h"
#include "config/GlobalConfig.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "engine/core/Engine3D.h"
#include "engine/sprites/Lights2D.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "platform/KeyValueStore.h"
#include "screens/alerts/SystemAlert.h"
#include "screens/Column.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "velm/Taps.h"
#include "world/events.h"
#include "world/map/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/map/ScenceLoading.h"
#include "world/player/Fight.h"
#include "world/player/KeyboardControl.h"
#include "world/player/PlayerRoute.h"
#include "world/replication/PlayerControl.h"

namespace {

constexpr int framesToLoad = 2;     // until the loading screen is drawn, and the scene can be loaded
constexpr int framesToClose = 10;   // until the new scene is drawn, and the loading screen can be closed
constexpr double clickPause = 240;  // milliseconds between two taps that count

// Returns the time at which the player has entered the scene, in seconds of the server's time. For dungeons the time is
// stored on the device, because their time limit goes on while the player starts the game again. The stored time
// belongs to one role and one scene.
int32_t entryTimeOf(int32_t scene) {
    constexpr const char* key = "dungeon";
    std::string role = std::to_string(myself().id);
    Value stored = KeyValueStore::get(key);
    if (stored.s("role") == role && stored.i("scene") == scene) return stored.i("since");
    int32_t now = GlobalConfig::serverSeconds();
    Value entry = Value::object();
    if (MapUtil::isDuplicate(scene)) entry = Value::object({{"role", role}, {"scene", scene}, {"since", now}});
    KeyValueStore::set(key, entry);
    return now;
}

// The lower left quarter of the screen, in which a touch controls the joystick.
bool isAtJoystick(const UIPoint& place) {
    return !MobileConfig::resize && place.x < StageObj::startWidth * .3 && place.y > StageObj::startHeight / 2;
}

}  // namespace

MapSprite::MapSprite() : maplayer2(BasicEngine3D::current->rootmap), mapMove(*BasicEngine3D::current, maplayer2) {
    constexpr double darknessAtNight = .69;
    BasicEngine3D::current->light2d->darkness = darknessAtNight;
}

void MapSprite::start() {
    session<ThingSprite>().addThing(make<Player>());
    session<PlayerControl>();
    session<PlayerRoute>();
    session<KeyboardControl>();
    doFrameLoop(1, &MapSprite::follow);
    for (Input::Kind kind : {Input::Press, Input::RightClick}) App::addStageEvent(kind, then(&MapSprite::touched));
}

// Moves the camera after the player. While he stands still, scripts can move it to another place.
void MapSprite::follow() {
    MapPoint place{avatar().x(), avatar().y()};
    if (session<MapData>().sceneReady && followed_ != place) {
        followed_ = place;
        mapMove.adjust(place);
    }
}

MapPoint MapSprite::getClickPoint(DevicePoint place) const {
    EnginePoint point = StageObj::toEngine(place);
    return {point.x - mapMove.view().x, -point.y - mapMove.view().y};
}

// Called for a tap or a right click that no part of the interface has taken. It starts the joystick, closes the open
// windows, or is a tap on the map.
void MapSprite::touched(const Input& input) {
    bool canAct = !myself().stalling && !avatar().isDied() && !avatar().stopAction;
    if (!canAct) return;
    UIPoint place = StageObj::toUI({input.x, input.y});
    bool isIgnored = any(TouchGuard::all(), [&](auto ignores) { return ignores(place); });
    if (isIgnored) return;
    bool isPanelOpen = UIopenManager::isOpenModule();
    if (isAtJoystick(place) && !isPanelOpen) return SendEvent(Events::MoblieMouseDown, input.finger);
    bool wasForClosingWindow = Taps::wasForLeaver(place), canTapBesidePanel = Config::isVostra;
    if (wasForClosingWindow || (isPanelOpen && !canTapBesidePanel)) return;

    // A player who taps quickly doesn't mean a window that has only just appeared, so it stays open.
    bool isSomethingOpen = isPanelOpen || !seesWorld();
    bool isRepeated = Taps::isInRun({input.x, input.y});
    if (isRepeated && isSomethingOpen) return;
    App::dialog->closeAll();
    bool hasClosedSomething = isSomethingOpen && (isPanelOpen || seesWorld());
    if (hasClosedSomething) return;
    tapMap(getClickPoint({input.x, input.y}), input.kind == Input::RightClick, isRepeated);
}

// Uses the skill that waits for a place, or lets the player walk to the point or to what stands there.
void MapSprite::tapMap(MapPoint point, bool isRightClick, bool isRepeated) {
    mousePoint = MapUtil::getPosition(point);
    if (fight().exeSkillPoint(MapUtil::getPosition(point))) return;
    if (CacheTimer::time - lastClick_ <= clickPause || WalkGuard::isHeld()) return;
    lastClick_ = CacheTimer::time;
    avatar().playerGo(point, isRightClick, isRepeated);
}

// Ends what belongs to the old scene, shows the loading screen, and then loads the new one.
void MapSprite::sceneChange(int32_t scene) {
    auto& map = session<MapData>();
    map.sceneReady = false;
    NewSoundControl::getInstance().closeAll();
    fight().stophook();
    fight().clearSkillpoint();
    prepareForChange(scene);
    map.currSceneId = myself().sceneId = scene;
    bool isSameScene = lastid_ == scene;  // the player comes back after a lost connection
    if (!isSameScene) sceneLeft().send("end of a scene");
    session<ThingSprite>().dispose();
    clearTimer(&MapSprite::closeLoading);
    if (isSameScene) return SendEvent(Events::sceneenter, scene);  // its map is loaded already

    lastid_ = scene;
    map.since = 0;  // `changeOver` sets it when the scene is ready
    mousePoint.reset();
    session<ScenceLoading>().Show();
    doFrameOnce(framesToLoad, &MapSprite::load);
}

// Prepares the change to the new scene `scene` while MapUtil::here() still returns the old one. The player leaves his
// team if the new scene is shared with other servers.
void MapSprite::prepareForChange(int32_t scene) {
    int32_t here = MapUtil::here();
    bool isWithOtherServers = MapUtil::isKuaFu(scene);
    if (isWithOtherServers && myself().teamId) SendEvent(Events::s_exit_team);
    if (!isWithOtherServers) Engine3D::GRAY = false;
    bool isNextFloorOfMaze = MapUtil::isMofang(scene) && MapUtil::isMofang(here) && scene > here;
    if (isNextFloorOfMaze) SendEvent(Events::mafangmidata, here);
    SendEvent(Events::mapChange, scene);
}

// Loads the grid and the ground of the new scene.
void MapSprite::load() {
    auto& map = session<MapData>();
    session<ScenceLoading>().showProgress2(0, "正在加载地图配置...");
    int32_t sharedGrid = MapUtil::getScene().i("loopTo");  // the scene whose grid this one uses; 0 if it has its own
    const Value& grid = table("mmp")["s" + std::to_string(sharedGrid ? sharedGrid : lastid_) + ".mmp"];
    if (!map.setPathDataBa(grid.view())) return loadFailed();
    maplayer2.restId(0);  // hides the ground of the old scene
    avatar().goPos(map.currPoint);
    mapMove.adjust({avatar().x(), avatar().y()});
    session<ScenceLoading>().showProgress2(100, "准备连接地图...");
    maplayer2.changeID(MapUtil::getEnterid(), lastid_);
}

// Tells the player that the grid of the new scene couldn't be loaded, and takes him back to the login, because a scene
// can't be played without its grid.
void MapSprite::loadFailed() {
    Log::warn("mmpdata", lastid_);
    session<ScenceLoading>().close();
    App::addChild(make<SystemAlert>("地图配置错误", then([] { SendEvent(Events::restGame); })));
}

// Called when the scene is loaded and the client is connected with its server. Adds the things of the scene, lets the
// player act again, and tells the rest of the game.
void MapSprite::changeOver() {
    auto& map = session<MapData>();
    ServerConfig::serverErr = false;
    SendEvent(Events::removeserveralert);
    map.sceneReady = true;
    bool isNew = !map.since;  // false if the player comes back after a lost connection
    if (isNew) map.since = entryTimeOf(map.currSceneId);
    avatar().stopAction = false;
    doFrameOnce(framesToClose, &MapSprite::closeLoading);
    if (isNew) SendEvent(Events::minmapChangeid, map.currSceneId);
    session<ThingSprite>().sceneChanged();
    session<PlayerControl>().entered();
    avatar().onEnterScene();
    SendEvent(Events::setmaxmapscid, map.currSceneId);
    SendEvent(Events::changemapmoster);
}

void MapSprite::closeLoading() { session<ScenceLoading>().close(); }

// Returns the area of the screen that the player's own character covers, including his name, his titles and the icons
// above them. Texts and banners of the main screen keep clear of it.
static const Answer figure(ownFigure, [] {
    const User* player = session<ThingSprite>().player();
    if (!player) return Rectangle();
    MapPoint view = session<MapSprite>().mapMove.view();
    UIPoint feet = StageObj::toUI(StageObj::toDevice({player->x() + view.x, -player->y() - view.y}));
    double body = player->y() - player->getheady();
    double withName = body + player->sprite.getNameheight() + player->body->titlesHeight();
    double height = std::max(withName, player->body->signHeight()) * StageObj::startHeight / StageObj::mobileHeight;
    constexpr double width = 120, belowFeet = 20;
    return Rectangle{feet.x - width / 2, feet.y - height, width, height + belowFeet};
});
