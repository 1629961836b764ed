#pragma once
#include <cstdint>
#include <string>

// Shows for some seconds, in the upper right corner of the screen, that a player has got a rare item from a monster.
// The parameters are the names of the player, the scene and the monster, and the item's catalogue id.
void showRareDrop(const std::string& player, const std::string& scene, const std::string& monster, int32_t item);
