#pragma once
#include "Role.h"
#include "Thing.h"

namespace demo {

struct CompanionState {
    PetEnters record;
};

// A figure that follows a player and fights for him: a hero, or a creature that he has summoned.
class Companion : CompanionState, public Living {
public:
    explicit Companion(Role& owner);

    void enter(Role& viewer) const override;
    Maybe<Player> master() override { return &owner.get<Player>(); }
    void fall(Living& killer) override;
    void live() override;

    using CompanionState::record;

protected:
    struct Blow {
        int32_t skill;  // the id of the skill that the client shows
        int reach;      // in cells
    };
    virtual Blow blow() const = 0;
    virtual Cell home(const Player& player) const = 0;  // its place beside the player
    virtual bool helps() const { return true; }         // false: it only defends itself, and not the player
    virtual void recover();                             // gets life back while there is no enemy

    Role& owner;

private:
    Monster* findFoe();  // null if there is no enemy
    void fight(Living& foe);
    bool isInTheirRow(Cell at);
    std::vector<Cell> stepAside(const Living& foe);

    int64_t healsAt_ = 0;  // by Server::now()
};

}  // namespace demo
