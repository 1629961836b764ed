#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/hooks.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "world/entities/AnimalSonudControl.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/PlayerRoute.h"
#include "world/player/ThingPickControl.h"
#include "world/WarVar.h"

namespace {

constexpr int32_t untouchable = 11;  // a kind of boss

// Cells from which it can be done.
int reachOf(Player::Errand errand) {
    switch (errand) {
        case Player::ACTION_VIEW:
        case Player::ACTION_MEET:
        case Player::ACTION_FOLLOW: return 2;
        case Player::ACTION_PRODUCE:
        case Player::ACTION_DRAT:
        case Player::ACTION_PICKHERO: return 1;
        case Player::ACTION_KILL:
        case Player::ACTION_Hook: return fight().getDistance();
        default: return 0;
    }
}

bool isCorpse(const Thing& thing) {
    auto* animal = dynamic_cast<const Animal*>(&thing);
    return animal && animal->isDied();
}

bool isOwn(const ThingData& data) {
    int64_t me = myself().id;
    return data.kind == AnKind::PET ? static_cast<const PetData&>(data).ownerId == me
                                    : static_cast<const DartData&>(data).ownerId == me;
}

bool isBeside(const Thing& npc, Cell cell) {
    constexpr int toTalk = 3;
    return MapUtil::canReach(cell, npc.pathPosition, toTalk);
}

void talkTo(const Thing& npc) {
    AnimalSonudControl::play(npc.data().cid);
    Hooks::checkNpc(static_cast<int32_t>(npc.data().id));
}

const OfferAs reached("PlayerClick.reachNpc", [](const AnData* npc) {
    const Thing* there = npc && npc->kind == AnKind::NPC ? ThingUtil::getThingById(npc->id) : nullptr;
    if (there) talkTo(*there);
});

void openStall(const ThingData& seller) {
    const std::string& name = static_cast<const UsData&>(seller).stallName;
    UIopenManager::Open({.type = "baitan", .tag = std::pair(seller.id, name)});
}

}  // namespace

void Player::moveToObject(Target target, Errand errand) {
    fight().cancelAttack();
    cancelRoute();
    if (auto* key = std::get_if<ThingKey>(&target); key && fight().isFighting())
        return fight().nextAttobj(*key, errand);
    goTo(target, errand);
}

void Player::goTo(Target target, Errand errand) {
    pendingPath_.clear();
    forgetTarget();
    target_ = target;
    errand_ = errand;
    if (targetThing() != this) leaveTurn(then(&Player::meet));  // a spell on himself leads nowhere else
    distance_ = reachOf(errand);
    auto place = goal();
    if (!place) return;
    Thing* thing = targetThing();
    auto* leader = dynamic_cast<Animal*>(thing);
    auto& route = session<PlayerRoute>();
    bool comesBack = thing && (thing->data().kind == AnKind::MONSTER || errand == ACTION_PRODUCE);
    if (comesBack && !route.isGoing()) route.remember(thing->key, errand);
    if (thing && thing->data().kind != AnKind::PET) fight().select(thing->key);
    if (errand == ACTION_PRODUCE) fight().stophook();
    if (canReach(pathPosition)) {  // also when he is still on his way to that cell
        if (animalMove.isIdle()) arrived();
        return;
    }
    moveTo(*place, errand == ACTION_KILL ? ToAttack : Far);
    if (leader && leader != this && (errand == ACTION_KILL || errand == ACTION_FOLLOW)) {
        leader->onTargetMoved.add(then(&Player::targetMoved));
        leader->onTargetDead.add(then(&Player::forgetTarget));
        leader->onTargetGone.add(then(&Player::cancelRoute));
    }
}

Thing* Player::targetThing() const {
    auto* key = std::get_if<ThingKey>(&target_);
    return key ? session<ThingSprite>().getThing(*key) : nullptr;
}

std::optional<Cell> Player::goal() const {
    if (auto* cell = std::get_if<Cell>(&target_)) return *cell;
    const Thing* thing = targetThing();
    return thing ? std::optional(thing->pathPosition) : std::nullopt;
}

std::pair<Player::Target, Player::Errand> Player::wish() const {
    if (goal()) return {target_, errand_};
    return {pendingPath_.empty() ? pathPosition : pendingPath_.back(), ACTION_AUTO};
}

bool Player::canReach(Cell from) const {
    return MapUtil::canReach(from, *goal(), distance_) && (errand_ != ACTION_KILL || fight().canHit(from, *goal()));
}

void Player::forgetTarget() {
    if (auto* leader = dynamic_cast<Animal*>(targetThing())) {
        leader->onTargetMoved.remove(then(&Player::targetMoved));
        leader->onTargetDead.remove(then(&Player::forgetTarget));
        leader->onTargetGone.remove(then(&Player::cancelRoute));
    }
    target_ = {};
    errand_ = ACTION_AUTO;
}

void Player::targetMoved(int64_t id) {
    if (!fight().isFighting() && !fight().isHook()) moveToObject(ThingKey{AnKind::T_THING, id}, errand_);
}

void Player::onReachTarget() {
    Thing* thing = targetThing();
    if (errand_ == ACTION_KILL) return fight().sendAttack(target_);
    if (!thing) return;
    if (errand_ == ACTION_PRODUCE) {
        if (canReach(pathPosition)) fight().produce(thing->data().id);
        return;
    }
    if (errand_ == ACTION_PICK && thing->pathPosition == pathPosition)
        return session<ThingPickControl>().pick(thing->data());
    if (errand_ == ACTION_VIEW && isBeside(*thing, pathPosition)) {
        met_ = thing->key;
        talkTo(*thing);
    }
    if (errand_ == ACTION_MEET) {
        met_ = thing->key;
        meet();
    }
    if (thing->pathPosition != pathPosition) Dir(MapUtil::getDirection(pathPosition, thing->pathPosition));
}

// What comes of his being led waits its turn. Whoever has gone on by then wants something else. Who asks for
// an NPC while one speaks is answered at once: else he'd be served once more when they have done.
void Player::meet() {
    const Thing* npc = session<ThingSprite>().getThing(met_);
    if (!npc || !isBeside(*npc, pathPosition)) return;
    bool isTalking = UIopenManager::isOpen("npc") || UIopenManager::isOpen("renwu");
    if (isTalking || takeTurn(Turn::Story, then(&Player::meet))) talkTo(*npc);
}

// Who can be fought is only marked by the first tap.
void Player::clickThing(Thing& thing) {
    int64_t gathered = fight().gathers();
    if (stop || (gathered && gathered == thing.data().id)) return;
    met_ = {};
    clearAllMove();
    fight().stophook();
    fight().restSkill();
    AnKind::Kind kind = thing.data().kind;
    bool isNew = fight().select(thing.key);
    if (isNew && (kind == AnKind::MONSTER || kind == AnKind::USER)) return;
    if (MapUtil::isKuaFu() && session<WarVar>().isOfTeam(thing)) return;
    if (kind == AnKind::USER && static_cast<const UsData&>(thing.data()).stalling) return openStall(thing.data());
    const Value& row = table("robot")[thing.data().cid];
    switch (kind) {
        case AnKind::MONSTER:
            if (isCorpse(thing)) {  // few hold anything
                if (row.b("isdead")) moveToObject(thing.key, ACTION_PRODUCE);
                return;
            }
            if (row.i("boss") != untouchable) moveToObject(thing.key, ACTION_KILL);
            return;
        case AnKind::PET:
        case AnKind::DART:
            if (!isOwn(thing.data())) return moveToObject(thing.key, ACTION_KILL);
            if (kind == AnKind::DART) moveToObject(thing.key, ACTION_FOLLOW);
            return;
        case AnKind::USER: return moveToObject(thing.key, ACTION_KILL);
        case AnKind::NPC: return moveToObject(thing.key, ACTION_VIEW);
        case AnKind::PRODUCE: return moveToObject(thing.key, ACTION_PRODUCE);
        case AnKind::TOOL: return moveToObject(thing.key, ACTION_PICK);
        case AnKind::C_MONSTER: return moveToObject(thing.key, ACTION_PICKHERO);
        default: return;
    }
}
