#include "combat/StateMap.h"

#include "animations/AnConst.h"
#include "base/FrameTimer.h"
#include "base/lists.h"
#include "base/maps.h"
#include "combat/ComState.h"
#include "combat/events.h"
#include "combat/FightControl.h"
#include "combat/messages.h"
#include "combat/StateEffect.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "script/PackageRule.h"
#include "script/ScriptEvents.h"
#include "world/entities/events.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/replication/events.h"

namespace {

enum State : int32_t {
    TURNED_TO_STONE = 1,
    STUNNED = 2,
    BURNING = 4,
    POISONED = 14,
    OTHER_POISON = 15,
    NEARLY_INVISIBLE = 35,
    FURIOUS = 38,
    FROZEN = 53,
    SLOWED = 62
};
constexpr int expiryPause = 5;  // seconds between two searches for states that have ended
constexpr size_t mostStates = 50;
constexpr double longestRest = 5;  // a state that is removed with less time left, in seconds, has run out

const ScriptRecord carrier({"CHIBAOREN_INFO"}, {"id", "nickname"});
// Functions that a downloaded script can have. The game calls them when a state of the player's role begins and ends.
const PackageRule stateBegins("AnimalScript", "addBuf"), stateEnds("AnimalScript", "delBuf");

// The colours of states. If a role is in several of them, the first one in this list counts.
struct Tint {
    int32_t state;
    double r, g, b;
};
constexpr Tint tints[] = {
    {POISONED, .6, 1, .55}, {OTHER_POISON, .6, 1, .55}, {BURNING, 1, .6, .55}, {FURIOUS, 1, .85, .45}};

// Makes a record of a state that the server has sent. It sends some values multiplied by 100, and the factors undo
// that.
StateVO recordOf(int64_t thing, const OwnState& sent, double valueFactor, double valueFactor1) {
    StateVO state;
    state.targetId = thing;
    state.id = sent.id;
    state.leftTime = sent.left;
    state.value = sent.value * valueFactor;
    state.value1 = sent.value1 * valueFactor1;
    state.value2 = sent.value2;
    state.isDraw = !table("state")[sent.id].s("src").empty();
    return state;
}

// The model that a role has in these states, or "" for its own. The last state that changes the model counts.
std::string bodyIn(const std::vector<int32_t>& states) {
    std::string body;
    for (int32_t state : states)
        if (std::string cid = table("state")[state].s("cid"); !cid.empty()) body = cid;
    return body;
}

}  // namespace

void showStates(Animal& animal) {
    auto tint = std::ranges::find_if(tints, [&](const Tint& row) { return has(animal.states, row.state); });
    if (tint == std::end(tints)) animal.body->setRGB(1, 1, 1);
    else animal.body->setRGB(tint->r, tint->g, tint->b);
}

StateMap::StateMap() {
    reply(ownStateChanged, *this, &StateMap::onPlayerStatus);
    reply(itemStatesChanged, [this](const StatesOf& list) { replace(TOOL, list); });
    reply(fightStatesChanged, [this](const StatesOf& list) { replace(FIGHT, list); });
    FrameTimerManager::getTimer().add(expiryPause, 0, then(&StateMap::expire));
    addEvent(Events::playervipchange, &StateMap::markVip);
    addEvent(Events::cameBack, &StateMap::reconnected);
}

// After a lost connection the states without an end are removed, because the server sends them again if they still
// hold. A lent VIP level is set again, because the new login only has the player's real level.
void StateMap::reconnected() {
    auto states = own_;  // a copy, because removeSelf() changes the map
    for (const auto& [id, state] : states) {
        bool isTrial = id == StateVO::VIP_EXPE && !myself().vip;
        if (state.leftTime <= 0) removeSelf(id);
        else if (StateVO::isVip(id) || isTrial) lendVip(static_cast<int32_t>(state.value2));
    }
}

// Shows the player's own VIP level as a state without an end. A lent level isn't shown.
void StateMap::markVip() {
    if (session<UserData>().vipNum() <= 0) return removeSelf(StateVO::VIPBUFF);
    StateVO mark;
    mark.id = StateVO::VIPBUFF;
    addSelf(mark);
}

bool StateMap::hasState(int64_t thing, int32_t state) const {
    return any(map_, [&](const auto& map) { return valueIn(map, thing).contains(state); });
}

int64_t StateMap::whoHas(int32_t state) const {
    for (const auto& map : map_)
        for (const auto& [thing, held] : map)
            if (held.contains(state)) return thing;
    return 0;
}

std::vector<StateVO> StateMap::getStates(int64_t thing) const {
    std::vector<StateVO> states;
    for (const auto& map : map_)
        for (const auto& [id, held] : valueIn(map, thing)) states.push_back(held.state);
    return states;
}

void StateMap::onPlayerStatus(const OwnState& change) {
    if (change.value > 0) addSelf(recordOf(myself().id, change, 1, 1));
    else removeSelf(change.id);
}

// True for the buffs on a warrior's blade. FightControl keeps them, and they have no icon.
static bool isOnBlade(int32_t state) { return state == SkillConst::OfLIEHUO || state == SkillConst::OfZHURI; }

// A state of the player's own role has begun, or has other values now.
void StateMap::addSelf(const StateVO& state) {
    if (isOnBlade(state.id)) return;
    bool isNew = own_.insert_or_assign(state.id, state).second;
    bool isTrial = state.id == StateVO::VIP_EXPE && !myself().vip;  // a VIP keeps his own level and its privileges
    bool lendsLevel = isTrial ? isNew : StateVO::isVip(state.id);
    if (lendsLevel) lendVip(static_cast<int32_t>(state.value2));
    if (isTrial && isNew) UIopenManager::Open({.type = "viptiyan", .action = MenuParams::OPEN, ._isCloseOther = false});
    if (isNew) stateBegins(state);
    if (UserStateUtil::isRightState(state.id)) SendEvent(Events::addbuf, state);
    SendEvent(Events::playerBUFFValue, static_cast<int32_t>(own_.size()));
}

// A state of the player's own role has ended.
void StateMap::removeSelf(int32_t state) {
    constexpr int32_t hasEnded = 0;
    if (isOnBlade(state)) return SendEvent(Events::player1attackbuf, hasEnded, state);
    auto removed = own_.extract(state);
    if (!removed) return;
    stateEnds(state);
    bool isTrial = state == StateVO::VIP_EXPE;
    if (isTrial) UIopenManager::closeDialog("viptiyan");
    if (isTrial || StateVO::isVip(state)) lendVip(0);  // the player has his own VIP level again
    bool hasRunOut = removed.mapped().left() <= longestRest;
    if (isTrial && hasRunOut)  // the player has tried the VIP level, and is invited now to become a VIP
        UIopenManager::Open({.type = "chengweivip", .action = MenuParams::OPEN, ._isCloseOther = false});
    if (UserStateUtil::isRightState(state)) SendEvent(Events::removebuf, state);
    SendEvent(Events::playerBUFFValue, static_cast<int32_t>(own_.size()));
}

// The server has sent the new list of all states of one kind that a role has. It replaces the former list.
void StateMap::replace(Kind kind, const StatesOf& list) {
    Animal* animal = ThingUtil::getAnimalById(list.id);
    if (!animal) return;
    animal->onTargetGone.add(then(&StateMap::clearStateeff));
    Helds before = std::exchange(map_[kind][list.id], {});
    auto states = std::span(list.states).first(std::min(list.states.size(), mostStates));
    for (auto& [id, held] : before) {
        bool isInNewList = any(states, [id](const OwnState& state) { return state.id == id; });
        if (isInNewList) continue;
        held.effect = nullptr;
        ends(list.id, id);
    }
    for (const OwnState& state : states) {
        Held& held = map_[kind][list.id][state.id];
        double valueFactor = kind == FIGHT ? .01 : 1;  // see recordOf()
        held.state = recordOf(list.id, state, valueFactor, .01);
        showEffect(*animal, held, before);
        if (list.id == myself().id) addSelf(held.state);
    }
    if (map_[kind][list.id].empty()) map_[kind].erase(list.id);
    tellAnimal(list.id);
}

// Shows the visible effect of a state. If the role was in this state before, the effect stays. Only an effect with a
// countdown is made anew, because the time may have changed.
void StateMap::showEffect(Animal& animal, Held& held, Helds& before) {
    auto former = before.extract(held.state.id);
    if (!former) {
        if (!held.effect) begins(held.state.targetId, held);
        return;
    }
    bool hasCountdown = StateVO::isDaojishi(held.state.id);
    held.effect = hasCountdown ? StateEffect::create(animal, held.state) : former.mapped().effect;
}

// Gives the player a VIP level for a while. 0 ends that, and he has his own level again.
void StateMap::lendVip(int32_t level) {
    PlayerData& me = myself();
    if (!level && !me.vipLeftTime) return;
    if (!me.vipLeftTime) ownVip_ = me.vip;
    me.vip = level ? level : ownVip_;
    me.vipLeftTime = level > 0;
    SendEvent(Events::playervipchange);
}

// Shows the effect of a state that has begun. The effect of being stunned is only shown in the battle against the
// zombies (MAP_JIANGSHI).
void StateMap::begins(int64_t thing, Held& held) {
    Animal* animal = ThingUtil::getAnimalById(thing);
    if (!animal) return;
    bool isShown = held.state.isDraw && (held.state.id != STUNNED || MapUtil::here() == MAP_JIANGSHI);
    if (isShown) held.effect = StateEffect::create(*animal, held.state);
}

// A state of a role has ended in one of the two lists. If the other list still has this state, the player's own role
// stays in it for the time that is left there.
void StateMap::ends(int64_t thing, int32_t state) {
    if (thing != myself().id) return;
    for (const StateVO& other : getStates(thing))
        if (other.id == state) return addSelf(other);
    removeSelf(state);
}

// Updates the list of states that a role in the scene has, and then its look, its name and its speed.
void StateMap::tellAnimal(int64_t thing) {
    Animal* animal = ThingUtil::getAnimalById(thing);
    if (!animal) return;
    auto before = animal->states;
    drop(animal->states, [&](int32_t state) { return !hasState(thing, state); });
    for (const StateVO& state : getStates(thing))
        if (!has(animal->states, state.id)) animal->states.push_back(state.id);
    statesChanged(*animal, before);
    animal->sprite.upDateName();
    showStates(*animal);
}

// Changes the role's model, movement and speed where its states differ from those before.
void StateMap::statesChanged(Animal& animal, const std::vector<int32_t>& before) {
    constexpr double slowFactor = 1.5;
    auto isIn = [&](int32_t state) { return has(animal.states, state); };
    auto changed = [&](int32_t state) { return has(before, state) != isIn(state); };
    std::string body = bodyIn(animal.states);
    if (body != bodyIn(before)) animal.changeBody(body);
    if (changed(TURNED_TO_STONE)) animal.body->setStop(isIn(TURNED_TO_STONE));
    animal.stop = isIn(TURNED_TO_STONE) || isIn(FROZEN);
    if (changed(STUNNED) && MapUtil::here() == MAP_JIANGSHI)
        animal.setAction(isIn(STUNNED) ? AnConst::YUNXUAN : AnConst::STAND);
    if (changed(TREASURE)) SendEvent(Events::CHIBAOREN_INFO, animal.data().id, animal.data().nickname);
    if (changed(NEARLY_INVISIBLE)) animal.enterCell(animal.pathPosition);  // this also updates how visible the role is
    if (animal.anData().self && changed(SLOWED)) session<FightControl>().setAttSpd(isIn(SLOWED) ? slowFactor : 1);
}

// Called every few seconds: removes states whose time is over. States without an end stay until the server removes
// them.
void StateMap::expire() {
    for (auto& map : map_) {
        for (auto entry = map.begin(); entry != map.end();) {
            int64_t thing = entry->first;
            bool hasChanged = removeExpired(thing, entry->second);
            entry = entry->second.empty() ? map.erase(entry) : std::next(entry);
            if (hasChanged) tellAnimal(thing);
        }
    }
    auto states = own_;  // a copy, because removeSelf() changes the map
    for (const auto& [id, state] : states)
        if (state.leftTime > 0 && state.left() <= 0) removeSelf(id);
}

// Removes the states of one role whose time is over. Returns true if there were any.
bool StateMap::removeExpired(int64_t thing, Helds& states) {
    size_t before = states.size();
    for (auto held = states.begin(); held != states.end();) {
        if (held->second.state.left() > 0) {
            ++held;
            continue;
        }
        int32_t state = held->first;
        held = states.erase(held);
        ends(thing, state);
    }
    return states.size() != before;
}

// A role has left the view. If it comes back the server sends its states again.
void StateMap::clearStateeff(int64_t thing) {
    for (auto& map : map_) map.erase(thing);
}

static const Controller<StateMap> stateMap;
