// Whom a skill goes for, and what the player does when a blow has ended.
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

FightControl::Target FightControl::getAttacktarget(int32_t id) {
    auto skill = session<SkillStore>().getSkillvo(id);
    if (!skill) return {};
    int32_t type = SkillUtil::getType(id);
    if (type == SkillUtil::aSelf) return avatar().key;
    if (SkillConst::isSecretOrPlain(id, SkillConst::ChongZhuang)) return avatar().pathPosition;  // it begins here
    auto& config = session<FightConfig>();
    Thing* chosen = config.selected();
    if (type == SkillUtil::aGain) return canAttack(chosen, id) ? chosen->key : avatar().key;
    if (User* locked = config.getLockUser()) {
        if (canAttack(locked, id)) return locked->key;
        AlertCode(whyNot(*locked));
        return {};
    }
    if (skill->isnear()) return avatar().pathPosition;
    if (clickPoint_) return *clickPoint_;
    if (Animal* foe = config.foe()) return foe->key;
    if (isautoSkill_ && skill->multi()) return avatar().pathPosition;
    Animal* best = FightConfig::getMonster();
    return best ? Target(best->key) : Target();
}

void FightControl::nextAttobj(Target target, Errand errand) { next = {target, errand}; }

int32_t FightControl::takeNextSkill() {
    int32_t skill = next ? next->skillid : 0;
    next.reset();
    return skill;
}

bool FightControl::exeNext() {
    if (!next) return false;
    Nextattobj wanted = *std::exchange(next, {});
    if (auto* cell = std::get_if<Cell>(&wanted.target); cell && !wanted.skillid) {
        avatar().moveTo(*cell, Player::ByTap);
        return true;
    }
    auto* key = std::get_if<ThingKey>(&wanted.target);
    Thing* thing = key ? session<ThingSprite>().getThing(*key) : nullptr;
    auto* animal = dynamic_cast<Animal*>(thing);
    if (wanted.skillid && (!animal || animal == &avatar())) {
        useSkill(wanted.skillid);
        return true;
    }
    bool isGone = !thing || (animal && animal->isDied() && wanted.actiontype != Player::ACTION_PRODUCE);
    if (isGone) return false;
    if (wanted.skillid) setCurrSkill(wanted.skillid);
    avatar().moveToObject(*key, wanted.actiontype);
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
    if (exeNext()) return;
    // Who has struck a monster that he may strike goes on by himself, but not while his cart drives away. Who robs one
    // wants nobody else.
    Animal* foe = targetAnimal();
    bool isEscorting = session<PlayerRoute>().isDartMove, robs = foe && foe->data().kind == AnKind::DART;
    bool isFoe = foe && (robs || foe->data().kind == AnKind::MONSTER) && (foe->isDied() || canAttack(foe));
    bool goesOn = isFoe && currSkill_ && (!isEscorting || MapUtil::isDuplicate());
    if (!isEscorting) avatar().stand();
    restSkill();
    cancelAttack();
    if (goesOn && !robs && !MapUtil::isAi1V1()) hook.startHook();
    else if (goesOn && !foe->isDied()) {
        nextAttobj(foe->key, Player::ACTION_KILL);
        autoSkill() || exeNext();
    } else avatar().cheakToExit();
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
    if (Thing* chosen = config.selected(); chosen && ThingUtil::isPeaceful(*chosen)) config.selectID(0);
}

int FightControl::restAfterBlow() const { return SkillUtil::getYingZhi(lastID_, myself().faction); }

bool FightControl::isHook() const { return session<HookDataControl>().hooking; }
void FightControl::startHook() { session<HookDataControl>().startHook(); }
void FightControl::stophook() { session<HookDataControl>().stophook(); }
void FightControl::clickStop() { session<HookDataControl>().clickStop(); }
void FightControl::clearTarget() { session<HookDataControl>().target = 0; }
void FightControl::hunt(int32_t cid) { session<HookDataControl>().mountsCid = cid; }
bool FightControl::gather(int32_t cid) { return session<HookDataControl>().gather(cid); }
Animal* FightControl::prey(int32_t cid) const { return FightConfig::getMonster(cid); }

// Who is young also takes along what lies about before he goes.
bool FightControl::finishFirst() {
    constexpr int32_t young = 72;
    bool leavesLoot = !isHook() && myself().lvl <= young && session<HookDataControl>().nextDrop();
    if (!isHook() && !leavesLoot) return false;
    session<HookDataControl>().stopAndauto();
    session<HookDataControl>().startHook();
    return true;
}

void FightControl::chooseTarget(ThingKey target) {
    session<HookDataControl>().target = target.id;
    if (auto* animal = dynamic_cast<Animal*>(session<ThingSprite>().getThing(target)))
        session<HookDataControl>().setMuitskill(*animal);
}
