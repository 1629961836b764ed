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

// Returns the player, monster or cell that a skill is used on; empty when there is none. A skill that hits around the
// role is used on the role's own cell.
FightControl::Target FightControl::getAttacktarget(int32_t id) {
    auto skill = session<SkillStore>().getSkillvo(id);
    if (!skill) return {};
    int32_t type = SkillUtil::getType(id);
    if (type == SkillUtil::aSelf) return avatar().key;
    bool isCharge = SkillConst::isSecretOrPlain(id, SkillConst::ChongZhuang);
    if (isCharge) return avatar().pathPosition;
    auto& config = session<FightConfig>();
    if (type == SkillUtil::aGain) {  // heals or strengthens the selected player, or else the own role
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
    bool isAutomatic = !isOrderedByHand_;
    if (isAutomatic && skill->multi()) return avatar().pathPosition;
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
    if (cell && !action.skillid) {  // the player has tapped the ground
        avatar().moveTo(*cell, Player::ByTap);
        return true;
    }
    auto* key = std::get_if<ThingKey>(&action.target);
    Thing* thing = key ? session<ThingSprite>().getThing(*key) : nullptr;
    auto* animal = dynamic_cast<Animal*>(thing);
    bool isAimedAtOther = animal && animal != &avatar();
    if (action.skillid && !isAimedAtOther) {  // the role needn't walk up to anybody
        useSkill(action.skillid);
        return true;
    }
    bool digsUpCorpse = action.actiontype == Player::ACTION_PRODUCE;
    bool isDead = animal && animal->isDied() && !digsUpCorpse;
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

// Called when a blow has ended and the player has given no other order. After a blow against a monster the automatic
// fight begins. If the player robs a cart, or fights an opponent whom the server controls, he attacks the same target
// again. While he escorts his own cart he does neither, except in dungeons.
void FightControl::goOnAfterBlow() {
    Animal* target = targetAnimal();
    bool isEscorting = session<PlayerRoute>().isDartMove;
    bool isCart = target && target->data().kind == AnKind::DART;
    bool isMonster = target && target->data().kind == AnKind::MONSTER;
    bool isEnemy = (isCart || isMonster) && (target->isDied() || canAttack(target));
    bool mayGoOn = !isEscorting || MapUtil::isDuplicate();
    bool goesOn = isEnemy && currSkill_ && mayGoOn;
    if (!isEscorting) avatar().stand();
    restSkill();
    cancelAttack();
    bool fightsOnlyTarget = isCart || MapUtil::isAi1V1();
    if (goesOn && !fightsOnlyTarget) session<HookDataControl>().startHook();
    else if (goesOn && !target->isDied()) attackAgain(*target);
    else avatar().cheakToExit();  // leaves the scene if the role stands in an exit
}

// Uses a skill that the class repeats automatically, if one is due, and then attacks the target again.
void FightControl::attackAgain(const Animal& target) {
    nextAttobj(target.key, Player::ACTION_KILL);
    bool hasUsedSkill = autoSkill();
    if (!hasUsedSkill) exeNext();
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

// Called before the player is led to another place. Returns true if the role has to finish something first: the
// automatic fight, or picking up the loot around it. Without an automatic fight only players up to level 72 pick up the
// loot first.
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
