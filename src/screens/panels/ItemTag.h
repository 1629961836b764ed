#pragma once
#include "screens/hooks.h"

// The tag of a window that begins with one of the player's things.
struct ItemTag {
    Hooks::Item pro;
};
