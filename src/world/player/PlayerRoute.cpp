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

constexpr int startDelay = 500, arrivalDelay = 600, blowDelay = 200;                // milliseconds
constexpr int32_t anyMonster = AutoRouteVO::anyMonster, guide = 100, corpse = 101;  // in place of a row

bool isMonster(int32_t cid) { return cid == anyMonster || ItemConst::isType(cid, ItemConst::MONSTER); }

Thing* nearest(int32_t cid) {
    if (isMonster(cid)) return fight().prey(cid == anyMonster ? 0 : cid);
    Thing* best = nullptr;
    auto distance = [](const Thing& thing) {
        return MapUtil::getPathDistance(avatar().pathPosition, thing.pathPosition);
    };
    session<ThingSprite>().eachThing([&](Thing& thing) {
        auto* animal = dynamic_cast<Animal*>(&thing);
        bool holdsMore = animal && animal->isDied() && table("robot")[thing.data().cid].b("isdead");
        bool fits = cid == corpse ? holdsMore && ThingUtil::canPro(thing.key.id) : thing.data().cid == cid;
        if (fits && thing.inView && (!best || distance(thing) < distance(*best))) best = &thing;
    });
    return best;
}

// Whoever asks for such a plant again while he gathers one wants nothing else.
bool isGathering(const AutoRouteVO& goal) {
    const Thing* plant = ThingUtil::getThingById(fight().gathers());
    return plant && plant->data().cid == goal.thingId && goal.sceneId == MapUtil::here();
}

}  // namespace

PlayerRoute::PlayerRoute() { addEvent(Events::player_automove, &PlayerRoute::exeAutoMove); }

void PlayerRoute::start() { session<ZiDongZhanDou3DView>(); }

void PlayerRoute::want(const AutoRouteVO& goal, int32_t from) {
    lastMoveAuto_ = goal;
    if (goal.sceneId <= 0) lastMoveAuto_->sceneId = from;
    way_ = {from, lastMoveAuto_->sceneId};
}

void PlayerRoute::exeAutoMove(const AutoRouteVO& goal, std::optional<bool>, std::optional<bool> flies) {
    if (!flies.value_or(false) && UIopenManager::isOpen("wakuang")) return;  // a task doesn't end his mining
    if (flies.value_or(false) && FlyControl::asks(goal.sceneId)) return Prompts::Fly(goal);
    want(goal, MapUtil::here());
    isDartMove = false;
    ischuan_ = flies.value_or(false);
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

void PlayerRoute::resume() {
    isPending_ = false;
    if (fight().isHook() || !session<MapData>().sceneReady) return;  // he goes on once he is there
    bool isReading = shownMessageAlert();                            // perhaps whether he wants to leave
    if (isReading || fight().isFighting() || avatar().stopAction || avatar().stop) return goOnIn(blowDelay);
    if (lastMoveAuto_ && isGathering(*lastMoveAuto_)) return lastMoveAuto_.reset();
    if (lastMoveAuto_) return moveToMap(*lastMoveAuto_);
    auto [key, errand] = std::exchange(nextTarget_, {});
    Thing* thing = session<ThingSprite>().getThing(key);
    auto* animal = dynamic_cast<Animal*>(thing);
    bool hasFallen = animal && animal->isDied() && errand != Player::ACTION_PRODUCE;
    if (thing && !hasFallen) avatar().moveToObject(key, errand);
}

void PlayerRoute::moveToMap(AutoRouteVO goal) {
    fight().cancelAttack();
    avatar().cancelAllPath();
    forget();
    want(goal, MapUtil::here());
    auto path = MapUtil::findMapPath(way_[0], way_[1]);
    if (!path) {
        goal = *std::exchange(lastMoveAuto_, {});
        if (std::exchange(ischuan_, false) && goal.cell) session<FlyControl>().Fly(goal, FlyControl::Freely, {}, true);
        return;
    }
    way_.resize(1);
    way_.insert(way_.end(), path->begin(), path->end());
    isLed_ = true;
    walkOn();
}

void PlayerRoute::walkOn() {
    const AutoRouteVO goal = *lastMoveAuto_;
    if (way_.size() > 1) {
        auto exit = MapUtil::getExitPoint(way_[1]);
        if (exit && *exit != avatar().pathPosition) avatar().moveTo(*exit);
        else if (exit && !avatar().cheakToExit()) arrived();
        return;
    }
    if (goal.thingId == guide || goal.thingId == corpse) {
        auto errand = goal.thingId == guide ? Player::ACTION_PICKHERO : Player::ACTION_PRODUCE;
        Thing* thing = goal.thingId == guide ? nextGuide() : nearest(corpse);
        return thing ? avatar().goTo(thing->key, errand) : arrived();
    }
    wanted_ = goal.thingId;
    bool isPrey = wanted_ && (isMonster(wanted_) || ItemConst::isProduce(wanted_));
    fight().hunt(wanted_ > 0 && isPrey ? wanted_ : 0);
    if (goal.absolute) avatar().moveTo(MapUtil::getPosition(*goal.absolute));
    else if (!goal.cell) arrived();
    else if (!autoExe()) avatar().goTo(*goal.cell, isPrey ? Player::ACTION_ENDHOOK : Player::ACTION_AUTO);
}

// The first one by chance, and whoever asks again is led to the others.
Thing* PlayerRoute::nextGuide() {
    auto guides = ThingUtil::getThingsByKind(AnKind::C_MONSTER);
    if (guides.empty()) return nullptr;
    guide_ = guide_ ? guide_ + 1 : 1 + static_cast<size_t>(chance() * 3);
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
    if (!lastMoveAuto_ || !MapUtil::isBaseScene() || MapUtil::iS_Teshu()) return alertLanguage(10164);
    session<FlyControl>().Fly(*lastMoveAuto_, FlyControl::OnWay, {}, true);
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
    bool isOnWay = isAutoing_ || isPending_ || (isLed_ && avatar().isMoving());  // also when it is short
    if (!isOnWay || std::exchange(isWarned_, true)) return false;
    alertLanguage(10081);
    return true;
}

void PlayerRoute::dropLegs() {
    isLed_ = isWarned_ = false;
    wanted_ = 0;
    if (isAutoing_) onAutoing(false);
}

void PlayerRoute::forget() {
    lastMoveAuto_.reset();
    nextTarget_ = {};
    isPending_ = false;
    clearTimer(&PlayerRoute::resume);
}

// At a way out he is led on behind it, if it lets him through.
void PlayerRoute::arrived() {
    onAutoing(false);
    if (isLed_ && (way_.size() == 1 || !MapUtil::canEnterScence(way_[1], Silently))) lastMoveAuto_.reset();
}

// Who was taken off his way isn't led back to it.
void PlayerRoute::sceneEntered() {
    bool isOnWay = lastMoveAuto_ && has(way_, MapUtil::here());
    if (isOnWay && isLed_) return moveToMap(*lastMoveAuto_);
    dropLegs();
    if (isOnWay) resumeIn(arrivalDelay);
    else forget();
}

// Whoever flies is on his way until he has landed, and who goes beside his cart until it has arrived.
static const Answer onHisWay(isOnHisWay, [] {
    bool isFlying = MapUtil::here() && !session<MapData>().sceneReady;
    return isFlying || session<PlayerRoute>().isGoing() || session<PlayerRoute>().isDartMove;
});
