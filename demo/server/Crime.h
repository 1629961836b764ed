#pragma once
#include "Role.h"
#include "Thing.h"

namespace demo {

// Whether the player is in the open world, where others may attack him, and not in a dungeon or a battle.
bool isInTheOpen(Role& role);
constexpr int32_t youngest = 55;  // up to this level a player can't attack other players or be attacked
// Whether the attacker may strike the target. The client has the same rule. In the open world he can only strike
// another player in war mode, outside of safe zones, and if both are above the level `youngest`.
bool mayStrike(Player& attacker, Living& target);
// Whether the player has murdered several others, so that his name is red. He loses more when he dies.
bool isRed(const Role& role);

}  // namespace demo
