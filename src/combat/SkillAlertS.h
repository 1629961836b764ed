#pragma once
#include <cstdint>

// Shows the player a skill that he has just learned, and puts it on his skill bar if there is room.
void addSkillAlert(int32_t skill);
