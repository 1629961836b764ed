#pragma once
#include "base/Rows.h"
#include "combat/messages.h"

namespace demo {

class Player;

// Skills with a special effect, in place of a plain blow or in addition to it. The key is the id of the skill. `power`
// is the factor for the damage: 1 for a plain blow, and more for a skill with a higher level.
struct OnSpell : Rows<OnSpell, int32_t, void (*)(Player& player, const AttackGo& go, double power)> {
    using Rows::Rows;
};

}  // namespace demo
