#pragma once
#include "screens/hooks.h"

#include <vector>

// Shows the items of a reward in a window. The window for a grand prize has another title.
void showGained(const std::vector<Hooks::Item>& items, bool isGrand);
// Shows a message that the player has received a rare item.
void showRare(const Hooks::Item& item);
