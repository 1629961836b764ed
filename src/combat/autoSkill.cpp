// Functions of FightControl that use the skills which a class repeats automatically, and pick up the items on the
// role's cell.
#include "base/lists.h"
#include "combat/FightControl.h"
#include "combat/Gathering.h"
#include "combat/HookDataControl.h"
#include "combat/SkillStore.h"
#include "combat/SkillUtil.h"
#include "combat/StateMap.h"
#include "config/ServerConfig.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"
#include "world/player/ThingPickControl.h"

namespace {

constexpr int32_t defended = 9;    // the state that the Taoist's defence skill gives
constexpr double tryPause = 1000;  // milliseconds between two tries to use a skill
constexpr int castTime = 600;      // milliseconds until a spell has begun

bool hasSummonedPet() {
    return any(ThingUtil::getThingsByKind(AnKind::PET), [](const Thing* thing) {
        auto* pet = static_cast<const Pet*>(thing);
        return pet->isOwn() && pet->petData().PetType == PetData::Type_zhaohuan;
    });
}

// True if the player is already in a state that the skill gives.
bool hasBuffOf(int32_t id) {
    auto skill = session<SkillStore>().getSkillvo(id);
    if (!skill) return false;
    auto& states = session<StateMap>();
    return any(skill->bufid.items(), [&](const Value& state) {
        return states.own().contains(state.i()) || states.hasState(myself().id, state.i());
    });
}

}  // namespace

// Returns what the role is doing or is about to do, so that it can go on with that after an automatic skill. Empty when
// the role stands still, and during the automatic fight, which chooses its next action itself.
std::optional<FightControl::Nextattobj> FightControl::currentAction() const {
    if (isHook()) return {};
    if (next) return next;
    bool waitsToAttack = !std::holds_alternative<std::monostate>(target_);
    if (!waitsToAttack && !avatar().isMoving()) return {};
    auto [target, errand] = waitsToAttack ? std::pair(target_, Player::ACTION_KILL) : avatar().wish();
    bool isSkill = errand == Player::ACTION_KILL && currSkill_ && !has(SkillConst::FunBasearr, currSkill_->id);
    return Nextattobj{target, errand, isSkill ? currSkill_->id : 0};
}

// True if the role can use a skill automatically now.
bool FightControl::mayCastByItself() const {
    auto player = session<ThingSprite>().player();
    if (!player || ServerConfig::serverErr || !session<MapData>().sceneReady) return false;
    bool isHindered = player->isDied() || player->stop || avatar().stopAction || isAtWork || myself().mountsid > 0;
    if (isHindered) return false;
    if (session<Gathering>().isOn() || session<HookDataControl>().isPicking()) return false;
    // Mages and Taoists must finish the present blow and any skill that the player has ordered.
    if (myself().faction != SkillUtil::Warrior) {
        if (isFighting()) return false;
        auto action = currentAction();
        bool hasOrderedSkill = action && action->skillid;
        if (hasOrderedSkill && !avatar().isMoving()) return false;
    }
    return CacheTimer::time - lastAutoTime_ >= tryPause;
}

// Uses a skill if the player has allowed its automatic use, and if he hasn't its buff yet. Then the role goes on with
// what it did before. Returns false if the skill wasn't used.
bool FightControl::castByItself(int32_t skill, How how) {
    int32_t id = session<SkillStore>().haveSkillMax(skill);
    bool isAllowed = session<HookDataControl>().isChosen(id);
    if (!isAllowed || canuseSkill(id) != usable || hasBuffOf(id)) return false;
    bool interrupts = !has(SkillConst::BUFFAttack, id);  // charging the blade interrupts nothing
    std::optional<Nextattobj> interrupted;
    if (interrupts) interrupted = currentAction();
    if (how == OnTarget) target_ = avatar().key;  // the target of such a skill is the role itself
    useSkill(id, how);
    if (!interrupted) return true;
    auto& route = session<PlayerRoute>();
    if (route.isGoing()) route.goOnIn(castTime);  // the role is led somewhere, and walks on after the spell
    else next = interrupted;
    return true;
}

bool FightControl::autoSkill() {
    if (!mayCastByItself()) return false;
    lastAutoTime_ = CacheTimer::time;
    switch (myself().faction) {
        case SkillUtil::Warrior: return !stateId && castByItself(SkillConst::LIEHUO);
        case SkillUtil::Mage: return castByItself(SkillConst::MOFADUN);
        default: return castTaoistSkill();
    }
}

// A Taoist summons his pet, defends himself, and strengthens himself during a fight. In the zombies' siege
// (Map_SangShi) he only defends himself.
bool FightControl::castTaoistSkill() {
    bool isSiege = MapUtil::here() == Map_SangShi;
    if (!isSiege && !hasSummonedPet() && castByItself(SkillConst::ZHAOHUANXIAO)) return true;
    bool isDefended = session<StateMap>().hasState(myself().id, defended);
    bool hasCast = !isDefended && castByItself(SkillConst::FANGYU, OnTarget);
    // During a blow the defence skill waits in `next`, so another skill can still be used. Otherwise it would replace
    // the defence skill.
    if (hasCast && !isFighting()) return true;
    bool isInFight = session<HookDataControl>().hooking || myself().fighting;
    return !isSiege && isInFight && castByItself(SkillConst::WUJI);
}

// Asks the server for an item that lies on the role's cell.
void FightControl::pickThing() {
    auto player = session<ThingSprite>().player();
    if (!player || session<HookDataControl>().hooking || player->animalMove.moving) return;
    for (Thing* item : ThingUtil::getThingsByKind(AnKind::TOOL)) {
        bool mayPick = item->pathPosition == player->pathPosition && ThingPickControl::canPick(item->data());
        // Asks the server for only one item at a time, because it may refuse a player who takes many items at once.
        if (mayPick && session<ThingPickControl>().ask(item->key.id)) return;
    }
}
