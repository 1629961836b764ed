#include "combat/HookDataControl.h"

#include "base/lists.h"
#include "base/random.h"
#include "combat/attackRules.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/Gathering.h"
#include "gamedata/Battlefield.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/events.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/PlayerRoute.h"
#include "world/player/ThingPickControl.h"
#include "world/replication/MapControl.h"
#include "world/replication/updates.h"

namespace {

constexpr int stepTime = 50;        // milliseconds between two steps of the automatic fight
constexpr int pauseAfterPick = 4;   // steps
constexpr int pauseAfterBlow = 50;  // milliseconds
constexpr int32_t nothingToPick = 11202, tapAgain = 100811;

// Returns true for the bosses and monsters that are never attacked automatically.
bool isNeverHunted(int32_t cid) {
    constexpr int32_t onlyByHand = 2;
    return AnKind::isBoss3(cid) || table("robot")[cid].i("type") == onlyByHand;
}

// The nearest monster that can be attacked, also outside the view. The role walks there until it sees the monster.
Thing* nearestMonster() {
    auto monsters = ThingUtil::getThingsByKind(AnKind::MONSTER);
    drop(monsters, [](const Thing* monster) {
        return isNeverHunted(monster->data().cid) || !canAttack(monster, SkillConst::BASIC_SKILL) || isAsleep(*monster);
    });
    auto distance = [](const Thing* monster) {
        return MapUtil::getPathDistance(avatar().pathPosition, monster->pathPosition);
    };
    auto nearest = std::ranges::min_element(monsters, {}, distance);
    return nearest == monsters.end() ? nullptr : *nearest;
}

// A random cell, at most eight cells away in each direction.
Cell nearby(Cell own) {
    constexpr float farthest = 8;
    auto drawNear = [](int position) {
        float distance = chance() * farthest;
        bool goesUp = chance() > .5f;
        return std::max(0, static_cast<int>(static_cast<float>(position) + (goesUp ? distance : -distance)));
    };
    return {drawNear(own.x), drawNear(own.y)};
}

}  // namespace

// Begins the automatic fight.
void HookDataControl::startHook() {
    if (hooking) return;
    if (!endsSoon_) session<PlayerRoute>().forget();  // the player wants to stay in this scene
    clearAutoPick();
    monsterHomes_.clear();
    for (const Value::Field& monster : MapUtil::getScene()["monster"].fields()) {
        if (isNeverHunted(monster.key.i())) continue;
        monsterHomes_.push_back({monster.value.i("posX"), monster.value.i("posY")});
    }
    hooking = true;
    SendEvent(Events::hookstatechange, true);
    doLoop(stepTime, &HookDataControl::onHooking);
    onHooking();
}

// Ends the automatic fight, and forgets which kind of monster was hunted.
void HookDataControl::stophook() {
    mountsCid = 0;
    stopsAtNextTap_ = false;
    clearAutoPick();
    // Forgets what the role did before it began to dig, unless it is still digging. Otherwise it would return to that
    // later, after the player has sent it to the same corpse or ore again.
    if (!session<ThingSprite>().player() || !isDigging()) dig_ = {};
    if (!hooking) return;
    hooking = false;
    clearTimer(&HookDataControl::onHooking);
    hasGoal_ = endsSoon_ = false;
    target = 0;
    session<PlayerRoute>().remember({}, Player::ACTION_AUTO);
    session<FightControl>().cancelAttack();
    SendEvent(Events::hookstatechange, false);
}

void HookDataControl::breakOff() {
    if (hooking || isDigging()) {
        int32_t hunted = hooking ? mountsCid : dig_.hunted;
        *brokenOff_ = {hunted, endsSoon_ || dig_.goesTo};
    }
    stophook();
}

// Continues the automatic fight that breakOff() has stopped. If it was about to end, it is only continued while the
// player is still led somewhere.
bool HookDataControl::goOn() {
    if (avatar().isDied()) return false;
    auto before = std::exchange(*brokenOff_, {});
    if (!before) return false;
    if (before->endsSoon && !session<PlayerRoute>().isGoing()) return false;
    mountsCid = before->hunted;
    stopAndauto(before->endsSoon);
    startHook();
    return true;
}

void HookDataControl::clickStop() {
    if (stopsAtNextTap_) return avatar().halt();
    stopsAtNextTap_ = true;
    alertLanguage(tapAgain);
    constexpr int timeForSecondTap = 3000;
    doOnce(timeForSecondTap, [this] { stopsAtNextTap_ = false; });
}

Animal* HookDataControl::getTarget() const { return target ? ThingUtil::getAnimalById(target) : nullptr; }

// Runs one step of the automatic fight. Each step does the first possible one of these actions: pick up an item,
// continue the present fight, dig up a corpse, attack the next target, walk on.
void HookDataControl::onHooking() {
    Player& player = avatar();
    auto& fight = session<FightControl>();
    if (pickPause_) --pickPause_;
    if (player.isDied() || player.stop || session<Gathering>().isOn()) return;
    selectAnimers();  // a selected player comes before all monsters
    Animal* foe = getTarget();
    bool isFighting = foe && !foe->isDied();
    if (!isFighting && goToDrop()) return;
    if (player.stopAction || player.isMoving()) return;
    if (endsSoon_) {
        stophook();
        return session<PlayerRoute>().resume();
    }
    if (fight.autoSkill()) return;
    if (!fight.canAttTime(pauseAfterBlow) || fight.isFighting()) return;  // the last blow hasn't ended
    if (keepTarget() || goToDrop() || pickPause_) return;
    // After a kill the player has some time to tap the button that digs up the corpse.
    bool waitsForDig = !session<FightConfig>().isStruck() && mayDig();
    if (!waitsForDig) seekTarget();
}

// Attacks the best target in view. If there is none, the role walks on to look for monsters.
void HookDataControl::seekTarget() {
    bool hasFoundTarget = attranmomAnim();
    if (hasFoundTarget || hasGoal_) return;
    hasGoal_ = true;
    avatar().cancelAllPath();
    moveToNextPoint();
}

Thing* HookDataControl::nextDrop() const {
    bool mayPick = myself().hp > 0 && MapUtil::here() != Map_SangShi;
    return mayPick ? session<ThingPickControl>().getPickdata() : nullptr;
}

// Walks to the next item, or picks it up if the role stands on it. Returns false when there is nothing to pick up.
bool HookDataControl::goToDrop() {
    Thing* item = nextDrop();
    if (!item) return false;
    Player& player = avatar();
    if (item->pathPosition == player.pathPosition) {
        pickUp(*item);
        return true;
    }
    bool isOnItsWay = player.isMoving() && player.wish().second == Player::ACTION_PICK;
    if (isOnItsWay) return true;
    bool canWalk = !player.stop && !player.stopAction && !session<FightControl>().isFighting();
    Attempt attempt{canWalk ? item->key.id : 0, player.pathPosition};
    bool hasNotMoved = attempt == lastAttempt_;
    lastAttempt_ = attempt;
    if (canWalk && hasNotMoved) {  // no way leads to this item, so the next one is tried
        session<ThingPickControl>().giveUp(item->key.id);
        return goToDrop();
    }
    player.moveToObject(item->key, Player::ACTION_PICK);
    return true;
}

// Picks up an item on the role's cell. A role that stands still waits a moment after the last item, because a server
// may refuse a player who takes many items at once.
void HookDataControl::pickUp(Thing& item) {
    bool mustWait = pickPause_ && !avatar().isMoving();
    if (mustWait) return;
    pickPause_ = pauseAfterPick;
    session<ThingPickControl>().pick(item.data());
}

bool HookDataControl::gather(int32_t plant) {
    bool isPossible = plant ? ItemConst::isProduce(plant) : MapUtil::iswakuang();
    const Thing* found = isPossible ? ThingUtil::getProBase(plant) : nullptr;
    if (!found) return false;
    session<PlayerRoute>().forget();  // the role has arrived where it was led
    avatar().moveToObject(found->key, Player::ACTION_PRODUCE);
    dig_ = {found->key.id, plant};
    return true;
}

void HookDataControl::digUp(int64_t corpse) {
    auto& route = session<PlayerRoute>();
    bool goesOn = hooking || autoPicking_ || route.isGoing();
    dig_ = {goesOn ? corpse : 0, mountsCid, autoPicking_ || endsSoon_, route.goal()};
    route.forget();  // otherwise the role would leave after its next skill
}

// The role has finished with an ore, plant or corpse, and goes on with what it did before.
void HookDataControl::gathered(int64_t thing, bool hasIt) {
    if (!thing || dig_.thing != thing) return;
    Dig before = std::exchange(dig_, {});
    auto& route = session<PlayerRoute>();
    bool hasWhatItSought = hasIt && before.hunted;
    if (route.hasSetOut() || hasWhatItSought) return;
    if (before.goesTo) return route.exeAutoMove(*before.goesTo, {}, true);
    mountsCid = before.hunted;
    if (before.onlyPicks) stopAndauto();
    startHook();
}

bool HookDataControl::isDigging() const {
    if (!dig_.thing) return false;
    auto [goal, errand] = avatar().wish();
    const auto* goalKey = std::get_if<ThingKey>(&goal);
    bool isOnItsWay = goalKey && goalKey->id == dig_.thing;
    return isOnItsWay || session<Gathering>().id == dig_.thing;
}

// Continues the present fight, or begins the action that the player has ordered meanwhile. Returns false when there is
// neither.
bool HookDataControl::keepTarget() {
    auto& fight = session<FightControl>();
    if (fight.exeNext()) return true;
    Animal* foe = getTarget();
    if (!foe || foe->isDied()) {
        if (target) {  // it has died or has gone away since the last step
            fight.restBaseSkill();
            fight.cancelAttack();
        }
        attover();
        return false;
    }
    setMuitskill(*foe);  // selects the best skill
    avatar().moveToObject(foe->key, Player::ACTION_KILL);
    return true;
}

bool HookDataControl::selectAnimers() {
    auto& config = session<FightConfig>();
    User* user = config.getLockUser();
    if (!user) user = config.getSelectUser();
    if (!user) user = config.rival();
    if (MapUtil::here() == Map_SangShi || !user || !canAttack(user)) return false;
    target = user->key.id;
    return true;
}

// Returns the selected target or the last monster if it can be attacked, otherwise the best monster in view. While one
// kind of monster is hunted, the other kinds are left alone. Null when there is no target.
Animal* HookDataControl::chooseTarget() {
    auto& config = session<FightConfig>();
    Thing* lastMonster = config.lastAttackID ? ThingUtil::getThingById(config.lastAttackID) : nullptr;
    for (Thing* candidate : {config.selected(), lastMonster})
        if (canAttack(candidate, SkillConst::BASIC_SKILL) && !isNeverHunted(candidate->data().cid))
            return static_cast<Animal*>(candidate);
    config.lastAttackID = 0;
    Animal* prey = mountsCid ? FightConfig::getMonster(mountsCid) : nullptr;
    bool isDivineDomain = MapUtil::here() / 100 == MAP_SHENWEI / 100;
    bool isGuardDead = shenweiBoss && isDivineDomain;
    if (!prey && isGuardDead) mountsCid = 0;  // ends the hunt
    if (prey || seeksPrey()) return prey;
    return FightConfig::getMonster();
}

// Lets the role attack the best target with a skill. If `skill` is 0 the best skill is chosen, and plants and ore come
// before monsters. Returns false when there is no target.
bool HookDataControl::attranmomAnim(int32_t skill) {
    if (!skill && gather(mountsCid)) return true;
    Animal* foe = chooseTarget();
    if (!foe) {
        if (!avatar().isMoving()) hasGoal_ = false;
        return false;
    }
    if (isNeverHunted(foe->data().cid) || (skill && !canAttack(foe, skill))) return false;
    if (skill) session<FightControl>().setCurrSkill(skill);
    else setMuitskill(*foe);  // selects the best skill
    target = foe->key.id;
    hasGoal_ = true;
    avatar().moveToObject(foe->key, Player::ACTION_KILL);
    return true;
}

// Returns the cell where the role looks for monsters next: at an elite monster, at the nearest monster outside the
// view, or at a random place.
Cell HookDataControl::getNearindex() {
    constexpr int32_t templeOfElites = 1;  // a kind of scene
    if (MapUtil::isShowJinYing() == templeOfElites)
        if (auto elite = getThingVo(MapUtil::here(), livingElite())) return *elite->cell;
    Thing* monster = nearestMonster();
    Attempt attempt{monster ? monster->key.id : 0, avatar().pathPosition};
    // If the role still stands where it stood at the last attempt, no way leads to the monster.
    if (monster && lastAttempt_ != attempt) {
        lastAttempt_ = attempt;
        return monster->pathPosition;
    }
    missingPrey_ = 0;  // the hunted monster may have appeared again when the role arrives
    return randomPlace();
}

// Returns a random cell to which the role walks to look for monsters. In dungeons, in the tower and in scenes with
// bosses it is one of the cells where monsters live. In other scenes it is any cell near the role.
Cell HookDataControl::randomPlace() const {
    constexpr int32_t dungeon = 2;  // a kind of scene
    bool usesHomes = MapUtil::getScenceType() == dungeon || MapUtil::isTower() || MapUtil::isBossScene();
    if (!usesHomes || monsterHomes_.empty()) return nearby(avatar().pathPosition);
    auto index = static_cast<size_t>(chance() * static_cast<float>(monsterHomes_.size()));
    return monsterHomes_[std::min(index, monsterHomes_.size() - 1)];
}

// Lets the role walk on to look for monsters. Before a battle begins it stays where it is, so that it doesn't miss the
// first blows. It also waits until the server has sent the monsters around it.
void HookDataControl::moveToNextPoint() {
    if (isToBegin() || session<Battlefield>().isEarly() || !session<MapControl>().isTold()) return;
    if (seeksPrey()) return goToPrey();
    if (!FuzhuDatacontrol::isAutoFindBoss()) return;
    Cell place = getNearindex();
    avatar().moveTo(place == avatar().pathPosition ? nearby(place) : place);
}

// Walks to where the hunted monster lives. If the role is already there and the monster isn't, other monsters are
// attacked meanwhile. If the monster is there but can't be attacked, the player is told why, and the automatic fight
// ends.
void HookDataControl::goToPrey() {
    auto home = RouteTarget{.scene = MapUtil::here(), .thing = mountsCid}.route();
    if (home && FuzhuDatacontrol::isAutoFindBoss()) avatar().moveTo(*home->cell);
    if (avatar().isMoving()) return;
    missingPrey_ = mountsCid;  // allows other monsters
    auto monsters = ThingUtil::getThingsByKind(AnKind::MONSTER);
    auto found = std::ranges::find_if(monsters, [this](const Thing* foe) { return foe->data().cid == mountsCid; });
    if (found == monsters.end()) return;
    auto* prey = static_cast<Animal*>(*found);
    if (prey->isDied() || canAttack(prey)) return;
    AlertCode(whyNot(*prey));
    stophook();
}

void HookDataControl::startPick() {
    if (hooking) return stophook();
    lastAttempt_ = {};
    session<ThingPickControl>().tryAll();
    if (!pickAll()) alertLanguage(nothingToPick);
}

bool HookDataControl::pickAll() {
    clearAutoPick();
    autoPicking_ = !hooking && goToDrop();
    if (autoPicking_) doLoop(stepTime, &HookDataControl::pickStep);
    return autoPicking_;
}

void HookDataControl::pickStep() {
    if (pickPause_) --pickPause_;
    if (!goToDrop()) clearAutoPick();
}

void HookDataControl::clearAutoPick() {
    if (!autoPicking_) return;
    autoPicking_ = false;
    clearTimer(&HookDataControl::pickStep);
}

// A boss that was hunted is dead, so the hunt ends. Common monsters are hunted on, because there are others of their
// kind.
static const OnFight bossFallen(1, [](Animal& animal, int64_t, int64_t hp) {
    auto& hook = session<HookDataControl>();
    int32_t cid = animal.data().cid;
    if (hp <= 0 && AnKind::isBoss(cid) && cid == hook.mountsCid) hook.mountsCid = 0;
});
