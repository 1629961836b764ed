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
    SHIHUA = 1,
    YUNXUAN = 2,
    HUO = 4,
    DU = 14,
    DU1 = 15,
    YING = 35,
    FURY = 38,
    BINGDONG = 53,
    SLOWED = 62
};
constexpr int expiryPause = 5;  // seconds
constexpr size_t mostStates = 50;
constexpr double ranOut = 5;  // seconds that may be left of what wasn't taken back

const ScriptRecord carrier({"CHIBAOREN_INFO"}, {"id", "nickname"});
const PackageRule begun("AnimalScript", "addBuf"), ending("AnimalScript", "delBuf");

// The strongest one gives the colour.
struct Tint {
    int32_t state;
    double r, g, b;
};
constexpr Tint tints[] = {{DU, .6, 1, .55}, {DU1, .6, 1, .55}, {HUO, 1, .6, .55}, {FURY, 1, .85, .45}};

StateVO recordOf(int64_t thing, const OwnState& told, double scale, double scale1) {
    StateVO state;
    state.targetId = thing;
    state.id = told.id;
    state.leftTime = told.left;
    state.value = told.value * scale;
    state.value1 = told.value1 * scale1;
    state.value2 = told.value2;
    state.isDraw = !table("state")[told.id].s("src").empty();
    return state;
}

// What he looks like in these states. The last one that changes him counts.
std::string bodyIn(const std::vector<int32_t>& states) {
    std::string body;
    for (int32_t state : states)
        if (std::string cid = table("state")[state].s("cid"); !cid.empty()) body = cid;
    return body;
}

}  // namespace

void showStates(Animal& animal) {
    auto tint = std::ranges::find_if(tints, [&](const Tint& one) { return has(animal.states, one.state); });
    if (tint == std::end(tints)) animal.body->setRGB(1, 1, 1);
    else animal.body->setRGB(tint->r, tint->g, tint->b);
}

StateMap::StateMap() {
    reply(ownStateChanged, *this, &StateMap::onPlayerStatus);
    reply(itemStatesChanged, [this](const StatesOf& told) { replace(TOOL, told); });
    reply(fightStatesChanged, [this](const StatesOf& told) { replace(FIGHT, told); });
    FrameTimerManager::getTimer().add(expiryPause, 0, then(&StateMap::expire));
    addEvent(Events::playervipchange, &StateMap::markVip);
    addEvent(Events::cameBack, [this] {
        for (const auto& [id, state] : std::map(own_))
            if (state.leftTime <= 0) removeSelf(id);  // the server tells again which of them go on
            else if (StateVO::isVip(id) || (id == StateVO::VIP_EXPE && !myself().vip))
                lendVip(static_cast<int32_t>(state.value2));  // the new login only knows his own level
    });
}

// Being VIP is a state without an end. A lent level doesn't count.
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
    std::vector<StateVO> all;
    for (const auto& map : map_)
        for (const auto& [id, held] : valueIn(map, thing)) all.push_back(held.state);
    return all;
}

void StateMap::onPlayerStatus(const OwnState& told) {
    if (told.value > 0) addSelf(recordOf(myself().id, told, 1, 1));
    else removeSelf(told.id);
}

void StateMap::addSelf(const StateVO& state) {
    bool isMark = state.id == SkillConst::OfLIEHUO || state.id == SkillConst::OfZHURI;
    if (isMark) return;
    bool isNew = own_.insert_or_assign(state.id, state).second;
    bool isTrial = state.id == StateVO::VIP_EXPE && !myself().vip;  // a VIP keeps his own level and its privileges
    if (isTrial ? isNew : StateVO::isVip(state.id)) lendVip(static_cast<int32_t>(state.value2));
    if (isTrial && isNew) UIopenManager::Open({.type = "viptiyan", .action = MenuParams::OPEN, ._isCloseOther = false});
    if (isNew) begun(state);
    if (UserStateUtil::isRightState(state.id)) SendEvent(Events::addbuf, state);
    SendEvent(Events::playerBUFFValue, static_cast<int32_t>(own_.size()));
}

void StateMap::removeSelf(int32_t state) {
    if (state == SkillConst::OfLIEHUO || state == SkillConst::OfZHURI)
        return SendEvent(Events::player1attackbuf, 0, state);
    auto ended = own_.extract(state);
    if (!ended) return;
    ending(state);
    bool isTrial = state == StateVO::VIP_EXPE;
    if (isTrial) UIopenManager::closeDialog("viptiyan");
    if (isTrial || StateVO::isVip(state)) lendVip(0);
    if (isTrial && ended.mapped().left() <= ranOut)
        UIopenManager::Open({.type = "chengweivip", .action = MenuParams::OPEN, ._isCloseOther = false});
    if (UserStateUtil::isRightState(state)) SendEvent(Events::removebuf, state);
    SendEvent(Events::playerBUFFValue, static_cast<int32_t>(own_.size()));
}

// States that go on keep what one sees of them.
void StateMap::replace(Kind kind, const StatesOf& told) {
    Animal* animal = ThingUtil::getAnimalById(told.id);
    if (!animal) return;
    animal->onTargetGone.add(then(&StateMap::clearStateeff));
    Helds before = std::exchange(map_[kind][told.id], {});
    auto now = std::span(told.states).first(std::min(told.states.size(), mostStates));
    for (auto& [id, held] : before)
        if (!any(now, [id](const OwnState& one) { return one.id == id; })) {
            held.effect = nullptr;
            ends(told.id, id);
        }
    for (const OwnState& one : now) {
        Held& held = map_[kind][told.id][one.id];
        held.state = recordOf(told.id, one, kind == FIGHT ? .01 : 1, .01);
        bool isClock = StateVO::isDaojishi(one.id);  // it counts to another end now
        if (auto old = before.extract(one.id))
            held.effect = isClock ? StateEffect::create(*animal, held.state) : old.mapped().effect;
        else if (!held.effect) begins(told.id, held);
        if (told.id == myself().id) addSelf(held.state);
    }
    if (map_[kind][told.id].empty()) map_[kind].erase(told.id);
    tellAnimal(told.id);
}

// A VIP level for a while, or the end of one: then he has his own again.
void StateMap::lendVip(int32_t level) {
    PlayerData& me = myself();
    if (!level && !me.vipLeftTime) return;
    if (!me.vipLeftTime) ownVip_ = me.vip;
    me.vip = level ? level : ownVip_;
    me.vipLeftTime = level > 0;
    SendEvent(Events::playervipchange);
}

void StateMap::begins(int64_t thing, Held& held) {
    Animal* animal = ThingUtil::getAnimalById(thing);
    if (!animal) return;
    bool isShown = held.state.isDraw && (held.state.id != YUNXUAN || MapUtil::here() == MAP_JIANGSHI);
    if (isShown) held.effect = StateEffect::create(*animal, held.state);
}

// It may go on for another reason, which has an end of its own.
void StateMap::ends(int64_t thing, int32_t state) {
    if (thing != myself().id) return;
    for (const StateVO& other : getStates(thing))
        if (other.id == state) return addSelf(other);
    removeSelf(state);
}

// The figure knows them as well: some are slow, some can't move at all.
void StateMap::tellAnimal(int64_t thing) {
    Animal* animal = ThingUtil::getAnimalById(thing);
    if (!animal) return;
    auto before = animal->states;
    drop(animal->states, [&](int32_t state) { return !hasState(thing, state); });
    for (const StateVO& state : getStates(thing))
        if (!has(animal->states, state.id)) animal->states.push_back(state.id);
    if (std::string body = bodyIn(animal->states); body != bodyIn(before)) animal->changeBody(body);
    auto changed = [&](int32_t state) { return has(before, state) != has(animal->states, state); };
    if (changed(SHIHUA)) animal->body->setStop(has(animal->states, SHIHUA));
    animal->stop = has(animal->states, SHIHUA) || has(animal->states, BINGDONG);
    if (changed(YUNXUAN) && MapUtil::here() == MAP_JIANGSHI)
        animal->setAction(has(animal->states, YUNXUAN) ? AnConst::YUNXUAN : AnConst::STAND);
    if (changed(TREASURE)) SendEvent(Events::CHIBAOREN_INFO, animal->data().id, animal->data().nickname);
    if (changed(YING)) animal->enterCell(animal->pathPosition);  // he is seen less, or again
    if (animal->anData().self && changed(SLOWED))
        session<FightControl>().setAttSpd(has(animal->states, SLOWED) ? 1.5 : 1);
    animal->sprite.upDateName();
    showStates(*animal);
}

void StateMap::expire() {
    for (auto& map : map_)
        for (auto thing = map.begin(); thing != map.end();) {
            auto& [id, states] = *thing;
            size_t before = states.size();
            for (auto held = states.begin(); held != states.end();) {
                int32_t state = held->first;
                if (held->second.state.left() > 0) ++held;
                else {
                    held = states.erase(held);
                    ends(id, state);
                }
            }
            int64_t whose = id;
            bool changed = states.size() != before;
            thing = states.empty() ? map.erase(thing) : std::next(thing);
            if (changed) tellAnimal(whose);
        }
    for (const auto& [id, state] : std::map(own_))
        if (state.leftTime > 0 && state.left() <= 0) removeSelf(id);  // others stay until they are taken back
}

// Who comes back has another body: there it all begins anew.
void StateMap::clearStateeff(int64_t thing) {
    for (auto& map : map_) map.erase(thing);
}

static const Controller<StateMap> stateMap;
