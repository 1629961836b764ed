#pragma once
#include "Role.h"
#include "Thing.h"

namespace demo {

// Where players live side by side: neither in a dungeon nor in a battle.
bool isInTheOpen(Role& role);
constexpr int32_t youngest = 55;  // up to this level nobody fights other players
// Whom his own client lets him strike: there, others are left alone in a safe place, in peace, and while one of the two
// is young.
bool mayStrike(Player& attacker, Living& target);
// A murderer who hasn't stopped. He loses more when he falls.
bool isRed(const Role& role);

}  // namespace demo
