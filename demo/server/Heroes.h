#pragma once
#include "features/companions/hero/messages.h"
#include "Role.h"
#include "Thing.h"

namespace demo {

// The heroes of a character, one of each class. They come when he calls them, and then go where he goes.
class Heroes {
public:
    static constexpr const char* saved = "heroes";
    static constexpr int32_t count = 3;
    explicit Heroes(Role& role) : role(role) {}
    template <class S> void body(S& s) {
        s(joined, isOut, attacks, meridian, energy, wing, wingLevel, wingLucky, fashions, day, calls, isShielded);
    }

    bool isOpen(int32_t slot) const;  // whether this one has joined by now
    void call();                      // all of them, in full life
    void recall();
    void follow();  // into the scene where the player is now
    void change();  // what can be seen or counted of them is another one now
    HeroList list();
    int32_t& callsToday();
    std::vector<double> strength(int32_t faction) const;
    void tellPower();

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

HeroSummary heroSummary(Role& role);

}  // namespace demo
