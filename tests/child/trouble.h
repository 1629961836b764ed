#pragma once
#include "Server.h"

// What befalls somebody who plays, besides what the server can do by itself: a lost link, answers that come late, or
// refuse.
void hurt(demo::Role& role, int32_t percent);  // of his life
// The main line leads him nowhere any more.
void endStory(demo::Role& role);
void endTrouble(demo::Server& server);
