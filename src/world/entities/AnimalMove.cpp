#include "world/entities/AnimalMove.h"

#include "animations/AnConst.h"
#include "base/clock.h"
#include "base/number.h"
#include "base/timers.h"
#include "world/entities/Animal.h"
#include "world/map/MapUtil.h"

namespace {

constexpr double MoveSpeed = 66;   // a step takes so many seconds divided by the character's speed
constexpr size_t mostCells = 3;    // a character that is more cells behind the server jumps to the end of its path
constexpr int framesPerCell = 4;   // how long a charge or a push takes for each cell
constexpr int farthestFlight = 9;  // the longest charge or push, in cells
// The server sends the next step of another player when the last one ends. For these milliseconds the player goes on
// running on the spot, so that he doesn't stop between two steps.
constexpr double waitForNextStep = 100;

double distance(MapPoint a, MapPoint b) { return std::hypot(a.x - b.x, a.y - b.y); }

}  // namespace

void AnimalMove::addWalkSteps(std::span<const Cell> cells) {
    if (cells.empty()) return;
    timeToCatchUp_ = moving ? walkingStepLeft / static_cast<int>(cells.size()) : 0;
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

// Moves the character on along its path, or lets it stand still at the end.
void AnimalMove::frameScript() {
    if (animal_.isDied()) return;
    moving = AnConst::isMoving(animal_.Action());  // another action may have begun
    if (isIdle()) {
        if (moving) rest();
        return;
    }
    // Monsters and pets finish the animation of an attack before they walk on. Players start to run at once.
    AnKind::Kind kind = animal_.data().kind;
    bool isPlayer = kind == AnKind::PLAYER || kind == AnKind::USER;
    if (!moving && !isPlayer && AnConst::isAttack(animal_.Action())) return;
    moving = true;
    if (!walkingStepLeft) nextStep();
    walk();
}

void AnimalMove::rest() {
    if (animal_.data().kind == AnKind::USER && CacheTimer::time - endTime_ < waitForNextStep) return;
    moving = false;
    animal_.moveOver();
}

void AnimalMove::setMoveaction() {
    animal_.setAction(AnConst::RUN);
    walkSpeedRatio_ = animal_.walkSpeedRatio();
}

// Begins the step to the next cell of the path.
void AnimalMove::nextStep() {
    setMoveaction();
    Cell from = animal_.pathPosition, next = walkingPath.front();
    walkingPath.erase(walkingPath.begin());
    int distance = MapUtil::getPathDistance(from, next);
    if (distance > 1) animal_.setPathPosition(next);  // not a neighbour: the character jumps there
    walkingStepStart_ = {animal_.x(), animal_.y()};
    walkingStepTarget_ = MapUtil::getRealPosition(next);
    bool isThere = distance != 1;  // after the jump, or because it stood on this cell already
    if (isThere) return;
    animal_.CurrDir(MapUtil::getDirection(from, next));
    stepTime_ = timeFor(walkingStepTarget_);
    walkingStepLeft = stepTime_;
    animal_.enterCell(next);
    animal_.onTargetMoved.send("step of a leader", animal_.key.id);
}

// The milliseconds that a step takes. A character that doesn't start in the middle of its cell has a shorter or longer
// way.
int AnimalMove::timeFor(MapPoint to) const {
    int speed = animal_.anData().spd;
    if (speed <= 0) return 0;
    double steps = distance(walkingStepStart_, to) / MapUtil::walkStepDistance(animal_.Dir());
    int time = toInt(MoveSpeed * 1000 * steps / speed / walkSpeedRatio_);
    return std::max(0, animal_.anData().self ? time : time - timeToCatchUp_);
}

// Moves the character on within the current step.
void AnimalMove::walk() {
    walkingStepLeft = std::max(0, walkingStepLeft - static_cast<int>(TimerManager::timeDelay));
    if (!walkingStepLeft) {
        endTime_ = CacheTimer::time;
        animal_.setPlace(walkingStepTarget_);
        if (!walkingPath.empty()) nextStep();
        return;
    }
    double progress = 1 - static_cast<double>(walkingStepLeft) / stepTime_;  // from 0 to 1
    auto between = [&](double from, double to) { return std::trunc(from + (to - from) * progress); };
    animal_.setPlace(
        {between(walkingStepStart_.x, walkingStepTarget_.x), between(walkingStepStart_.y, walkingStepTarget_.y)});
}

// Starts a charge or a push to the cell. flyframeScript then moves the character, in four frames for each cell. In a
// charge he looks ahead, and when he is pushed he looks back.
void AnimalMove::flyto(Cell cell, bool isCharge, int direction) {
    MapPoint from{animal_.x(), animal_.y()}, to = MapUtil::getRealPosition(cell);
    int cells = MapUtil::getPathDistance(animal_.pathPosition, cell);
    constexpr int usualFlight = 3;  // very long ways, and the way to its own cell, take as long as three cells
    if (cells > farthestFlight || cells <= 0) cells = usualFlight;
    if (isCharge) {
        animal_.setAction(AnConst::RUN);
        animal_.CurrDir(cell == animal_.pathPosition ? direction : MapUtil::getDirByPixel(from, to));
    } else {
        animal_.CurrDir(MapUtil::getDirByPixel(to, from));
    }
    flightFramesLeft_ = framesPerCell * cells;
    flightStep_ = {(to.x - from.x) / flightFramesLeft_, (to.y - from.y) / flightFramesLeft_};
    walkingStepTarget_ = to;
}

void AnimalMove::flyframeScript() {
    constexpr int framesPerReport = 3;  // followers hear of the movement in every third frame
    animal_.setPlace({animal_.x() + flightStep_.x, animal_.y() + flightStep_.y});
    --flightFramesLeft_;
    if (flightFramesLeft_ % framesPerReport == 0) animal_.onTargetMoved.send("flight of a leader", animal_.key.id);
    if (flightFramesLeft_ <= 0) animal_.flyOver(walkingStepTarget_);
}
