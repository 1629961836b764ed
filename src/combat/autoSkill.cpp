// What a class casts by itself, and picking up what lies under the player's feet.
#include "base/lists.h"
#include "combat/FightControl.h"
#include "combat/Gathering.h"
#include "combat/HookDataControl.h"
#include "combat/SkillStore.h"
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

constexpr int32_t defended = 9;
constexpr double tryPause = 1000;  // milliseconds between two tries
constexpr int castTime = 600;      // until a spell has begun

bool hasCreature() {
    return any(ThingUtil::getThingsByKind(AnKind::PET), [](const Thing* thing) {
        auto* pet = static_cast<const Pet*>(thing);
        return pet->isOwn() && pet->petData().PetType == PetData::Type_zhaohuan;
    });
}

bool hasBuff(int32_t id) {
    auto skill = session<SkillStore>().getSkillvo(id);
    auto& states = session<StateMap>();
    return skill && any(skill->bufid.items(), [&](const Value& state) {
               return states.own().contains(state.i()) || states.hasState(myself().id, state.i());
           });
}

}  // namespace

// What he is about to do, unless he fights by himself.
std::optional<FightControl::Nextattobj> FightControl::intent() const {
    if (isHook()) return {};
    if (next) return next;
    bool waits = !std::holds_alternative<std::monostate>(target_);  // for the end of the last blow
    if (!waits && !avatar().isMoving()) return {};
    auto [goal, errand] = waits ? std::pair(target_, Player::ACTION_KILL) : avatar().wish();
    bool isChosen = errand == Player::ACTION_KILL && currSkill_ && !has(SkillConst::FunBasearr, currSkill_->id);
    return Nextattobj{goal, errand, isChosen ? currSkill_->id : 0};
}

bool FightControl::autoSkill() {
    auto player = session<ThingSprite>().player();
    // What he has chosen himself is cast first.
    auto isStriking = [&] { return isFighting() || (!avatar().isMoving() && intent() && intent()->skillid); };
    bool isBusy = !player || ServerConfig::serverErr || !session<MapData>().sceneReady || player->isDied() ||
                  player->stop || avatar().stopAction || isAtWork || myself().mountsid > 0 ||
                  (myself().faction != 1 && isStriking()) || session<Gathering>().isOn();
    if (isBusy || session<HookDataControl>().isPicking() || CacheTimer::time - lastAutoTime_ < tryPause) return false;
    lastAutoTime_ = CacheTimer::time;

    auto& hook = session<HookDataControl>();
    auto cast = [&](int32_t skill, How how = ByHand) {
        int32_t id = session<SkillStore>().haveSkillMax(skill);
        if (!hook.isChosen(id) || canuseSkill(id) != 1 || hasBuff(id)) return false;
        auto before = has(SkillConst::BUFFAttack, id) ? std::nullopt : intent();
        if (how == OnTarget) target_ = avatar().key;
        useSkill(id, how);
        auto& route = session<PlayerRoute>();
        if (before && route.isGoing()) route.goOnIn(castTime);
        else if (before) next = before;
        return true;
    };
    if (myself().faction == 1) return !stateId && cast(SkillConst::LIEHUO);
    if (myself().faction == 2) return cast(SkillConst::MOFADUN);
    bool isArena = MapUtil::here() == Map_SangShi;
    if (!isArena && !hasCreature() && cast(SkillConst::ZHAOHUANXIAO)) return true;
    bool defends = !session<StateMap>().hasState(myself().id, defended) && cast(SkillConst::FANGYU, OnTarget);
    if (defends && !isFighting()) return true;  // another one would take its place; during the blow it waits
    return !isArena && (hook.hooking || myself().fighting) && cast(SkillConst::WUJI);
}

void FightControl::pickThing() {
    auto player = session<ThingSprite>().player();
    if (!player || session<HookDataControl>().hooking || player->animalMove.moving) return;
    for (Thing* thing : ThingUtil::getThingsByKind(AnKind::TOOL))
        if (thing->pathPosition == player->pathPosition && ThingPickControl::canPick(thing->data()) &&
            session<ThingPickControl>().ask(thing->key.id))
            return;  // the next one waits: a server may refuse who grabs a whole heap
}
