#pragma once
#include <cstdint>

// Shows a skill that the player has just learned, and puts it on his bar if there is room.
void addSkillAlert(int32_t skill);
