#pragma once
#include <cstdint>

// Whether the player's privilege is this high. If not, he is asked whether he wants to see how it grows.
bool checkPrivilege(int32_t level);
