#pragma once
#include "Role.h"

#include <map>

namespace demo {

// The ingots that a player has bought with real money, by the day.
struct Recharged {
    static constexpr const char* saved = "recharged";
    explicit Recharged(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(days); }

    int32_t today() const;
    int32_t all() const { return since(0); }
    int32_t since(int32_t date) const;
    int32_t sinceMerge() const;           // since the server was merged with others
    int32_t daysOf(int32_t least) const;  // on how many days he has bought at least so many

    Role& role;
    std::map<int32_t, int32_t> days;
};

// Buys ingots. This server takes no money, so the player gets them at once. Features that count purchases are informed.
void recharge(Role& role, int32_t ingots);

}  // namespace demo
