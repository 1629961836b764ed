#pragma once
#include "base/Rows.h"
#include "Role.h"

#include <array>

namespace demo {

// What testers type into the chat behind an "@", where it isn't for the client: "@level 30". Whoever answers such a
// word enters himself at the end of his file; numbers that are missing are 0.
struct OnOrder : Rows<OnOrder, std::string_view, void (*)(Role& role, const std::array<int32_t, 3>& numbers)> {
    using Rows::Rows;
    using Numbers = std::array<int32_t, 3>;
};

}  // namespace demo
