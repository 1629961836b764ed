#pragma once
#include "base/Rows.h"
#include "combat/messages.h"

namespace demo {

class Player;

// Skills that do something else than a plain blow, or more. The key is the skill. `power` is the factor for the damage:
// 1 for a plain blow, and more for a skill with a higher level.
struct OnSpell : Rows<OnSpell, int32_t, void (*)(Player& player, const AttackGo& go, double power)> {
    using Rows::Rows;
};

}  // namespace demo
