#include "world/replication/PlayerControl.h"

#include "app/ServerConfig.h"
#include "gamedata/UserData.h"
#include "login/AnUtil.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

PlayerControl::PlayerControl() {
    reply(500102, *this, &PlayerControl::changeFuHuoPos);
    reply(500101, [this](const Message& message) {
        if (message.result()) changeFuHuoPos(Reader(message.body).get<ScenePlace>());
    });
    reply(500100, *this, &PlayerControl::onThingpos);
    reply(500004, *this, &PlayerControl::onEnterGame);
    addEvent("s_honour_gomap", &PlayerControl::sceneChange);
}

void PlayerControl::playerGO(Cell next) {
    Place place{static_cast<int16_t>(next.x), static_cast<int16_t>(next.y)};
    con.Send(100101, PlayerGo{static_cast<int16_t>(avatar().anData().spd), {{place}}});
}

void PlayerControl::sceneChange(int32_t scene) {
    if (!session<MapData>().sceneReady) return;
    fight().cancelAttack();
    con.Send(100102, scene);
}

void PlayerControl::changeFuHuoPos(const ScenePlace& place) {
    auto& map = session<MapData>();
    Cell cell{place.posX, place.posY};
    avatar().clearWalkSteps();
    fight().cancelAttack();
    map.currPoint = cell;
    if (place.sceneId != map.currSceneId) session<MapSprite>().sceneChange(place.sceneId);
    else avatar().goPosauto(cell);
}

void PlayerControl::onThingpos(const ThingPlace& place) {
    auto* animal = dynamic_cast<Animal*>(session<ThingSprite>().getThing({AnKind::T_THING, place.id}));
    bool isHere = place.isThere == 1 && place.sceneId == MapUtil::here();
    Cell cell{place.x, place.y};
    if (animal && isHere) animal->goPos(cell);
    else if (animal) session<ThingSprite>().delAnimal(place.id);
    else if (isHere && ThingSprite::isInview(cell, ThingSprite::showRange)) SendEvent("s_thing_init", place.id);
}

// The client has logged in again by itself.
void PlayerControl::onEnterGame(const Message& message) {
    if (message.refused() || !AnUtil::parsePlayerData(message.body)) return;
    if (!ServerConfig::serverErr) return;
    session<MapData>().currPoint = {myself().px, myself().py};
    session<MapSprite>().sceneChange(myself().sceneId);
}
