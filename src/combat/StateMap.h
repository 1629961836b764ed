#pragma once
#include "combat/StateVO.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <map>

class Animal;
struct OwnState;
struct StatesOf;

// The states that everybody in the scene is in: good ones, bad ones and marks. It shows them on the figures, and tells
// of the player's own by "addbuf" (a StateVO) and "removebuf" (its id).
class StateMap : public BaseControl {
public:
    StateMap();

    static constexpr int32_t TREASURE = 29;

    bool hasState(int64_t thing, int32_t state) const;
    int64_t whoHas(int32_t state) const;  // as far as the player sees them, or 0
    std::vector<StateVO> getStates(int64_t thing) const;
    const std::map<int32_t, StateVO>& own() const { return own_; }

    void addSelf(const StateVO& state);
    void removeSelf(int32_t state);
    void start() override { markVip(); }

private:
    enum Kind { FIGHT, TOOL };
    struct Held {
        StateVO state;
        std::shared_ptr<Owner> effect;  // what one sees of it
    };
    using Helds = std::map<int32_t, Held>;

    void markVip();
    void onPlayerStatus(const OwnState& told);
    void replace(Kind kind, const StatesOf& told);
    void lendVip(int32_t level);
    void begins(int64_t thing, Held& held);
    void ends(int64_t thing, int32_t state);
    void tellAnimal(int64_t thing);
    void expire();
    void clearStateeff(int64_t thing);

    std::map<int64_t, Helds> map_[2];
    std::map<int32_t, StateVO> own_;
    int32_t ownVip_ = 0;  // while another level is lent
};

// Colours somebody as his states want it.
void showStates(Animal& animal);
