#pragma once
#include "base/Rows.h"
#include "Role.h"

#include <array>

namespace demo {

// Commands for testers, who type them into the chat after an "@": "@level 30". The key is the word, and `numbers` has
// the numbers behind it. Missing ones are 0. The client handles some words itself.
struct OnOrder : Rows<OnOrder, std::string_view, void (*)(Role& role, const std::array<int32_t, 3>& numbers)> {
    using Rows::Rows;
    using Numbers = std::array<int32_t, 3>;
};

}  // namespace demo
