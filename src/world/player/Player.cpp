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

constexpr int toBlocked = 5000;  // neighbours that a search may look at when nobody can stand at its goal
constexpr int resumeDelay = 600;
constexpr int soundPause = 260;  // milliseconds between two steps that one hears

// It is the player's record itself, which lives as long as the session.
std::shared_ptr<UsData> ownRecord() { return {std::shared_ptr<void>(), &myself()}; }

}  // namespace

void takeOver() {
    if (Config::isJingJianBan && fight().isHook() && !MapUtil::getScene().i("change")) fight().stophook();
}

Player::Player() : User(ownRecord()) {
    doLoop(soundPause, &Player::runSound);
    sceneLeft().add(then([this] { areas_.clear(); }));
}

bool Player::isAtRest() const {
    return !isDied() && !isMoving() && !fight().isFighting() && !fight().isHook() && !fight().gathers();
}

bool Player::canMove() const {
    return session<MapData>().sceneReady && !isDied() && !stop && !stopAction && !myself().stalling &&
           !fight().isFighting();
}

void Player::moveTo(Cell goal, Search search) {
    if (!canMove()) return;
    fight().cancelAttack();
    auto& map = session<MapData>();
    bool isShort = search == ByKey || map.isWalk(goal);
    std::vector<Cell> path = map.findPath(walkEnding(), goal, isShort ? search : toBlocked);
    bool isThere = errand_ == ACTION_VIEW || errand_ == ACTION_MEET ||       // over a barrier, if he is near enough
                   (std::get_if<Cell>(&target_) && errand_ != ACTION_KILL);  // where somebody else stands
    if (path.size() < 2) return isThere ? arrived() : void();
    pendingPath_.assign(path.begin() + 1, path.end());
    animalMove.moving = true;
    if (session<GameStatic>().mcid && !myself().mountsid && FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZuoJi] &&
        !anData().fighting)
        SendEvent(Events::s_addmounts);
    if (search == Far && pendingPath_.size() > 2) session<PlayerRoute>().onAutoing(true);
    SendEvent(Events::playerstartmove, std::vector<Cell>(pendingPath_.begin(), pendingPath_.end()));
}

// The right button only walks, also to where somebody stands.
void Player::playerGo(MapPoint finger, bool right, bool again) {
    // Who taps on and on at somebody still means him: the scene moves on below his finger.
    hasTappedThing_ &= again && !right;
    bool isServed = session<ThingSprite>().getThing(met_);  // who has much to say needs a moment
    if (hasTappedThing_ && (goal() || isServed || fight().gathers() || fight().isHook())) return;
    if (fight().isHook()) return fight().clickStop();
    if (session<PlayerRoute>().warnsFirst()) return;
    // Who taps on and on to run meets others below his finger, and runs on.
    if (!right && session<ThingSprite>().onMouseDown(finger)) {
        hasTappedThing_ |= !again;
        return;
    }
    if (hasTappedThing_ && fight().isFighting()) return;
    hasTappedThing_ = false;
    Cell goal = MapUtil::getPosition(finger);
    if (!right && session<KeyboardControl>().isHeld(Key::Shift)) return strikeAt(goal);
    if (fight().isFighting()) {
        stand();
        return fight().nextAttobj(goal);
    }
    clearAllMove();
    session<PlayerRoute>().dropLegs();
    fight().leavePeaceful();
    moveTo(goal, ByTap);
    if (goal == pathPosition && pendingPath_.empty() && animalMove.isIdle()) cheakToExit();  // it was refused before
    MapPoint middle = MapUtil::getRealPosition(goal);
    EffectUtil::addEffect(BasicEngine3D::current->eff3d0, "djdm", middle.x, -2 * middle.y);
}

// From where he stands.
void Player::strikeAt(Cell goal) {
    if (fight().isFighting()) return;
    stand();
    fight().sendAttack(goal);
}

void Player::moveBydir(int direction, int steps) {
    session<MapSprite>().mousePoint.reset();
    cancelRoute();
    clearAllMove();
    fight().stophook();
    fight().leavePeaceful();
    if (fight().isFighting()) return fight().cancelAttack();
    Cell from = walkEnding(), step = MapUtil::STEPS[direction], goal{from.x + steps * step.x, from.y + steps * step.y};
    if (session<MapData>().isWalk(goal)) moveTo(goal, ByKey);
    else if (canMove()) Dir(direction);
}

// The first step of what is left is asked for in the frame after the last one ended, so nobody sees it stop.
void Player::subFrameScript() {
    if (anData().isfly && !pendingPath_.empty())  // his way doesn't begin where he lands
    {
        cancelRoute();
        session<PlayerRoute>().resumeIn(resumeDelay);
    }
    if (!stop && !stopAction && !fight().isFighting() && session<MapData>().sceneReady && animalMove.isIdle()) step();
}

void Player::step() {
    if (goal() && canReach(pathPosition)) return arrived();
    if (animalMove.moving && session<PlayerRoute>().autoExe()) return;
    if (pendingPath_.empty() && std::exchange(animalMove.moving, false)) {
        // Who holds a key runs on without a moment's rest, unless he stands in a way out.
        if (goal() || !cheakToExit()) any(Steering::all(), [](auto makesStep) { return makesStep(); });
        if (pendingPath_.empty()) return arrived();
    }
    if (pendingPath_.empty()) return;
    Cell next = pendingPath_.front();
    pendingPath_.pop_front();
    session<PlayerControl>().playerGO(next);
    addWalkSteps({&next, 1});
}

// Who was going to somebody acts also when he got no nearer.
void Player::arrived() {
    animalMove.moving = false;
    session<PlayerRoute>().arrived();
    if (!goal()) return missed();
    if (errand_ == ACTION_Hook || errand_ == ACTION_ENDHOOK) {
        cancelAllPath();
        return fight().startHook();  // which may lead him on at once
    }
    onReachTarget();
    cancelAllPath();
    cheakToExit();
}

// Whoever wanted to dig there is told, and goes on.
void Player::missed() {
    auto* gone = std::get_if<ThingKey>(&target_);
    int64_t dug = gone && errand_ == ACTION_PRODUCE ? gone->id : 0;
    forgetTarget();
    SendEvent(Events::player_cancemove);
    if (dug) fight().produce(dug);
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

// Forgets what it was going for, but not the way there.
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

void Player::cancelRoute() {
    pendingPath_.clear();
    forgetTarget();
    session<PlayerRoute>().dropLegs();
    SendEvent(Events::player_cancemove);
}

// The server is always right, also where somebody else seems to stand.
void Player::goPosauto(Cell cell) {
    fight().stophook();
    cancelAllPath();
    fight().restState();  // the end of his last blow would forget where he is going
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
    runsoundtype_ = 3 - runsoundtype_;
}
