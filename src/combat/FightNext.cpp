// How FightControl chooses the target of a skill, and what the role does when a blow has ended.
#include "combat/attackRules.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/SkillStore.h"
#include "combat/SkillUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"

// Returns the player, monster or cell that a skill is used on; empty when there is none.
FightControl::Target FightControl::getAttacktarget(int32_t id) {
    auto skill = session<SkillStore>().getSkillvo(id);
    if (!skill) return {};
    int32_t type = SkillUtil::getType(id);
    if (type == SkillUtil::aSelf) return avatar().key;
    if (SkillConst::isSecretOrPlain(id, SkillConst::ChongZhuang)) return avatar().pathPosition;
    auto& config = session<FightConfig>();
    if (type == SkillUtil::aGain) {
        Thing* selected = config.selected();
        return canAttack(selected, id) ? selected->key : avatar().key;
    }
    if (User* locked = config.getLockUser()) {
        if (canAttack(locked, id)) return locked->key;
        AlertCode(whyNot(*locked));
        return {};
    }
    if (skill->isnear()) return avatar().pathPosition;
    if (tappedCell_) return *tappedCell_;
    if (Animal* foe = config.foe()) return foe->key;
    if (!isOrderedByHand_ && skill->multi()) return avatar().pathPosition;
    Animal* best = FightConfig::getMonster();
    return best ? Target(best->key) : Target();
}

void FightControl::nextAttobj(Target target, Errand errand) { next = {target, errand}; }

int32_t FightControl::takeNextSkill() {
    int32_t skill = next ? next->skillid : 0;
    next.reset();
    return skill;
}

// Begins the action that the player has ordered during the last blow. Returns false if there is none, or if its target
// is gone.
bool FightControl::exeNext() {
    if (!next) return false;
    Nextattobj action = *std::exchange(next, {});
    auto* cell = std::get_if<Cell>(&action.target);
    if (cell && !action.skillid) {
        avatar().moveTo(*cell, Player::ByTap);
        return true;
    }
    auto* key = std::get_if<ThingKey>(&action.target);
    Thing* thing = key ? session<ThingSprite>().getThing(*key) : nullptr;
    auto* animal = dynamic_cast<Animal*>(thing);
    bool needsNoApproach = !animal || animal == &avatar();
    if (action.skillid && needsNoApproach) {
        useSkill(action.skillid);
        return true;
    }
    bool isDead = animal && animal->isDied() && action.actiontype != Player::ACTION_PRODUCE;  // corpses are dug up
    if (!thing || isDead) return false;
    if (action.skillid) setCurrSkill(action.skillid);
    avatar().moveToObject(*key, action.actiontype);
    auto& hook = session<HookDataControl>();
    if (hook.hooking) hook.target = key->id;
    return true;
}

void FightControl::attover() {
    auto& hook = session<HookDataControl>();
    if (hook.hooking) return hook.attover();
    if (session<PlayerRoute>().hasSetOut()) {
        restSkill();
        return cancelAttack();
    }
    if (!exeNext()) goOnAfterBlow();
}

// The player has given no other order during the blow. If he has attacked a monster, the automatic fight begins. If he
// robs a cart, he attacks the cart again. While he escorts his own cart he does neither, except in dungeons.
void FightControl::goOnAfterBlow() {
    Animal* target = targetAnimal();
    bool isEscorting = session<PlayerRoute>().isDartMove;
    bool isRobbing = target && target->data().kind == AnKind::DART;
    bool isMonster = target && target->data().kind == AnKind::MONSTER;
    bool isEnemy = (isRobbing || isMonster) && (target->isDied() || canAttack(target));
    bool isFree = !isEscorting || MapUtil::isDuplicate();
    bool goesOn = isEnemy && currSkill_ && isFree;
    if (!isEscorting) avatar().stand();
    restSkill();
    cancelAttack();
    if (goesOn && !isRobbing && !MapUtil::isAi1V1()) {
        session<HookDataControl>().startHook();
    } else if (goesOn && !target->isDied()) {
        nextAttobj(target->key, Player::ACTION_KILL);
        bool hasCast = autoSkill();
        if (!hasCast) exeNext();
    } else {
        avatar().cheakToExit();
    }
}

bool FightControl::select(ThingKey target) {
    auto& config = session<FightConfig>();
    if (target.type != AnKind::T_THING || config.selectID() == target.id) return false;
    config.selectID(target.id);
    return true;
}

void FightControl::leavePeaceful() {
    session<HookDataControl>().clearAutoPick();
    auto& config = session<FightConfig>();
    Thing* selected = config.selected();
    if (selected && ThingUtil::isPeaceful(*selected)) config.selectID(0);
}

int FightControl::restAfterBlow() const { return SkillUtil::getYingZhi(lastSentSkill_, myself().faction); }

bool FightControl::isHook() const { return session<HookDataControl>().hooking; }
void FightControl::startHook() { session<HookDataControl>().startHook(); }
void FightControl::stophook() { session<HookDataControl>().stophook(); }
void FightControl::clickStop() { session<HookDataControl>().clickStop(); }
void FightControl::clearTarget() { session<HookDataControl>().target = 0; }
void FightControl::hunt(int32_t cid) { session<HookDataControl>().mountsCid = cid; }
bool FightControl::gather(int32_t cid) { return session<HookDataControl>().gather(cid); }
Animal* FightControl::prey(int32_t cid) const { return FightConfig::getMonster(cid); }

// The automatic fight is ended before the player walks away. Up to level 72 his role also picks up the loot around it
// first.
bool FightControl::finishFirst() {
    constexpr int32_t lastLevelOfBeginners = 72;
    bool isBeginner = myself().lvl <= lastLevelOfBeginners;
    bool picksUpFirst = !isHook() && isBeginner && session<HookDataControl>().nextDrop();
    if (!isHook() && !picksUpFirst) return false;
    session<HookDataControl>().stopAndauto();
    session<HookDataControl>().startHook();
    return true;
}

void FightControl::chooseTarget(ThingKey target) {
    session<HookDataControl>().target = target.id;
    if (auto* animal = dynamic_cast<Animal*>(session<ThingSprite>().getThing(target)))
        session<HookDataControl>().setMuitskill(*animal);
}
