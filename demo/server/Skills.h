#pragma once
#include "combat/messages.h"
#include "Pace.h"
#include "Role.h"

namespace demo {

// What a character can do in a fight. What his class knows comes with the levels.
class Skills {
public:
    static constexpr const char* saved = "skills";
    explicit Skills(Role& role) : role_(role) {}
    template <class S> void body(S& s) { s(learned_, hotkeys); }

    struct Learned {
        int32_t lvl = 1, exp = 0;
    };
    std::vector<SkillLevel> list();
    int32_t level(int32_t id);  // 0 when he doesn't know it
    void learn(int32_t id);
    void learnByLevel();
    int32_t lacks(int32_t id) const;  // experience, until it can be raised
    void practise(int32_t id, int32_t exp);
    void raise(int32_t id);

    // What all that he does together with his heroes brings, in per cent: "shuxing3" of the time they need less, and
    // "other" more damage.
    int32_t ofCombos(const char* bonus) const;

    // Begins to use one: it must be known, ready and paid for.
    void use(int32_t id);

    std::map<int32_t, int32_t> hotkeys{{13, 210200001}, {14, 210200002}};  // potions from the start

private:
    void tell(int32_t id);

    Role& role_;
    std::map<int32_t, Learned> learned_;
    std::map<int32_t, int64_t> readyAt_;
    Pace blows_;
};

}  // namespace demo
