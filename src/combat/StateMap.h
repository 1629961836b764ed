#pragma once
#include "combat/StateVO.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <map>

class Animal;
struct OwnState;
struct StatesOf;

// The states of all players, pets and monsters in the scene: buffs, poisons, marks. They are shown on the roles. For
// the states of the player's own role the events "addbuf" (a StateVO) and "removebuf" (its id) are sent.
class StateMap : public BaseControl {
public:
    StateMap();

    static constexpr int32_t TREASURE = 29;  // the state of the player who carries the treasure

    bool hasState(int64_t thing, int32_t state) const;
    // The id of somebody in view who is in this state, 0 for none.
    int64_t whoHas(int32_t state) const;
    std::vector<StateVO> getStates(int64_t thing) const;
    // The states of the player's own role, by their ids.
    const std::map<int32_t, StateVO>& own() const { return own_; }

    void addSelf(const StateVO& state);
    void removeSelf(int32_t state);
    void start() override { markVip(); }

private:
    // The server sends states in two lists, one for effects of the fight and one for effects of items.
    enum Kind { FIGHT, TOOL };
    struct Held {
        StateVO state;
        std::shared_ptr<Owner> effect;  // what is seen of the state, null for nothing
    };
    using Helds = std::map<int32_t, Held>;  // by the ids of the states

    void markVip();
    void reconnected();
    void onPlayerStatus(const OwnState& change);
    void replace(Kind kind, const StatesOf& list);
    void lendVip(int32_t level);
    void showEffect(Animal& animal, Held& held, Helds& before);
    void begins(int64_t thing, Held& held);
    void ends(int64_t thing, int32_t state);
    void tellAnimal(int64_t thing);
    void statesChanged(Animal& animal, const std::vector<int32_t>& before);
    void expire();
    bool removeExpired(int64_t thing, Helds& states);
    void clearStateeff(int64_t thing);

    std::map<int64_t, Helds> map_[2];  // for each Kind, by the ids of the roles
    std::map<int32_t, StateVO> own_;
    int32_t ownVip_ = 0;  // the player's real VIP level while another one is lent to him
};

// Colours a role according to its states: green when it is poisoned, red when it burns.
void showStates(Animal& animal);
