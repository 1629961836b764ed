#pragma once
#include "features/crossserver/season/messages.h"
#include "gamedata/ThingData.h"

// With what the card says that he wears.
UsData playerOf(const PlayerCard& card);
