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

constexpr int step = 50, pickPause = 4, restAfterBlow = 50;  // milliseconds, and steps
constexpr int32_t nothingToPick = 11202, tapAgain = 100811;

// Neither is it fought by itself.
bool isLeftAlone(int32_t cid) { return AnKind::isBoss3(cid) || table("robot")[cid].i("type") == 2; }

// The nearest one that he has heard of. He aims only at those that he sees.
Thing* unseenFoe() {
    auto all = ThingUtil::getThingsByKind(AnKind::MONSTER);
    drop(all, [](const Thing* foe) {
        return isLeftAlone(foe->data().cid) || !canAttack(foe, SkillConst::BASIC_SKILL) || isAsleep(*foe);
    });
    auto nearest = std::ranges::min_element(
        all, {}, [](const Thing* foe) { return MapUtil::getPathDistance(avatar().pathPosition, foe->pathPosition); });
    return nearest == all.end() ? nullptr : *nearest;
}

Cell nearby(Cell own) {
    auto away = [](int at) {
        float by = chance() * 8;
        return std::max(0, static_cast<int>(static_cast<float>(at) + (chance() > .5f ? by : -by)));
    };
    return {away(own.x), away(own.y)};
}

}  // namespace

void HookDataControl::startHook() {
    if (hooking) return;
    if (!ends_) session<PlayerRoute>().forget();  // he stays here
    clearAutoPick();
    hookarr_.clear();
    for (const Value::Field& monster : MapUtil::getScene()["monster"].fields())
        if (!isLeftAlone(monster.key.i())) hookarr_.push_back({monster.value.i("posX"), monster.value.i("posY")});
    hooking = true;
    SendEvent(Events::hookstatechange, true);
    doLoop(step, &HookDataControl::onHooking);
    onHooking();
}

void HookDataControl::stophook() {
    mountsCid = 0;
    stoping_ = false;
    clearAutoPick();
    // Where he has stopped digging he may dig by hand, and doesn't fight by himself behind it.
    if (!session<ThingSprite>().player() || !isDigging()) dig_ = {};
    if (!std::exchange(hooking, false)) return;
    clearTimer(&HookDataControl::onHooking);
    follows_ = ends_ = false;
    target = 0;
    session<PlayerRoute>().remember({}, Player::ACTION_AUTO);
    session<FightControl>().cancelAttack();
    SendEvent(Events::hookstatechange, false);
}

void HookDataControl::breakOff() {
    if (hooking || isDigging()) *brokenOff_ = {hooking ? mountsCid : dig_.hunted, ends_ || dig_.ledTo};
    stophook();
}

// Who was only to pick up what lies there goes on as long as he is still led somewhere.
bool HookDataControl::goOn() {
    if (avatar().isDied()) return false;
    auto before = std::exchange(*brokenOff_, {});
    if (!before || (before->ends && !session<PlayerRoute>().isGoing())) return false;
    mountsCid = before->hunted;
    stopAndauto(before->ends);
    startHook();
    return true;
}

void HookDataControl::clickStop() {
    if (stoping_) return avatar().halt();
    stoping_ = true;
    alertLanguage(tapAgain);
    doOnce(3000, [this] { stoping_ = false; });
}

Animal* HookDataControl::getTarget() const { return target ? ThingUtil::getAnimalById(target) : nullptr; }

void HookDataControl::onHooking() {
    Player& player = avatar();
    auto& fight = session<FightControl>();
    if (pause_) --pause_;
    if (player.isDied() || player.stop || session<Gathering>().isOn()) return;
    selectAnimers();
    Animal* foe = getTarget();
    if ((!foe || foe->isDied()) && goToDrop()) return;
    if (player.stopAction || player.isMoving()) return;
    if (ends_) {
        stophook();
        return session<PlayerRoute>().resume();
    }
    if (fight.autoSkill() || !fight.canAttTime(restAfterBlow) || fight.isFighting()) return;
    if (keepTarget() || goToDrop() || pause_) return;
    if (!session<FightConfig>().isStruck() && mayDig()) return;
    if (!attranmomAnim() && !follows_) {
        follows_ = true;
        player.cancelAllPath();
        moveToNextPoint();
    }
}

Thing* HookDataControl::nextDrop() const {
    bool mayPick = myself().hp > 0 && MapUtil::here() != Map_SangShi;
    return mayPick ? session<ThingPickControl>().getPickdata() : nullptr;
}

// True while there is something to be picked up. What lies on his way he takes along.
bool HookDataControl::goToDrop() {
    Thing* drop = nextDrop();
    if (!drop) return false;
    bool isMoving = avatar().isMoving();
    if (drop->pathPosition == avatar().pathPosition) {
        if (pause_ && !isMoving) return true;  // a server may refuse who grabs a whole heap
        pause_ = pickPause;
        session<ThingPickControl>().pick(drop->data());
        return true;
    }
    if (isMoving && avatar().wish().second == Player::ACTION_PICK) return true;
    bool isFree = !avatar().stop && !avatar().stopAction && !session<FightControl>().isFighting();
    Try now{isFree ? drop->key.id : 0, avatar().pathPosition};
    bool isTriedAgain = lastTry_ == now;
    lastTry_ = now;
    if (isTriedAgain && isFree) {  // no way leads there
        session<ThingPickControl>().giveUp(drop->key.id);
        return goToDrop();
    }
    avatar().moveToObject(drop->key, Player::ACTION_PICK);
    return true;
}

bool HookDataControl::gather(int32_t plant) {
    bool digs = plant ? ItemConst::isProduce(plant) : MapUtil::iswakuang();
    const Thing* found = digs ? ThingUtil::getProBase(plant) : nullptr;
    if (!found) return false;
    session<PlayerRoute>().forget();  // he is there
    avatar().moveToObject(found->key, Player::ACTION_PRODUCE);
    dig_ = {found->key.id, plant};
    return true;
}

void HookDataControl::digUp(int64_t corpse) {
    auto& route = session<PlayerRoute>();
    bool goesOn = hooking || autoPicking_ || route.isGoing();
    dig_ = {goesOn ? corpse : 0, mountsCid, autoPicking_ || ends_, route.goal()};
    route.forget();  // else he would go on there behind his next spell
}

void HookDataControl::gathered(int64_t ore, bool hasIt) {
    if (!ore || dig_.thing != ore) return;
    Dig before = std::exchange(dig_, {});
    auto& route = session<PlayerRoute>();
    if (route.hasSetOut() || (hasIt && before.hunted)) return;
    if (before.ledTo) return route.exeAutoMove(*before.ledTo, {}, true);
    mountsCid = before.hunted;
    if (before.onlyPicks) stopAndauto();
    startHook();
}

bool HookDataControl::isDigging() const {
    auto [goal, errand] = avatar().wish();
    const auto* thing = std::get_if<ThingKey>(&goal);
    return dig_.thing && (session<Gathering>().id == dig_.thing || (thing && thing->id == dig_.thing));
}

bool HookDataControl::keepTarget() {
    auto& fight = session<FightControl>();
    if (fight.exeNext()) return true;
    Animal* foe = getTarget();
    if (!foe || foe->isDied()) {
        if (target) {
            fight.restBaseSkill();
            fight.cancelAttack();
        }
        attover();
        return false;
    }
    setMuitskill(*foe);
    avatar().moveToObject(foe->key, Player::ACTION_KILL);
    return true;
}

// A player whom the user has chosen goes before all monsters, and so does his rival in a duel.
bool HookDataControl::selectAnimers() {
    auto& config = session<FightConfig>();
    User* user = config.getLockUser();
    if (!user) user = config.getSelectUser();
    if (!user) user = config.rival();
    if (MapUtil::here() == Map_SangShi || !user || !canAttack(user)) return false;
    target = user->key.id;
    return true;
}

Animal* HookDataControl::chooseTarget() {
    auto& config = session<FightConfig>();
    auto* last = config.lastAttackID ? ThingUtil::getThingById(config.lastAttackID) : nullptr;
    for (Thing* begun : {config.selected(), last})
        if (canAttack(begun, SkillConst::BASIC_SKILL) && !isLeftAlone(begun->data().cid))
            return static_cast<Animal*>(begun);
    config.lastAttackID = 0;
    Animal* prey = mountsCid ? FightConfig::getMonster(mountsCid) : nullptr;
    if (!prey && shenweiBoss && MapUtil::here() / 100 == MAP_SHENWEI / 100) mountsCid = 0;
    return prey || seeksPrey() ? prey : FightConfig::getMonster();
}

bool HookDataControl::attranmomAnim(int32_t skill) {
    if (!skill && gather(mountsCid)) return true;  // before it looks for monsters
    Animal* foe = chooseTarget();
    if (!foe) {
        if (!avatar().isMoving()) follows_ = false;
        return false;
    }
    if (isLeftAlone(foe->data().cid) || (skill && !canAttack(foe, skill))) return false;
    if (skill) session<FightControl>().setCurrSkill(skill);
    else setMuitskill(*foe);
    target = foe->key.id;
    follows_ = true;
    avatar().moveToObject(foe->key, Player::ACTION_KILL);
    return true;
}

// To one that isn't in sight, where the monsters of the scene live, or just around.
Cell HookDataControl::getNearindex() {
    Cell own = avatar().pathPosition;
    constexpr int32_t templeOfElites = 1;
    if (MapUtil::isShowJinYing() == templeOfElites)
        if (auto elite = getThingVo(MapUtil::here(), livingElite())) return *elite->cell;
    Thing* foe = unseenFoe();
    Try now{foe ? foe->key.id : 0, own};
    // If the player still stands where he stood at the last try, no way leads to the foe.
    if (foe && lastTry_ != now) {
        lastTry_ = now;
        return foe->pathPosition;
    }
    absent_ = 0;  // he may be back by then
    bool isWide = MapUtil::getScenceType() == 2 || MapUtil::isTower() || MapUtil::isBossScene();
    if (!isWide || hookarr_.empty()) return nearby(own);
    auto drawn = static_cast<size_t>(chance() * static_cast<float>(hookarr_.size()));
    return hookarr_[std::min(drawn, hookarr_.size() - 1)];
}

// The player stays where he is until the battle begins, or he would miss its first blows, and until the server has told
// him who stands around him.
void HookDataControl::moveToNextPoint() {
    if (isToBegin() || session<Battlefield>().isEarly() || !session<MapControl>().isTold()) return;
    if (seeksPrey()) return goToPrey();
    if (!FuzhuDatacontrol::isAutoFindBoss()) return;
    Cell place = getNearindex();
    avatar().moveTo(place == avatar().pathPosition ? nearby(place) : place);
}

// Whom he hunts isn't there when he gets no nearer to where that one lives, or he may not strike him.
void HookDataControl::goToPrey() {
    auto home = RouteTarget{.scene = MapUtil::here(), .thing = mountsCid}.route();
    if (home && FuzhuDatacontrol::isAutoFindBoss()) avatar().moveTo(*home->cell);
    if (avatar().isMoving()) return;
    absent_ = mountsCid;
    auto all = ThingUtil::getThingsByKind(AnKind::MONSTER);
    auto prey = std::ranges::find_if(all, [this](const Thing* foe) { return foe->data().cid == mountsCid; });
    if (prey == all.end() || static_cast<Animal*>(*prey)->isDied() || canAttack(*prey)) return;
    AlertCode(whyNot(**prey));
    stophook();
}

void HookDataControl::startPick() {
    if (hooking) return stophook();
    lastTry_ = {};
    session<ThingPickControl>().tryAll();
    if (!pickAll()) alertLanguage(nothingToPick);
}

bool HookDataControl::pickAll() {
    clearAutoPick();
    autoPicking_ = !hooking && goToDrop();
    if (autoPicking_) doLoop(step, &HookDataControl::pickStep);
    return autoPicking_;
}

void HookDataControl::pickStep() {
    if (pause_) --pause_;
    if (!goToDrop()) clearAutoPick();
}

void HookDataControl::clearAutoPick() {
    if (std::exchange(autoPicking_, false)) clearTimer(&HookDataControl::pickStep);
}

// Whom it has hunted down is hunted no more; of common monsters there are others.
static const OnFight fallen(1, [](Animal& who, int64_t, int64_t hp) {
    auto& hook = session<HookDataControl>();
    int32_t cid = who.data().cid;
    if (hp <= 0 && AnKind::isBoss(cid) && cid == hook.mountsCid) hook.mountsCid = 0;
});
