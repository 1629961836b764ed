#include "world/replication/MapControl.h"

#include "config/Bug.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "login/SceneLine.h"
#include "net/Exchange.h"
#include "screens/alerts/alerts.h"
#include "screens/GMControl.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "script/session.h"
#include "world/events.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/replication/messages.h"

namespace {

const Refusal entries(Never, {beReady});

constexpr int answerWithin = 3000;  // milliseconds until the server must have answered, more with each attempt
constexpr int longestWay = 20000;   // until the scene's own server must be reached

std::vector<std::string> lastConnect;  // notes of the links to the scenes, the newest last

const GMWord connet("connet", [](const Value&) {
    for (const std::string& note : lastConnect) Alert(note);
});
const Offer<&MapControl::addConnetErr, &lastConnect> links("MapControl");

}  // namespace

void MapControl::addConnetErr(const std::string& note) {
    constexpr size_t most = 5;
    if (lastConnect.size() == most) lastConnect.erase(lastConnect.begin());
    lastConnect.push_back(note + " " + DateUtil::getTimeFormat2(GlobalConfig::serverTime()));
}

MapControl::MapControl() : mapcon_(ConnectionManager::getManager()->getMainConnection()) {
    mapcon_.mConnected.add(then([this] {
        addConnetErr("链接成功" + linked_);
        sceneChanged();
    }));
    // The way back into the scene is a new login, and takes its own time.
    mapcon_.connected.add(then([this] { clearTimer(&MapControl::broken); }));
    addEvent(Events::sceneenter, &MapControl::sceneEnter);
    reply(beReady, *this, &MapControl::confirmed);
}

// Who has no link to the gate any more comes back by a new login: until then his place may be somebody else's.
void MapControl::sceneEnter(int32_t scene) {
    if (!mapcon_.IsConnect()) return;
    const SceneLine& lines = SceneLine::getInstance();
    auto address = lines.get(scene);
    if (!address) address = lines.get(MapUtil::getParentScene(scene));
    if (!address) addConnetErr("没有找到" + std::to_string(scene));
    else addConnetErr("切换地图链接：" + address->host + "," + std::to_string(address->port));
    if (address) linked_ = address->host + "  " + std::to_string(address->port);
    if (!address || !mapcon_.mConnect(address->host, address->port)) sceneChanged();
    else doOnce(longestWay, &MapControl::broken);
}

void MapControl::sceneChanged() {
    wasLost_ |= ServerConfig::serverErr;
    isTold_ = false;
    session<MapSprite>().changeOver();
    con.Send(beReady);
    if (std::exchange(Bug::isSendBUG, false)) Bug::sendBug(Bug::connectmapover);
    doOnce(answerWithin * (1 + ServerConfig::connetNum), &MapControl::broken);
}

void MapControl::confirmed() {
    isTold_ = true;
    clearTimer(&MapControl::broken);
    ServerConfig::connetNum = 0;
    if (!std::exchange(wasLost_, false)) return;
    // What the player has set meanwhile goes first. Then what the link has ended ends, and all else is asked for anew.
    con.sendSaved();
    Exchange::lost();
    mapcon_.tellLost();
    SendEvent(Events::cameBack);
    session().start();
    UIopenManager::showAnew();
}

// As if the link was lost: the client logs in again by itself.
void MapControl::broken() {
    if (!mapcon_.IsConnect()) return;
    ServerConfig::serverErr = true;
    addConnetErr(mapcon_.server() + "  " + std::to_string(mapcon_.port()) + "链接失败");
    mapcon_.close();
    mapcon_.connectError.send(0);
}
