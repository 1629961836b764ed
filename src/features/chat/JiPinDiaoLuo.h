#pragma once
#include <cstdint>
#include <string>

// Tells for some seconds, in the upper right corner, that a player has found something rare.
void showRareDrop(const std::string& player, const std::string& scene, const std::string& monster, int32_t item);
