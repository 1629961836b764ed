#pragma once
#include "screens/hooks.h"

#include <vector>

// All that a reward brought, in a window; a grand prize has another title.
void showGained(const std::vector<Hooks::Item>& items, bool isGrand);
// Something rare has come.
void showRare(const Hooks::Item& item);
