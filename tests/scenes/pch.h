// Precompiled for all that plays the game: what most scenes include anyway.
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
