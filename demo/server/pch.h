// The precompiled header of the server: headers that most of its files include.
#include "../../src/pch.h"

#include "Bag.h"
#include "Deeds.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Server.h"
