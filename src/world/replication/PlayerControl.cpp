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

// Listens to the messages of the server about where the player and the other characters are.
PlayerControl::PlayerControl() {
    // The answers to the player's steps and to his wish to enter another scene.
    reply(goToScene, *this, &PlayerControl::changeFuHuoPos);
    refused(goToScene, [](int32_t code, Asked<int32_t>, Asked<int32_t> from) {
        if (from != MapUtil::here()) return;  // the player is in another scene by now
        AlertCode(code);
        session<PlayerRoute>().forget();
    });
    refused(goStep, [this](int32_t, const ScenePlace& place) { putRight(place); });
    reply(thingsNearCame, *this, &PlayerControl::onThingpos);
    reply(ownRecordCame, *this, &PlayerControl::onEnterGame);
    // Some servers don't answer these commands, but only put the player into the new scene. The commands then count as
    // answered, so that the button that the player has tapped can be used again.
    addEvent(Events::minmapChangeid, [](int32_t) {
        Exchange::came(wire::answerTo(Events::SHALUTRANSPORT));
        Exchange::came(wire::answerTo(leaveMineTower));
    });
    addEvent(Events::s_honour_gomap, &PlayerControl::sceneChange);
    addEvent(Events::playersendmaxmap, &PlayerControl::moved);
}

// Called after each step of the player.
void PlayerControl::moved() {
    if (!session<MapData>().sceneReady || !session<ThingSprite>().player()) return;
    avatar().isIntoNpcArea();
    avatar().upDateMusic();
}

void PlayerControl::playerGO(Cell next) {
    Place place{static_cast<int16_t>(next.x), static_cast<int16_t>(next.y)};
    con.Send(goStep, PlayerGo{static_cast<int16_t>(avatar().anData().spd), {{place}}});
}

// Asks the server to let the player into this scene. The battle of slaughter (杀戮战场) requires points, and has its
// own command.
void PlayerControl::sceneChange(int32_t scene) {
    constexpr int32_t tooFewPoints = -3304;
    if (!session<MapData>().sceneReady) return;
    fight().cancelAttack();
    bool isKillZone = scene >= MAP_SHALU_MIN && scene <= MAP_SHALU_MAX;
    bool hasTooFewPoints = isKillZone && session<Battlefield>().shaluIntegral < table("battle")[scene].i("enter_point");
    if (hasTooFewPoints) {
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

// Called when the player is in the new scene. After a login asks what his character has earned in his absence.
void PlayerControl::entered() {
    if (isFirst_) {
        con.Send(askOffline);
        if (OS::isAndroid) con.Send(tellPlatform, 1);
    }
    isFirst_ = false;
    bool hasRisen = hasRisen_;
    hasRisen_ = false;
    if (hasRisen) SendEvent(Events::playerlvlup);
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

// Called when the server tells where another character is now. Moves him there, or removes him if he has left the
// scene. If the client doesn't know him yet and he is near the player, it asks for his data.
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

// Reads the player's own record. If it comes after a lost connection, also puts the player into his scene again.
void PlayerControl::onEnterGame(const Message& message) {
    int32_t levelBefore = myself().lvl;
    if (!AnUtil::parsePlayerData(message.body)) return;
    con.Send(askWorshippedOnes);
    SendEvent(Events::playerhpmpchange);
    bool wasConnectionLost = ServerConfig::serverErr;
    if (!wasConnectionLost) return;
    isFirst_ = true;
    if (myself().lvl != levelBefore) hasRisen_ = true;
    avatar().goPos({myself().px, myself().py});  // the server may not have received his last steps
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
