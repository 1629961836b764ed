// Precompiled for the server's files: what most of them include anyway.
#include "../../src/pch.h"

#include "Bag.h"
#include "Deeds.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Server.h"
