#pragma once
#include "features/companions/hero/messages.h"
#include "Role.h"
#include "Thing.h"

namespace demo {

// The heroes (英雄) of a character, one of each class. After he has called them they follow him and fight for him.
class Heroes {
public:
    static constexpr const char* saved = "heroes";
    static constexpr int32_t count = 3;
    explicit Heroes(Role& role) : role(role) {}
    template <class S> void body(S& s) {
        s(joined, isOut, attacks, meridian, energy, wing, wingLevel, wingLucky, fashions, day, calls, isShielded);
    }

    bool isOpen(int32_t slot) const;  // whether the player has the hero of this slot, from 0
    void call();                      // brings all heroes into the scene, with full life
    void recall();                    // sends them away
    void follow();                    // brings them into the player's present scene
    void change();                    // sends the look and the attributes of the heroes after they have changed
    HeroList list();
    int32_t& callsToday();
    std::vector<double> strength(int32_t faction) const;  // the attributes of the hero of this class
    void tellPower();                                     // sends the combat power of all heroes together

    Role& role;
    bool joined = false, isOut = false, attacks = true;
    int32_t meridian = 0, energy = 0;
    int32_t wing = 0, wingLevel = 0, wingLucky = 0;
    std::vector<int32_t> fashions{0, 0, 0};
    int32_t day = 0, calls = 0;
    bool isShielded = false;

private:
    std::vector<std::weak_ptr<Thing>> figures_;
};

// Returns what the player's heroes have in common: their wings, artifacts, outfits and combined skill.
HeroSummary heroSummary(Role& role);

}  // namespace demo
