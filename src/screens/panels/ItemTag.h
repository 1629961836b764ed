#pragma once
#include "screens/hooks.h"

// The tag for opening a window with one of the player's items already selected.
struct ItemTag {
    Hooks::Item pro;
};
