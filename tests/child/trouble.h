#pragma once
#include "Server.h"

// Takes the role so many percent of its life. 100 kills it.
void hurt(demo::Role& role, int32_t percent);
// Removes the current main task, which would lead the role through the world.
void endStory(demo::Role& role);
// The server answers at once again, and neither refuses commands nor holds answers back.
void endTrouble(demo::Server& server);
