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

constexpr int answerTimeout = 3000;    // milliseconds; twice and three times as long for the second and third attempt
constexpr int connectTimeout = 20000;  // milliseconds for the connection with the scene's server

std::vector<std::string> lastConnect;  // the notes about the last connections, the newest one last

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
    // The timeouts above are only for a change of the scene. They end when the client logs in again after a lost
    // connection.
    mapcon_.connected.add(then([this] { clearTimer(&MapControl::broken); }));
    addEvent(Events::sceneenter, &MapControl::sceneEnter);
    reply(beReady, *this, &MapControl::confirmed);
}

// Connects with the server of the scene. If no address is known, the scene runs on the server with which the client is
// connected already.
void MapControl::sceneEnter(int32_t scene) {
    if (!mapcon_.IsConnect()) return;  // the connection is lost: the client logs in again first
    const SceneLine& lines = SceneLine::getInstance();
    auto address = lines.get(scene);
    if (!address) address = lines.get(MapUtil::getParentScene(scene));
    if (!address) {
        addConnetErr("没有找到" + std::to_string(scene));
        return sceneChanged();
    }
    std::string port = std::to_string(address->port);
    addConnetErr("切换地图链接：" + address->host + "," + port);
    linked_ = address->host + "  " + port;
    bool isConnecting = mapcon_.mConnect(address->host, address->port);  // false if it is connected with it already
    if (isConnecting) doOnce(connectTimeout, &MapControl::broken);
    else sceneChanged();
}

// The client is connected with the right server: begins the game in the scene, and asks the server for the things in
// it.
void MapControl::sceneChanged() {
    if (ServerConfig::serverErr) wasLost_ = true;
    isTold_ = false;
    session<MapSprite>().changeOver();
    con.Send(beReady);
    if (Bug::isSendBUG) {  // reports that a new character enters its first scene
        Bug::isSendBUG = false;
        Bug::sendBug(Bug::connectmapover);
    }
    doOnce(answerTimeout * (1 + ServerConfig::connetNum), &MapControl::broken);
}

// The server has sent the things in the scene. After a lost connection all other data is requested again.
void MapControl::confirmed() {
    isTold_ = true;
    clearTimer(&MapControl::broken);
    ServerConfig::connetNum = 0;
    if (!wasLost_) return;
    wasLost_ = false;
    // The settings that the player has changed meanwhile have to be sent first, so that the old ones don't come back.
    con.sendSaved();
    Exchange::lost();
    mapcon_.tellLost();  // the commands that weren't answered before won't be answered any more
    SendEvent(Events::cameBack);
    session().start();          // requests the data that all features need
    UIopenManager::showAnew();  // fills the open windows again
}

// The server hasn't answered in time. Closes the connection, so that the client logs in again.
void MapControl::broken() {
    if (!mapcon_.IsConnect()) return;
    ServerConfig::serverErr = true;
    addConnetErr(mapcon_.server() + "  " + std::to_string(mapcon_.port()) + "链接失败");
    mapcon_.close();
    mapcon_.connectError.send(0);
}
