#pragma once
#include "Role.h"
#include "Thing.h"

namespace demo {

struct CompanionState {
    PetEnters record;
};

// Goes with a player, and fights with him: a hero, or a creature that he has called.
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
        int32_t skill;
        int reach;
    };
    virtual Blow blow() const = 0;
    virtual Cell home(const Player& player) const = 0;  // its place beside him
    virtual bool helps() const { return true; }         // or it only defends itself
    virtual void recover();                             // as long as nobody is there to fight

    Role& owner;

private:
    Monster* findFoe();
    void fight(Living& foe);
    bool isInTheirRow(Cell at);
    std::vector<Cell> stepAside(const Living& foe);

    int64_t healsAt_ = 0;
};

}  // namespace demo
