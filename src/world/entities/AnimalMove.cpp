#include "world/entities/AnimalMove.h"

#include "animations/AnConst.h"
#include "base/clock.h"
#include "base/number.h"
#include "base/timers.h"
#include "world/entities/Animal.h"
#include "world/map/MapUtil.h"

namespace {

constexpr double MoveSpeed = 66;
constexpr size_t mostCells = 3;  // who is further behind jumps
constexpr int framesPerCell = 4, longestMove = 9;
// The next step of another player comes just as his last one ends. He doesn't stop for the moment between them.
constexpr double patience = 100;

double distance(MapPoint a, MapPoint b) { return std::hypot(a.x - b.x, a.y - b.y); }

}  // namespace

void AnimalMove::addWalkSteps(std::span<const Cell> cells) {
    if (cells.empty()) return;
    lastWalkTimeOff_ = moving ? walkingStepLeft / static_cast<int>(cells.size()) : 0;
    if (walkingPath.size() > mostCells) clearWalkSteps();
    walkingPath.insert(walkingPath.end(), cells.begin(), cells.end());
    moving = true;
}

void AnimalMove::clearWalkSteps() {
    if (!walkingPath.empty()) animal_.setPathPosition(walkingPath.back());
    else if (walkingStepLeft) animal_.setPlace(walkingStepTarget_);
    walkingPath.clear();
    walkingStepLeft = 0;
}

void AnimalMove::dispose() {
    walkingPath.clear();
    walkingStepLeft = 0;
    moving = false;
}

void AnimalMove::frameScript() {
    if (animal_.isDied()) return;
    moving = AnConst::isMoving(animal_.Action());
    if (isIdle()) return moving ? rest() : void();
    AnKind::Kind kind = animal_.data().kind;
    bool endsBlow = kind != AnKind::PLAYER && kind != AnKind::USER;  // players have ended theirs before they run
    if (!moving && endsBlow && AnConst::isAttack(animal_.Action())) return;
    moving = true;
    if (!walkingStepLeft) nextStep();
    walk();
}

void AnimalMove::rest() {
    if (animal_.data().kind == AnKind::USER && CacheTimer::time - endTime_ < patience) return;
    moving = false;
    animal_.moveOver();
}

void AnimalMove::setMoveaction() {
    animal_.setAction(AnConst::RUN);
    walkSpeedRatio_ = animal_.walkSpeedRatio();
}

void AnimalMove::nextStep() {
    setMoveaction();
    Cell from = animal_.pathPosition, next = walkingPath.front();
    walkingPath.erase(walkingPath.begin());
    int cells = MapUtil::getPathDistance(from, next);
    if (cells > 1) animal_.setPathPosition(next);
    walkingStepStart_ = {animal_.x(), animal_.y()};
    walkingStepTarget_ = MapUtil::getRealPosition(next);
    if (cells != 1) return;
    animal_.CurrDir(MapUtil::getDirection(from, next));
    speedTime_ = walkingStepLeft = stepTime(walkingStepTarget_);
    animal_.enterCell(next);
    animal_.onTargetMoved.send("step of a leader", animal_.key.id);
}

// Milliseconds. Less than a whole step takes less time.
int AnimalMove::stepTime(MapPoint to) const {
    int speed = animal_.anData().spd;
    if (speed <= 0) return 0;
    double share = distance(walkingStepStart_, to) / MapUtil::walkStepDistance(animal_.Dir());
    int time = toInt(MoveSpeed * 1000 * share / speed / walkSpeedRatio_);
    return std::max(0, animal_.anData().self ? time : time - lastWalkTimeOff_);
}

void AnimalMove::walk() {
    walkingStepLeft = std::max(0, walkingStepLeft - static_cast<int>(TimerManager::timeDelay));
    if (!walkingStepLeft) {
        endTime_ = CacheTimer::time;
        animal_.setPlace(walkingStepTarget_);
        if (!walkingPath.empty()) nextStep();
        return;
    }
    double share = 1 - static_cast<double>(walkingStepLeft) / speedTime_;
    auto between = [&](double from, double to) { return std::trunc(from + (to - from) * share); };
    animal_.setPlace(
        {between(walkingStepStart_.x, walkingStepTarget_.x), between(walkingStepStart_.y, walkingStepTarget_.y)});
}

void AnimalMove::flyto(Cell cell, bool isCharge, int direction) {
    MapPoint from{animal_.x(), animal_.y()}, to = MapUtil::getRealPosition(cell);
    int cells = MapUtil::getPathDistance(animal_.pathPosition, cell);
    if (cells > longestMove || cells <= 0) cells = 3;
    if (isCharge) {
        animal_.setAction(AnConst::RUN);
        animal_.CurrDir(cell == animal_.pathPosition ? direction : MapUtil::getDirByPixel(from, to));
    } else {
        animal_.CurrDir(MapUtil::getDirByPixel(to, from));
    }
    flybu_ = framesPerCell * cells;
    flybuStep_ = {(to.x - from.x) / flybu_, (to.y - from.y) / flybu_};
    walkingStepTarget_ = to;
}

void AnimalMove::flyframeScript() {
    animal_.setPlace({animal_.x() + flybuStep_.x, animal_.y() + flybuStep_.y});
    if (--flybu_ % 3 == 0) animal_.onTargetMoved.send("flight of a leader", animal_.key.id);
    if (flybu_ <= 0) animal_.flyOver(walkingStepTarget_);
}
