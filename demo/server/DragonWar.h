#pragma once

namespace demo {

class Role;

// He has touched the dragon pillar: his side holds it.
void takePillar(Role& role);

}  // namespace demo
