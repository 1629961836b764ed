#pragma once
#include "Role.h"

#include <map>

namespace demo {

// Ingots that a player has bought, by the day.
struct Recharged {
    static constexpr const char* saved = "recharged";
    explicit Recharged(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(days); }

    int32_t today() const;
    int32_t all() const { return since(0); }
    int32_t since(int32_t date) const;
    int32_t sinceMerge() const;
    int32_t daysOf(int32_t least) const;  // on how many he bought so many

    Role& role;
    std::map<int32_t, int32_t> days;
};

// Nobody pays here: whoever orders ingots gets them, and all that counts them hears of it.
void recharge(Role& role, int32_t ingots);

}  // namespace demo
