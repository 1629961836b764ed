#pragma once
#include "base/Rows.h"
#include "combat/messages.h"

namespace demo {

class Player;

// Skills that do more than hurt whom they reach, or something else. The book of a skill does the same, and more of it:
// the power is 1 for a plain blow.
struct OnSpell : Rows<OnSpell, int32_t, void (*)(Player& player, const AttackGo& go, double power)> {
    using Rows::Rows;
};

}  // namespace demo
