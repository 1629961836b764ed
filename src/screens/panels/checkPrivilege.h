#pragma once
#include <cstdint>

// Whether the player has this privilege level. If not, he is asked whether he wants to open the panel of the
// privileges.
bool checkPrivilege(int32_t level);
