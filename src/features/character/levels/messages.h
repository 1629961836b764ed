#pragma once
#include "net/Message.h"

// Asks for gifts that are there for a limited time. The answer is the experience that the player has gained at bonfires
// today. `kind` is 0 after the login, 1 when the hero has reached a level with a gift and 2 at the end of the day.
// `target` is 0 for the player and 1 for his hero.
inline constexpr Command<int32_t(int32_t kind, int32_t target)> askBonfire{101811};

// The server sends updates about a character, each with a number for its kind. These two mean that experience was
// gained, and that the level has changed.
constexpr int32_t experienceChanged = 5, levelChanged = 20;
