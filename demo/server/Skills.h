#pragma once
#include "combat/messages.h"
#include "Pace.h"
#include "Role.h"

namespace demo {

// The skills of a character. He learns those of his class when he reaches their levels.
class Skills {
public:
    static constexpr const char* saved = "skills";
    explicit Skills(Role& role) : role_(role) {}
    template <class S> void body(S& s) { s(learned_, hotkeys); }

    struct Learned {
        int32_t lvl = 1, exp = 0;
    };
    std::vector<SkillLevel> list();
    int32_t level(int32_t id);  // 0 if he hasn't learned the skill
    void learn(int32_t id);
    void learnByLevel();                     // learns all skills that his level allows
    int32_t lacks(int32_t id) const;         // the experience that the skill still needs for its next level
    void practise(int32_t id, int32_t exp);  // gives the skill experience
    void raise(int32_t id);                  // raises its level

    // The sum of a bonus of all skills that the player uses together with his heroes, in percent. `bonus` is a column
    // of the table: "shuxing3" shortens their cooldown, and "other" raises their damage.
    int32_t ofCombos(const char* bonus) const;

    // Begins to use a skill: takes its mana and starts its cooldown. Throws Refused{} if the player doesn't know it, or
    // if it isn't ready.
    void use(int32_t id);

    std::map<int32_t, int32_t> hotkeys{{13, 210200001}, {14, 210200002}};  // at first the two potions

private:
    void tell(int32_t id);

    Role& role_;
    std::map<int32_t, Learned> learned_;
    std::map<int32_t, int64_t> readyAt_;  // when the cooldown of each skill ends, by Server::now()
    Pace blows_;
};

}  // namespace demo
