#pragma once

namespace demo {

class Role;

// In the battle for the dragon city (龙城争霸): the player has touched the dragon pillar, so his side holds it now.
void takePillar(Role& role);

}  // namespace demo
