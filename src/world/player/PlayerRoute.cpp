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
    if (isMonster(cid)) return fight().prey(cid == anyMonster ? 0 : cid);  // 0 stands for any row there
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

// Leads the player to another goal. With `flies` he may be taken there, and is asked first if that costs something.
void PlayerRoute::exeAutoMove(const AutoRouteVO& goal, std::optional<bool>, std::optional<bool> flies) {
    bool mayFly = flies.value_or(false);
    bool isMining = UIopenManager::isOpen("wakuang");
    if (!mayFly && isMining) return;
    if (mayFly && FlyControl::asks(goal.sceneId)) return Prompts::Fly(goal);  // asks him, and takes him there
    want(goal, MapUtil::here());
    isDartMove = false;
    mayFly_ = mayFly;
    isPending_ = true;
    clearTimer(&PlayerRoute::resume);
    bool isFightFinishedFirst = fight().finishFirst();  // then the fight calls `resume` at its end
    if (!isFightFinishedFirst) resumeIn(startDelay);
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

// Leads the player on to his goal, or back to the monster or plant with which he was busy. While he can't walk, the
// function is called again every 200 milliseconds.
void PlayerRoute::resume() {
    isPending_ = false;
    // After an automatic fight and after the loading of a scene the function is called again anyway.
    if (fight().isHook() || !session<MapData>().sceneReady) return;
    bool isAsked = shownMessageAlert();  // perhaps whether he wants to leave the scene
    bool isHeld = fight().isFighting() || avatar().stopAction || avatar().stop;
    if (isAsked || isHeld) return goOnIn(retryDelay);
    if (goal_ && isGathering(*goal_)) return goal_.reset();
    if (goal_) return moveToMap(*goal_);

    auto [key, errand] = std::exchange(nextTarget_, {});
    Thing* thing = session<ThingSprite>().getThing(key);
    auto* animal = dynamic_cast<Animal*>(thing);
    bool isCorpse = animal && animal->isDied(), isToSearch = errand == Player::ACTION_PRODUCE;
    if (thing && (!isCorpse || isToSearch)) avatar().moveToObject(key, errand);
}

// Finds the scenes on the way to the goal and begins to walk through them.
void PlayerRoute::moveToMap(AutoRouteVO goal) {
    fight().cancelAttack();
    avatar().cancelAllPath();
    forget();
    want(goal, MapUtil::here());
    int32_t from = way_[0], to = way_[1];
    auto path = MapUtil::findMapPath(from, to);
    if (!path) return flyInstead();
    way_ = {from};
    way_.insert(way_.end(), path->begin(), path->end());
    isLed_ = true;
    walkOn();
}

// Gives up the walk, because no way leads to the goal, and takes the player there if he may fly.
void PlayerRoute::flyInstead() {
    const AutoRouteVO destination = *goal_;
    goal_.reset();
    bool flies = mayFly_ && destination.cell;
    mayFly_ = false;
    if (flies) session<FlyControl>().Fly(destination, FlyControl::Freely, {}, true);
}

// Walks to the next exit, or in the last scene to the goal itself.
void PlayerRoute::walkOn() {
    bool isInLastScene = way_.size() == 1;
    if (!isInLastScene) return walkToNextScene();
    const AutoRouteVO goal = *goal_;
    if (goal.thingId == guide) return goToOrStop(nextGuide(), Player::ACTION_PICKHERO);
    if (goal.thingId == corpse) return goToOrStop(nearest(corpse), Player::ACTION_PRODUCE);

    wanted_ = goal.thingId;
    bool isMonsterOrPlant = wanted_ && (isMonster(wanted_) || ItemConst::isProduce(wanted_));
    bool isCertainKind = isMonsterOrPlant && wanted_ > 0;  // and not `anyMonster`, which is negative
    fight().hunt(isCertainKind ? wanted_ : 0);
    if (goal.absolute) return avatar().moveTo(MapUtil::getPosition(*goal.absolute));
    if (!goal.cell) return arrived();
    bool isInView = autoExe();  // then the player goes to the thing itself, otherwise to the place where it should be
    if (!isInView) avatar().goTo(*goal.cell, isMonsterOrPlant ? Player::ACTION_ENDHOOK : Player::ACTION_AUTO);
}

// Goes to the thing, or ends the way if there is no such thing.
void PlayerRoute::goToOrStop(const Thing* thing, Player::Errand errand) {
    if (thing) avatar().goTo(thing->key, errand);
    else arrived();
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

// If the monster, NPC or plant that the player looks for is in view, he goes to it. Returns whether he does.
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
