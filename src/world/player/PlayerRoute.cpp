#include "world/player/PlayerRoute.h"

#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemConst.h"
#include "screens/alerts/alerts.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/ZiDongZhanDou3DView.h"
#include "world/replication/FlyControl.h"

namespace {

constexpr int startDelay = 500, arrivalDelay = 600, blowDelay = 200;  // milliseconds
constexpr int32_t anyMonster = -1, guide = 100, corpse = 101;         // in place of a row

bool isMonster(int32_t cid) { return cid == anyMonster || ItemConst::isType(std::to_string(cid), ItemConst::MONSTER); }

// The greatest of its kind, and of those the nearest.
Thing* nearest(int32_t cid) {
    if (ItemConst::isProduce(std::to_string(cid))) return ThingUtil::getProBase(std::to_string(cid));
    Thing* best = nullptr;
    auto rank = [](const Thing& thing) {
        int32_t boss = table("robot")[thing.data().cid].i("boss");
        return std::pair(-boss, MapUtil::getPathDistance(avatar().pathPosition, thing.pathPosition));
    };
    std::string wanted = std::to_string(cid);
    session<ThingSprite>().eachThing([&](Thing& thing) {
        AnKind::Kind kind = thing.data().kind;
        auto* animal = dynamic_cast<Animal*>(&thing);
        bool isDead = animal && animal->isDied();
        bool fits =
            cid == guide     ? kind == AnKind::C_MONSTER
            : cid == corpse  ? isDead && table("robot")[thing.data().cid].b("isdead") && ThingUtil::canPro(thing.key.id)
            : isMonster(cid) ? kind == AnKind::MONSTER && !isDead && (cid == anyMonster || thing.data().cid == wanted)
                             : thing.data().cid == wanted;
        if (fits && thing.inView && (!best || rank(thing) < rank(*best))) best = &thing;
    });
    return best;
}

// Who was taken elsewhere isn't.
bool isOnWay(const AutoRouteVO& leg) {
    return leg.exitId > 0 ? MapUtil::getExitPoint(leg.exitId).has_value() : leg.sceneId == MapUtil::here();
}

}  // namespace

PlayerRoute::PlayerRoute() { addEvent(Events::player_automove, &PlayerRoute::exeAutoMove); }

void PlayerRoute::start() { session<ZiDongZhanDou3DView>(); }

void PlayerRoute::exeAutoMove(const AutoRouteVO& goal, std::optional<bool>, std::optional<bool> flies) {
    lastMoveAuto_ = goal, isDartMove = false;
    ischuan_ = flies.value_or(false), isPending_ = true;
    clearTimer(&PlayerRoute::resume);
    if (!fight().finishFirst()) resumeIn(startDelay);
}

void PlayerRoute::goOnIn(int milliseconds) {
    isPending_ = isGoing();
    resumeIn(milliseconds);
}

void PlayerRoute::resume() {
    isPending_ = false;
    if (fight().isHook()) return;
    if (fight().isFighting() || avatar().stopAction) return goOnIn(blowDelay);
    if (lastMoveAuto_) return moveToMap(*lastMoveAuto_);
    auto [key, errand] = std::exchange(nextTarget_, {});
    auto* animal = dynamic_cast<Animal*>(session<ThingSprite>().getThing(key));
    if (animal && !animal->isDied()) avatar().moveToObject(key, errand);
}

void PlayerRoute::moveToMap(AutoRouteVO goal) {
    bool isBehindCart = isDartMove;
    avatar().cancelAllPath();
    avatar().clearAllMove();
    flyBySelf_ = false, isDartMove = isBehindCart;
    int32_t here = MapUtil::here();
    if (goal.sceneId <= 0) goal.sceneId = here;
    auto path = MapUtil::findMapPath(here, goal.sceneId);
    if (!path) {
        if (std::exchange(ischuan_, false) && goal.cell) session<FlyControl>().Fly(goal);
        return;
    }
    lastMoveAuto_ = goal;
    for (int32_t scene : *path) autoRouting_.push_back({.exitId = scene});
    autoRouting_.push_back(goal);
    onAutoRouting();
}

void PlayerRoute::onAutoRouting() {
    AutoRouteVO leg = autoRouting_.front();
    autoRouting_.pop_front();
    wanted_ = 0;
    if (leg.exitId > 0) {
        if (auto exit = MapUtil::getExitPoint(leg.exitId)) avatar().moveTo(*exit);
        return;
    }
    if (leg.thingId == guide || leg.thingId == corpse) {
        auto errand = leg.thingId == guide ? Player::ACTION_PICKHERO : Player::ACTION_PRODUCE;
        if (Thing* thing = nearest(leg.thingId)) avatar().moveToObject(thing->key, errand);
        return;
    }
    wanted_ = leg.thingId;
    fight().hunt(wanted_ > 0 && isMonster(wanted_) ? wanted_ : 0);
    if (leg.absolute) return avatar().moveTo(MapUtil::getPosition(*leg.absolute));
    if (leg.cell && !autoExe()) goToCell(leg);
    if (!leg.cell) onAutoing(false);
}

void PlayerRoute::goToCell(const AutoRouteVO& leg) {
    int32_t wanted = wanted_;
    bool fights = wanted && (isMonster(wanted) || ItemConst::isProduce(std::to_string(wanted)));
    avatar().moveToObject(*leg.cell, fights ? Player::ACTION_ENDHOOK : Player::ACTION_AUTO);
    wanted_ = wanted;
}

bool PlayerRoute::autoExe() {
    Thing* thing = wanted_ && autoRouting_.empty() ? nearest(wanted_) : nullptr;
    if (!thing) return false;
    auto errand = isMonster(wanted_)                              ? Player::ACTION_Hook
                  : ItemConst::isProduce(std::to_string(wanted_)) ? Player::ACTION_PRODUCE
                                                                  : Player::ACTION_VIEW;
    avatar().moveToObject(thing->key, errand);
    return true;
}

void PlayerRoute::exeFly() {
    if (!lastMoveAuto_ || !MapUtil::isBaseScene() || MapUtil::iS_Teshu()) return alertLanguage(10164);
    AutoRouteVO goal = *lastMoveAuto_;
    avatar().cancelAllPath();
    session<FlyControl>().Fly(goal, FlyControl::WithShoe);
}

void PlayerRoute::flown(const AutoRouteVO& goal) {
    avatar().cancelAllPath();
    avatar().clearAllMove();
    lastMoveAuto_ = goal;
    flyBySelf_ = true;
}

void PlayerRoute::onAutoing(bool on) {
    isAutoing_ = on, isWarned_ = false;
    auto& banner = session<ZiDongZhanDou3DView>();
    if (!on) banner.hideRoot(ZiDongZhanDou3DView::xunlu);
    else if (!fight().isHook()) banner.alertRoot(ZiDongZhanDou3DView::xunlu);
}

bool PlayerRoute::isAsked() {
    if (!isAutoing_ || std::exchange(isWarned_, true)) return false;
    alertLanguage(10081);
    return true;
}

void PlayerRoute::dropLegs() {
    autoRouting_.clear();
    wanted_ = 0;
    if (isAutoing_) onAutoing(false);
}

void PlayerRoute::forget() {
    lastMoveAuto_.reset();
    nextTarget_ = {}, isPending_ = isDartMove = false;
    clearTimer(&PlayerRoute::resume);
}

void PlayerRoute::sceneEntered() {
    if (!autoRouting_.empty() && !isOnWay(autoRouting_.front())) dropLegs(), lastMoveAuto_.reset();
    if (!autoRouting_.empty()) onAutoRouting();
    else if (std::exchange(flyBySelf_, false)) resumeIn(arrivalDelay);
}
