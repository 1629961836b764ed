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

constexpr int framesToLoad = 2, framesToClose = 10;
constexpr double clickPause = 240;  // milliseconds between two taps that count

// A dungeon doesn't wait for who begins the game anew in it: the device knows since when he is there.
int32_t cameAt(int32_t scene) {
    constexpr const char* name = "dungeon";
    std::string role = std::to_string(myself().id);
    Value known = KeyValueStore::get(name);
    if (known.s("role") == role && known.i("scene") == scene) return known.i("since");
    int32_t now = GlobalConfig::serverSeconds();
    bool isDungeon = MapUtil::isDuplicate(scene);
    KeyValueStore::set(name,
                       isDungeon ? Value::object({{"role", role}, {"scene", scene}, {"since", now}}) : Value::object());
    return now;
}

}  // namespace

MapSprite::MapSprite() : maplayer2(BasicEngine3D::current->rootmap), mapMove(*BasicEngine3D::current, maplayer2) {
    constexpr double byNight = .69;
    BasicEngine3D::current->light2d->darkness = byNight;
}

void MapSprite::start() {
    session<ThingSprite>().addThing(make<Player>());
    session<PlayerControl>();
    session<PlayerRoute>();
    session<KeyboardControl>();
    doFrameLoop(1, &MapSprite::follow);
    for (Input::Kind kind : {Input::Press, Input::RightClick}) App::addStageEvent(kind, then(&MapSprite::touched));
}

// As long as the player stands still, the camera may ride to somebody else.
void MapSprite::follow() {
    MapPoint place{avatar().x(), avatar().y()};
    if (session<MapData>().sceneReady && followed_ != place) {
        followed_ = place;
        mapMove.adjust(place);
    }
}

MapPoint MapSprite::getClickPoint(DevicePoint place) const {
    EnginePoint seen = StageObj::toEngine(place);
    return {seen.x - mapMove.view().x, -seen.y - mapMove.view().y};
}

// Whatever the interface didn't take for itself.
void MapSprite::touched(const Input& input) {
    if (myself().stalling || avatar().isDied() || avatar().stopAction) return;
    UIPoint place = StageObj::toUI({input.x, input.y});
    if (any(TouchGuard::all(), [&](auto guards) { return guards(place); })) return;
    bool hasWindow = UIopenManager::isOpenModule();
    bool isAtStick =
        !MobileConfig::resize && place.x < StageObj::startWidth * .3 && place.y > StageObj::startHeight / 2;
    if (isAtStick && !hasWindow) return SendEvent(Events::MoblieMouseDown, input.finger);
    if (Taps::wasForLeaver(place)) return;
    if (!Config::isVostra && hasWindow) return;
    bool isBesideIt = !seesWorld(), isAgain = Taps::isInRun({input.x, input.y});
    if (isAgain && (hasWindow || isBesideIt)) return;  // whoever taps on and on has only just brought it
    App::dialog->closeAll();
    if (hasWindow || (isBesideIt && seesWorld())) return;  // that was all he wanted
    MapPoint finger = getClickPoint({input.x, input.y});
    mousePoint = MapUtil::getPosition(finger);
    if (fight().exeSkillPoint(MapUtil::getPosition(finger)) || CacheTimer::time - lastClick_ <= clickPause) return;
    if (WalkGuard::isHeld()) return;
    lastClick_ = CacheTimer::time;
    avatar().playerGo(finger, input.kind == Input::RightClick, isAgain);
}

void MapSprite::sceneChange(int32_t scene) {
    auto& map = session<MapData>();
    map.sceneReady = false;
    NewSoundControl::getInstance().closeAll();
    fight().stophook();
    fight().clearSkillpoint();
    tellOfChange(scene);
    map.currSceneId = myself().sceneId = scene;
    if (lastid_ != scene) sceneLeft().send("end of a scene");
    session<ThingSprite>().dispose();
    clearTimer(&MapSprite::closeLoading);
    if (lastid_ == scene) return SendEvent(Events::sceneenter, scene);
    lastid_ = scene;
    map.since = 0;
    mousePoint.reset();
    session<ScenceLoading>().Show();
    doFrameOnce(framesToLoad, &MapSprite::load);
}

// Before the old scene is forgotten.
void MapSprite::tellOfChange(int32_t scene) {
    int32_t here = MapUtil::here();
    bool isAbroad = MapUtil::isKuaFu(scene);
    if (isAbroad && myself().teamId) SendEvent(Events::s_exit_team);
    if (!isAbroad) Engine3D::GRAY = false;
    if (MapUtil::isMofang(scene) && MapUtil::isMofang(here) && scene > here) SendEvent(Events::mafangmidata, here);
    SendEvent(Events::mapChange, scene);
}

void MapSprite::load() {
    auto& map = session<MapData>();
    session<ScenceLoading>().showProgress2(0, "正在加载地图配置...");
    int32_t shared = MapUtil::getScene().i("loopTo");  // all floors of a tower have the same ways
    const Value& grid = table("mmp")["s" + std::to_string(shared ? shared : lastid_) + ".mmp"];
    if (!map.setPathDataBa(grid.view())) return loadFailed();
    maplayer2.restId(0);
    avatar().goPos(map.currPoint);
    mapMove.adjust({avatar().x(), avatar().y()});
    session<ScenceLoading>().showProgress2(100, "准备连接地图...");
    maplayer2.changeID(MapUtil::getEnterid(), lastid_);
}

// Nobody can walk where there are no ways.
void MapSprite::loadFailed() {
    Log::warn("mmpdata", lastid_);
    session<ScenceLoading>().close();
    App::addChild(make<SystemAlert>("地图配置错误", then([] { SendEvent(Events::restGame); })));
}

void MapSprite::changeOver() {
    auto& map = session<MapData>();
    ServerConfig::serverErr = false;
    SendEvent(Events::removeserveralert);
    map.sceneReady = true;
    bool isNew = !map.since;  // else only the link was lost
    if (isNew) map.since = cameAt(map.currSceneId);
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

// From his feet to his name, or to the signs above it.
static const Answer figure(ownFigure, [] {
    const User* player = session<ThingSprite>().player();
    if (!player) return Rectangle();
    MapPoint view = session<MapSprite>().mapMove.view();
    UIPoint feet = StageObj::toUI(StageObj::toDevice({player->x() + view.x, -player->y() - view.y}));
    double name = player->y() - player->getheady() + player->sprite.getNameheight() + player->body->titlesHeight();
    double height = std::max(name, player->body->signHeight()) * StageObj::startHeight / StageObj::mobileHeight;
    return Rectangle{feet.x - 60, feet.y - height, 120, height + 20};
});
