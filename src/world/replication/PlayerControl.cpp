#include "world/replication/PlayerControl.h"

#include "config/ServerConfig.h"
#include "engine/core/OS.h"
#include "gamedata/Battlefield.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "login/AnUtil.h"
#include "login/messages.h"
#include "net/Exchange.h"
#include "screens/alerts/alerts.h"
#include "script/Offer.h"
#include "world/entities/events.h"
#include "world/events.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"
#include "world/replication/events.h"
#include "world/replication/messages.h"

static const Refusal steps(Silent, {goStep, goToScene});

PlayerControl::PlayerControl() {
    reply(goToScene, *this, &PlayerControl::changeFuHuoPos);
    refused(goToScene, [](int32_t code, Asked<int32_t>, Asked<int32_t> from) {
        if (from != MapUtil::here()) return;  // he was flown away before he got through
        AlertCode(code);
        session<PlayerRoute>().forget();
    });
    refused(goStep, [this](int32_t, const ScenePlace& place) { putRight(place); });
    reply(thingsNearCame, *this, &PlayerControl::onThingpos);
    reply(ownRecordCame, *this, &PlayerControl::onEnterGame);
    // Some servers say no more than this to who asked to be taken there, and his button waits.
    addEvent(Events::minmapChangeid, [](int32_t) {
        Exchange::came(wire::answerTo(Events::SHALUTRANSPORT));
        Exchange::came(wire::answerTo(leaveMineTower));
    });
    addEvent(Events::s_honour_gomap, &PlayerControl::sceneChange);
    addEvent(Events::playersendmaxmap, &PlayerControl::moved);
}

// After each step.
void PlayerControl::moved() {
    if (!session<MapData>().sceneReady || !session<ThingSprite>().player()) return;
    avatar().isIntoNpcArea();
    avatar().upDateMusic();
}

void PlayerControl::playerGO(Cell next) {
    Place place{static_cast<int16_t>(next.x), static_cast<int16_t>(next.y)};
    con.Send(goStep, PlayerGo{static_cast<int16_t>(avatar().anData().spd), {{place}}});
}

void PlayerControl::sceneChange(int32_t scene) {
    constexpr int32_t tooFewPoints = -3304;
    if (!session<MapData>().sceneReady) return;
    fight().cancelAttack();
    bool isKillZone = scene >= MAP_SHALU_MIN && scene <= MAP_SHALU_MAX;
    if (isKillZone && session<Battlefield>().shaluIntegral < table("battle")[scene].i("enter_point")) {
        session<PlayerRoute>().forget();
        return MessageAlert(tooFewPoints);
    }
    if (isKillZone) con.Send(Events::SHALUTRANSPORT, scene, Aside{MapUtil::here()});
    else con.Send(goToScene, scene, Aside{MapUtil::here()});
}

void PlayerControl::sceneChangeMofang(int entry) {
    SendEvent(Events::mofangtype, entry);
    con.Send(chooseMazeWay, entry);
}

// What he has earned while he was away is asked for once, and the server hears once what he plays on.
void PlayerControl::entered() {
    if (std::exchange(isFirst_, false)) {
        con.Send(askOffline);
        if (OS::isAndroid) con.Send(tellPlatform, 1);
    }
    if (std::exchange(hasRisen_, false)) SendEvent(Events::playerlvlup);
    if (MapUtil::here() == MAP_DRAVECUN) con.Send(askVillage);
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

void PlayerControl::putRight(const ScenePlace& place) {
    if (place.sceneId) changeFuHuoPos(place);
}

void PlayerControl::onThingpos(const ThingPlace& place) {
    auto* animal = dynamic_cast<Animal*>(session<ThingSprite>().getThing({AnKind::T_THING, place.id}));
    bool isHere = place.isThere == 1 && place.sceneId == MapUtil::here();
    Cell cell{place.x, place.y};
    if (animal && isHere) {
        animal->goPos(cell);
        session<ThingSprite>().updateInViewState();
    } else if (animal) session<ThingSprite>().delAnimal(place.id);
    else if (isHere && ThingSprite::isInview(cell, ThingSprite::showRange)) SendEvent(Events::s_thing_init, place.id);
}

// The client has logged in again by itself.
void PlayerControl::onEnterGame(const Message& message) {
    int32_t lvl = myself().lvl;
    if (!AnUtil::parsePlayerData(message.body)) return;
    con.Send(askWorshippedOnes);
    SendEvent(Events::playerhpmpchange);
    if (!ServerConfig::serverErr) return;
    isFirst_ = true;
    hasRisen_ = hasRisen_ || myself().lvl != lvl;
    avatar().goPos({myself().px, myself().py});  // his last steps may have been lost
    session<MapSprite>().sceneChange(myself().sceneId);
}
static const Offer<&PlayerControl::sceneChange, &PlayerControl::sceneChangeMofang> waysForScripts;
static const OfferAs moreWays[] = {
    {"PlayerControl.s_changeName", [](std::string name) { SendEvent(Events::s_changname, name); }},
    {"PlayerControl.s_herozhuan", [] { SendEvent(Events::s_hero_tran); }},
    {"PlayerControl.s_lixian", [] { session<PlayerControl>().con.Send(askOffline); }},
    {"PlayerControl.s_Hongming", [] { session<PlayerControl>().con.Send(askVillage); }},
    {"PlayerControl.shaluSceneChange", [](int32_t scene) { SendEvent(Events::SHALUTRANSPORT, scene); }},
    {"PlayerControl.playerGO",
     [](std::vector<Cell> steps) {
         for (Cell next : steps) session<PlayerControl>().playerGO(next);
     }},
};
