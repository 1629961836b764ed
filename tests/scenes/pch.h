// The precompiled header of the test programs that play the game with the real client. It has the headers that most
// tests in this folder include.
#include "../pch.h"

#include "Bag.h"
#include "Deeds.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "OnCommand.h"
#include "scenes/Play.h"
#include "screens/panels/UIopenManager.h"
#include "world/player/Player.h"
