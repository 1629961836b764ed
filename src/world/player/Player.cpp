#include "world/player/Player.h"

#include "base/lists.h"
#include "config/Config.h"
#include "engine/core/Engine3D.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/GameStatic.h"
#include "gamedata/UserData.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/room.h"
#include "world/events.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/events.h"
#include "world/player/Fight.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/KeyboardControl.h"
#include "world/player/PlayerRoute.h"
#include "world/replication/PlayerControl.h"

namespace {

constexpr int searchToBlocked = 5000;  // the limit of the search if the goal itself is blocked, see Player::Search
constexpr int resumeDelay = 600;       // milliseconds until he walks on after the server has moved him
constexpr int soundPause = 260;        // milliseconds between the sounds of two steps

// Returns the record of the player himself, as a pointer that doesn't own it: the session does.
std::shared_ptr<UsData> ownRecord() { return {std::shared_ptr<void>(), &myself()}; }

}  // namespace

void takeOver() {
    bool isAlwaysAutomatic = MapUtil::getScene().i("change");
    if (Config::isJingJianBan && fight().isHook() && !isAlwaysAutomatic) fight().stophook();
}

Player::Player() : User(ownRecord()) {
    doLoop(soundPause, &Player::runSound);
    sceneLeft().add(then([this] { areas_.clear(); }));
}

bool Player::isAtRest() const {
    return !isDied() && !isMoving() && !fight().isFighting() && !fight().isHook() && !fight().gathers();
}

bool Player::canMove() const {
    bool isHeld = stop || stopAction || myself().stalling;
    return session<MapData>().sceneReady && !isDied() && !isHeld && !fight().isFighting();
}

// Finds a path to the cell and begins to walk. `search` limits how long the path is looked for.
void Player::moveTo(Cell goal, Search search) {
    if (!canMove()) return;
    fight().cancelAttack();
    auto& map = session<MapData>();
    int limit = search;
    if (search != ByKey && !map.isWalk(goal)) limit = searchToBlocked;
    std::vector<Cell> path = map.findPath(walkEnding(), goal, limit);
    bool canGetNearer = path.size() > 1;  // the first cell is the one on which he stands
    if (!canGetNearer) {
        if (isNearEnough()) arrived();
        return;
    }
    pendingPath_.assign(path.begin() + 1, path.end());
    animalMove.moving = true;
    mountForWalk();
    bool isLongWay = search == Far && pendingPath_.size() > 2;
    if (isLongWay) session<PlayerRoute>().onAutoing(true);  // shows the banner for it
    SendEvent(Events::playerstartmove, std::vector<Cell>(pendingPath_.begin(), pendingPath_.end()));
}

// Whether the player can carry out his errand although he can't get any nearer to the goal. He can talk to an NPC over
// a barrier, and a place that another character occupies counts as reached.
bool Player::isNearEnough() const {
    bool isToTalk = errand_ == ACTION_VIEW || errand_ == ACTION_MEET;
    bool isToPlace = std::get_if<Cell>(&target_) && errand_ != ACTION_KILL;
    return isToTalk || isToPlace;
}

// Mounts, if the player has a mount and has chosen in the settings to use it for walks.
void Player::mountForWalk() const {
    bool hasMount = session<GameStatic>().mcid, isRiding = myself().mountsid;
    bool wantsToRide = FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZuoJi];
    if (hasMount && !isRiding && wantsToRide && !anData().fighting) SendEvent(Events::s_addmounts);
}

// Decides whether a tap on the map is for a thing or for the ground, or is ignored. `isRepeated` means that it
// continues a quick series of taps.
void Player::playerGo(MapPoint point, bool isRightClick, bool isRepeated) {
    // When the player taps a thing several times, the map may have moved in between, so that the next tap hits the
    // ground beside the thing. As long as the player is busy with the thing, such taps are ignored.
    if (!isRepeated || isRightClick) hasTappedThing_ = false;
    bool isTalking = session<ThingSprite>().getThing(met_);
    bool isBusy = goal() || isTalking || fight().gathers() || fight().isHook();
    if (hasTappedThing_ && isBusy) return;
    if (fight().isHook()) return fight().clickStop();
    if (session<PlayerRoute>().warnsFirst()) return;  // the first tap on a longer way only shows a warning
    // A click with the right button always means the ground, also where a thing stands.
    bool isForThing = !isRightClick && session<ThingSprite>().onMouseDown(point);
    if (isForThing) {
        // In a series that began on the ground, a later tap can hit a thing by chance, so that doesn't count.
        if (!isRepeated) hasTappedThing_ = true;
        return;
    }
    if (hasTappedThing_ && fight().isFighting()) return;  // he still attacks the tapped thing
    hasTappedThing_ = false;
    tapGround(point, isRightClick);
}

// Walks to the tapped place, or attacks it if Shift is held. During an attack the player walks there afterwards.
void Player::tapGround(MapPoint point, bool isRightClick) {
    Cell goal = MapUtil::getPosition(point);
    if (!isRightClick && session<KeyboardControl>().isHeld(Key::Shift)) return strikeAt(goal);
    if (fight().isFighting()) {
        stand();
        return fight().nextAttobj(goal);
    }
    clearAllMove();
    session<PlayerRoute>().dropLegs();
    fight().leavePeaceful();
    moveTo(goal, ByTap);
    bool staysHere = goal == pathPosition && pendingPath_.empty() && animalMove.isIdle();
    if (staysHere) cheakToExit();  // he may stand in an exit that has refused him before
    MapPoint middle = MapUtil::getRealPosition(goal);
    constexpr const char* mark = "djdm";  // an effect that marks the tapped place
    EffectUtil::addEffect(BasicEngine3D::current->eff3d0, mark, middle.x, -2 * middle.y);
}

void Player::strikeAt(Cell goal) {
    if (fight().isFighting()) return;
    stand();
    fight().sendAttack(goal);
}

// Walks so many steps in this direction, because a key or the joystick is held. Everything that the player was doing
// ends. If the way is blocked, he only turns.
void Player::moveBydir(int direction, int steps) {
    session<MapSprite>().mousePoint.reset();
    cancelRoute();
    clearAllMove();
    fight().stophook();
    fight().leavePeaceful();
    if (fight().isFighting()) return fight().cancelAttack();
    Cell from = walkEnding(), step = MapUtil::STEPS[direction];
    Cell goal{from.x + steps * step.x, from.y + steps * step.y};
    if (session<MapData>().isWalk(goal)) moveTo(goal, ByKey);
    else if (canMove()) Dir(direction);
}

// Begins the next step in the frame after the last one has ended, so that the player doesn't stop in between.
void Player::subFrameScript() {
    bool isThrownOffPath = anData().isfly && !pendingPath_.empty();  // by a charge or a push
    if (isThrownOffPath) {
        cancelRoute();
        session<PlayerRoute>().resumeIn(resumeDelay);
    }
    bool isHeld = stop || stopAction || fight().isFighting();
    if (!isHeld && session<MapData>().sceneReady && animalMove.isIdle()) step();
}

// Makes the next step of the path, or does what the player came for if he is near enough.
void Player::step() {
    if (goal() && canReach(pathPosition)) return arrived();
    bool hasNewTarget = animalMove.moving && session<PlayerRoute>().autoExe();  // what he looks for has come into view
    if (hasNewTarget) return;
    if (pendingPath_.empty()) {
        if (!animalMove.moving) return;  // he stands still, and has nothing to do
        endPath();
        if (pendingPath_.empty()) return arrived();
    }
    Cell next = pendingPath_.front();
    pendingPath_.pop_front();
    session<PlayerControl>().playerGO(next);
    addWalkSteps({&next, 1});
}

// Called after the last step of the path. If the player stands in an exit, he leaves the scene. Otherwise the keyboard
// or the joystick sets the next step right now if a direction is still held, so that the player doesn't stop.
void Player::endPath() {
    animalMove.moving = false;
    bool leavesScene = !goal() && cheakToExit();
    if (leavesScene) return;
    for (auto makeStep : Steering::all())
        if (makeStep()) return;
}

// Called when the path has ended. The player carries out his errand, also if he couldn't get nearer to the target.
void Player::arrived() {
    animalMove.moving = false;
    session<PlayerRoute>().arrived();
    if (!goal()) return missed();
    if (errand_ == ACTION_Hook || errand_ == ACTION_ENDHOOK) {
        cancelAllPath();
        return fight().startHook();  // last, because it may let him walk on at once
    }
    onReachTarget();
    cancelAllPath();
    cheakToExit();
}

// Called when the path has ended, but the target has disappeared or there was none. If the player wanted to gather from
// a plant, `produce` is called all the same: it tells him that the plant has gone, and looks for the next one.
void Player::missed() {
    auto* goneThing = std::get_if<ThingKey>(&target_);
    int64_t plant = goneThing && errand_ == ACTION_PRODUCE ? goneThing->id : 0;
    forgetTarget();
    SendEvent(Events::player_cancemove);
    if (plant) fight().produce(plant);
}

void Player::addWalkSteps(std::span<const Cell> cells) {
    if (session<MapData>().sceneReady) User::addWalkSteps(cells);
}

void Player::stand() {
    fight().cancelAttack();
    cancelAllPath();
    clearAllMove();
}

void Player::halt() {
    fight().stophook();
    stand();
}

// Forgets what the player is going to do and where the game leads him, but goes on along the current path.
void Player::clearAllMove() {
    forgetTarget();
    session<PlayerRoute>().forget();
    session<PlayerRoute>().isDartMove = false;
}

void Player::cancelAllPath() {
    fight().clearTarget();
    cancelRoute();
    animalMove.walkingPath.clear();
    animalMove.moving = false;
}

// Gives up the current path and the target.
void Player::cancelRoute() {
    pendingPath_.clear();
    forgetTarget();
    session<PlayerRoute>().dropLegs();
    SendEvent(Events::player_cancemove);
}

// Puts the player on another cell of the same scene, with an effect and a sound. After a moment he walks on to where
// the game was leading him.
void Player::goPosauto(Cell cell) {
    fight().stophook();
    cancelAllPath();
    fight().restState();  // otherwise the end of his last attack would forget where the game leads him
    if (!session<MapData>().grid().contains(cell)) return;
    goPos(cell);
    body->addeffect(EffectUtil::getEffect("FS_shunxiyidong2"));
    NewSoundControl::getInstance().playAudio("chuansong");
    session<MapSprite>().mapMove.adjust({x(), y()});
    SendEvent(Events::playersendmaxmap);
    session<PlayerRoute>().resumeIn(resumeDelay);
}

void Player::runSound() {
    if (!animalMove.moving) return;
    NewSoundControl::getInstance().playAudio("run" + std::to_string(runsoundtype_));
    runsoundtype_ = runsoundtype_ == 1 ? 2 : 1;
}
