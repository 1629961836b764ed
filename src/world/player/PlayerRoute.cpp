#include "world/player/PlayerRoute.h"

#include "base/lists.h"
#include "base/random.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemConst.h"
#include "gamedata/Prompts.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/ZiDongZhanDou3DView.h"
#include "world/replication/FlyControl.h"

namespace {

constexpr int startDelay = 500, arrivalDelay = 600, retryDelay = 200;               // milliseconds
constexpr int32_t anyMonster = AutoRouteVO::anyMonster, guide = 100, corpse = 101;  // see AutoRouteVO::thingId

bool isMonster(int32_t cid) { return cid == anyMonster || ItemConst::isType(cid, ItemConst::MONSTER); }

// The nearest thing of this row in view, or for `corpse` the nearest corpse that can be searched. Null if there is
// none.
Thing* nearest(int32_t cid) {
    if (isMonster(cid)) return fight().prey(cid == anyMonster ? 0 : cid);
    Thing* best = nullptr;
    auto distance = [](const Thing& thing) {
        return MapUtil::getPathDistance(avatar().pathPosition, thing.pathPosition);
    };
    session<ThingSprite>().eachThing([&](Thing& thing) {
        auto* animal = dynamic_cast<Animal*>(&thing);
        bool isSearchable = animal && animal->isDied() && table("robot")[thing.data().cid].b("isdead");
        bool fits = thing.data().cid == cid;
        if (cid == corpse) fits = isSearchable && ThingUtil::canPro(thing.key.id);
        if (!fits || !thing.inView) return;
        if (!best || distance(thing) < distance(*best)) best = &thing;
    });
    return best;
}

// Whether the player is already gathering from the kind of plant to which he is to be led.
bool isGathering(const AutoRouteVO& goal) {
    const Thing* plant = ThingUtil::getThingById(fight().gathers());
    return plant && plant->data().cid == goal.thingId && goal.sceneId == MapUtil::here();
}

}  // namespace

PlayerRoute::PlayerRoute() { addEvent(Events::player_automove, &PlayerRoute::exeAutoMove); }

void PlayerRoute::start() { session<ZiDongZhanDou3DView>(); }

void PlayerRoute::want(const AutoRouteVO& goal, int32_t from) {
    goal_ = goal;
    if (goal.sceneId <= 0) goal_->sceneId = from;
    way_ = {from, goal_->sceneId};
}

void PlayerRoute::exeAutoMove(const AutoRouteVO& goal, std::optional<bool>, std::optional<bool> flies) {
    bool mayFly = flies.value_or(false);
    bool isMining = UIopenManager::isOpen("wakuang");
    if (!mayFly && isMining) return;
    if (mayFly && FlyControl::asks(goal.sceneId)) return Prompts::Fly(goal);
    want(goal, MapUtil::here());
    isDartMove = false;
    mayFly_ = mayFly;
    isPending_ = true;
    clearTimer(&PlayerRoute::resume);
    if (!fight().finishFirst()) resumeIn(startDelay);
}

bool PlayerRoute::hasSetOut() const { return isPending_ || avatar().isMoving(); }

void PlayerRoute::leaveFor(const AutoRouteVO& goal) {
    avatar().halt();
    want(goal, MapUtil::here());
    resume();
}

void PlayerRoute::goOnIn(int milliseconds) {
    isPending_ = isGoing();
    resumeIn(milliseconds);
}

// Leads the player on to his goal, or back to the thing that he was dealing with. While something holds him up, it
// tries again.
void PlayerRoute::resume() {
    isPending_ = false;
    if (fight().isHook() || !session<MapData>().sceneReady) return;  // this is called again afterwards
    bool isAsked = shownMessageAlert();                              // perhaps whether he wants to leave the scene
    bool isHeld = fight().isFighting() || avatar().stopAction || avatar().stop;
    if (isAsked || isHeld) return goOnIn(retryDelay);
    if (goal_ && isGathering(*goal_)) return goal_.reset();
    if (goal_) return moveToMap(*goal_);

    auto [key, errand] = std::exchange(nextTarget_, {});
    Thing* thing = session<ThingSprite>().getThing(key);
    auto* animal = dynamic_cast<Animal*>(thing);
    bool hasFallen = animal && animal->isDied() && errand != Player::ACTION_PRODUCE;
    if (thing && !hasFallen) avatar().moveToObject(key, errand);
}

// Finds the scenes on the way to the goal and begins to walk through them.
void PlayerRoute::moveToMap(AutoRouteVO goal) {
    fight().cancelAttack();
    avatar().cancelAllPath();
    forget();
    want(goal, MapUtil::here());
    auto path = MapUtil::findMapPath(way_[0], way_[1]);
    if (!path) {  // he can't walk there, but perhaps he may fly
        const AutoRouteVO destination = *goal_;
        goal_.reset();
        bool flies = mayFly_ && destination.cell;
        mayFly_ = false;
        if (flies) session<FlyControl>().Fly(destination, FlyControl::Freely, {}, true);
        return;
    }
    way_.resize(1);
    way_.insert(way_.end(), path->begin(), path->end());
    isLed_ = true;
    walkOn();
}

// Walks to the next exit, or in the last scene to the goal itself.
void PlayerRoute::walkOn() {
    if (way_.size() > 1) return walkToNextScene();
    const AutoRouteVO goal = *goal_;
    if (goal.thingId == guide || goal.thingId == corpse) {
        auto errand = goal.thingId == guide ? Player::ACTION_PICKHERO : Player::ACTION_PRODUCE;
        Thing* thing = goal.thingId == guide ? nextGuide() : nearest(corpse);
        return thing ? avatar().goTo(thing->key, errand) : arrived();
    }
    wanted_ = goal.thingId;
    bool isMonsterOrPlant = wanted_ && (isMonster(wanted_) || ItemConst::isProduce(wanted_));
    fight().hunt(wanted_ > 0 && isMonsterOrPlant ? wanted_ : 0);
    if (goal.absolute) avatar().moveTo(MapUtil::getPosition(*goal.absolute));
    else if (!goal.cell) arrived();
    else if (!autoExe()) avatar().goTo(*goal.cell, isMonsterOrPlant ? Player::ACTION_ENDHOOK : Player::ACTION_AUTO);
}

void PlayerRoute::walkToNextScene() {
    auto exit = MapUtil::getExitPoint(way_[1]);
    if (!exit) return;
    if (*exit != avatar().pathPosition) avatar().moveTo(*exit);
    else if (!avatar().cheakToExit()) arrived();
}

// The companion of the story to whom the player is led: first a random one, and then one after the other.
Thing* PlayerRoute::nextGuide() {
    constexpr int companions = 3;
    auto guides = ThingUtil::getThingsByKind(AnKind::C_MONSTER);
    if (guides.empty()) return nullptr;
    if (guide_) ++guide_;
    else guide_ = 1 + static_cast<size_t>(chance() * companions);
    return guides[guide_ % guides.size()];
}

bool PlayerRoute::autoExe() {
    if (!wanted_ || !isLed_) return false;
    if (ItemConst::isProduce(wanted_)) return fight().gather(wanted_);
    Thing* thing = nearest(wanted_);
    if (!thing) return false;
    auto errand = isMonster(wanted_) ? Player::ACTION_Hook : Player::ACTION_MEET;
    wanted_ = 0;
    avatar().goTo(thing->key, errand);
    return true;
}

void PlayerRoute::exeFly() {
    constexpr int32_t cannotFlyHere = 10164;
    bool mayFlyHere = MapUtil::isBaseScene() && !MapUtil::iS_Teshu();
    if (!goal_ || !mayFlyHere) return alertLanguage(cannotFlyHere);
    session<FlyControl>().Fly(*goal_, FlyControl::OnWay, {}, true);
}

void PlayerRoute::flown(const AutoRouteVO& goal, int32_t scene) {
    avatar().stand();
    want(goal, scene);
    resumeIn(arrivalDelay);
}

void PlayerRoute::onAutoing(bool on) {
    isAutoing_ = on;
    isWarned_ = false;
    auto& banner = session<ZiDongZhanDou3DView>();
    if (!on) banner.hideRoot(ZiDongZhanDou3DView::xunlu);
    else if (!fight().isHook()) banner.alertRoot(ZiDongZhanDou3DView::xunlu);
}

bool PlayerRoute::warnsFirst() {
    constexpr int32_t tapAgainToStop = 10081;
    bool isOnWay = isAutoing_ || isPending_ || (isLed_ && avatar().isMoving());  // a short way has no banner
    if (!isOnWay || isWarned_) return false;
    isWarned_ = true;
    alertLanguage(tapAgainToStop);
    return true;
}

void PlayerRoute::dropLegs() {
    isLed_ = isWarned_ = false;
    wanted_ = 0;
    if (isAutoing_) onAutoing(false);
}

void PlayerRoute::forget() {
    goal_.reset();
    nextTarget_ = {};
    isPending_ = false;
    clearTimer(&PlayerRoute::resume);
}

// Gives up the goal if the player is in the last scene of his way, or may not enter the next one. Otherwise he is led
// on in that scene.
void PlayerRoute::arrived() {
    onAutoing(false);
    if (!isLed_) return;
    bool isLastScene = way_.size() == 1;
    if (isLastScene || !MapUtil::canEnterScence(way_[1], Silently)) goal_.reset();
}

// Leads the player on if the scene lies on his way. If he has come to another scene, he isn't led back.
void PlayerRoute::sceneEntered() {
    bool isOnWay = goal_ && has(way_, MapUtil::here());
    if (isOnWay && isLed_) return moveToMap(*goal_);
    dropLegs();
    if (isOnWay) resumeIn(arrivalDelay);
    else forget();
}

// The player is also on his way while the next scene is loaded, and while he accompanies a cart.
static const Answer onHisWay(isOnHisWay, [] {
    bool isChangingScene = MapUtil::here() && !session<MapData>().sceneReady;
    return isChangingScene || session<PlayerRoute>().isGoing() || session<PlayerRoute>().isDartMove;
});
