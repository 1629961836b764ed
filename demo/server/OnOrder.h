#pragma once
#include "Role.h"

#include <array>

namespace demo {

// What testers type into the chat behind an "@", where it isn't for the client: "@level 30". Whoever answers such a
// word enters himself at the end of his file; numbers that are missing are 0.
struct OnOrder {
    using Numbers = std::array<int32_t, 3>;
    using Run = void (*)(Role& role, const Numbers& numbers);
    OnOrder(std::string_view word, Run run) { all()[word] = run; }
    static std::map<std::string_view, Run>& all() {
        static std::map<std::string_view, Run> all;
        return all;
    }
};

}  // namespace demo
