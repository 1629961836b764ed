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

constexpr int32_t untouchable = 11;  // a kind of boss that players can't attack

// Returns the distance in cells from which the errand can be carried out.
int reachOf(Player::Errand errand) {
    switch (errand) {
        case Player::ACTION_VIEW:
        case Player::ACTION_MEET:
        case Player::ACTION_FOLLOW: return 2;  // to talk to an NPC, or to follow a cart
        case Player::ACTION_PRODUCE:
        case Player::ACTION_DRAT:
        case Player::ACTION_PICKHERO: return 1;  // to gather from a plant, or to meet a companion
        case Player::ACTION_KILL:
        case Player::ACTION_Hook: return fight().getDistance();  // the range of the skill
        default: return 0;                                       // he has to stand on the cell itself
    }
}

bool isCorpse(const Thing& thing) {
    auto* animal = dynamic_cast<const Animal*>(&thing);
    return animal && animal->isDied();
}

// Whether a pet or a cart belongs to the player.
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
    Hooks::checkNpc(static_cast<int32_t>(npc.data().id));  // opens the NPC's window
}

// Returns the action that the player's character carries out when the player taps this thing. Empty if the character
// does nothing.
std::optional<Player::Errand> errandFor(const Thing& thing) {
    const Value& row = table("robot")[thing.data().cid];
    bool canBeSearched = isCorpse(thing) && row.b("isdead");
    bool canBeAttacked = !isCorpse(thing) && row.i("boss") != untouchable;
    switch (thing.data().kind) {
        case AnKind::MONSTER:
            if (canBeSearched) return Player::ACTION_PRODUCE;
            return canBeAttacked ? std::optional(Player::ACTION_KILL) : std::nullopt;
        case AnKind::PET: return isOwn(thing.data()) ? std::nullopt : std::optional(Player::ACTION_KILL);
        case AnKind::DART: return isOwn(thing.data()) ? Player::ACTION_FOLLOW : Player::ACTION_KILL;  // a cart
        case AnKind::USER: return Player::ACTION_KILL;
        case AnKind::NPC: return Player::ACTION_VIEW;         // talks to him
        case AnKind::PRODUCE: return Player::ACTION_PRODUCE;  // gathers from the plant
        case AnKind::TOOL: return Player::ACTION_PICK;
        case AnKind::C_MONSTER: return Player::ACTION_PICKHERO;  // meets the companion
        default: return {};
    }
}

const OfferAs reached("PlayerClick.reachNpc", [](const AnData* npc) {
    const Thing* thing = npc && npc->kind == AnKind::NPC ? ThingUtil::getThingById(npc->id) : nullptr;
    if (thing) talkTo(*thing);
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

// Walks to a thing or a cell and carries out the errand there. If the player is near enough already, he does it at
// once.
void Player::goTo(Target target, Errand errand) {
    pendingPath_.clear();
    forgetTarget();
    target_ = target;
    errand_ = errand;
    Thing* thing = targetThing();
    if (thing != this) leaveTurn(then(&Player::meet));  // he doesn't wait any more to talk to the last NPC
    distance_ = reachOf(errand);
    auto place = goal();
    if (!place) return;  // the thing has gone
    if (thing) prepareFor(*thing);
    if (errand == ACTION_PRODUCE) fight().stophook();
    if (canReach(pathPosition)) {
        if (animalMove.isIdle()) arrived();  // otherwise `step` calls it when the current step has ended
        return;
    }
    moveTo(*place, errand == ACTION_KILL ? ToAttack : Far);
    auto* character = dynamic_cast<Animal*>(thing);
    bool canWalkAway = character && character != this, isFollowed = errand == ACTION_KILL || errand == ACTION_FOLLOW;
    if (canWalkAway && isFollowed) follow(*character);
}

// Selects the thing to which the player goes. A monster or a plant is also stored, so that he can return to it after an
// interruption.
void Player::prepareFor(const Thing& thing) {
    auto& route = session<PlayerRoute>();
    bool isWorthReturning = thing.data().kind == AnKind::MONSTER || errand_ == ACTION_PRODUCE;
    if (isWorthReturning && !route.isGoing()) route.remember(thing.key, errand_);
    if (thing.data().kind != AnKind::PET) fight().select(thing.key);
}

// Listens to the movements of the target, so that the player can change his path.
void Player::follow(Animal& leader) {
    leader.onTargetMoved.add(then(&Player::targetMoved));
    leader.onTargetDead.add(then(&Player::forgetTarget));
    leader.onTargetGone.add(then(&Player::cancelRoute));
}

// The thing to which the player is going. Null if he is going to a cell, or if the thing has gone.
Thing* Player::targetThing() const {
    auto* key = std::get_if<ThingKey>(&target_);
    return key ? session<ThingSprite>().getThing(*key) : nullptr;
}

// The cell to which the player is going. Empty if he has no target, or if it has gone.
std::optional<Cell> Player::goal() const {
    if (auto* cell = std::get_if<Cell>(&target_)) return *cell;
    const Thing* thing = targetThing();
    return thing ? std::optional(thing->pathPosition) : std::nullopt;
}

std::pair<Player::Target, Player::Errand> Player::wish() const {
    if (goal()) return {target_, errand_};
    return {pendingPath_.empty() ? pathPosition : pendingPath_.back(), ACTION_AUTO};
}

// Whether the player could carry out his errand from this cell.
bool Player::canReach(Cell from) const {
    bool isNear = MapUtil::canReach(from, *goal(), distance_);
    return isNear && (errand_ != ACTION_KILL || fight().canHit(from, *goal()));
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

// Called when the player has reached his target. Attacks it, gathers from it, picks it up or talks to it, as his errand
// says. For the other errands he only turns to it.
void Player::onReachTarget() {
    Thing* thing = targetThing();
    if (errand_ == ACTION_KILL) return fight().sendAttack(target_);
    if (!thing) return;  // the target is a cell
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

// Talks to the NPC to whom the game has led the player, as soon as no window is open. If he has walked away by then,
// nothing happens. While he is talking to another NPC he needn't wait.
void Player::meet() {
    const Thing* npc = session<ThingSprite>().getThing(met_);
    if (!npc || !isBeside(*npc, pathPosition)) return;
    bool isTalking = UIopenManager::isOpen("npc") || UIopenManager::isOpen("renwu");
    bool mayTalkNow = isTalking || takeTurn(Turn::Story, then(&Player::meet));  // otherwise `meet` is called later
    if (mayTalkNow) talkTo(*npc);
}

// Called when the player taps a thing. The first tap on a monster or another player only selects it, and the second one
// attacks it. With all other things the player deals at once.
void Player::clickThing(Thing& thing) {
    bool gathersFromIt = fight().gathers() && fight().gathers() == thing.data().id;
    if (stop || gathersFromIt) return;
    met_ = {};
    clearAllMove();
    fight().stophook();
    fight().restSkill();
    AnKind::Kind kind = thing.data().kind;
    bool isFirstTap = fight().select(thing.key), isOpponent = kind == AnKind::MONSTER || kind == AnKind::USER;
    if (isFirstTap && isOpponent) return;
    bool isComrade = MapUtil::isKuaFu() && session<WarVar>().isOfTeam(thing);
    if (isComrade) return;
    bool hasStall = kind == AnKind::USER && static_cast<const UsData&>(thing.data()).stalling;
    if (hasStall) return openStall(thing.data());
    if (auto errand = errandFor(thing)) moveToObject(thing.key, *errand);
}
