#pragma once
#include "gamedata/ThingData.h"
#include "world/replication/messages.h"

// What the scene knows of somebody, from the message that made him appear.
std::shared_ptr<UsData> recordOf(const UserEnters& user);
std::shared_ptr<AnData> recordOf(const MonsterEnters& monster);
std::shared_ptr<PetData> recordOf(const PetEnters& pet);
std::shared_ptr<ThingData> recordOf(const ProduceEnters& produce);
std::shared_ptr<ThingData> recordOf(const ToolFalls& tool);  // nothing when no such item is known
std::shared_ptr<ThingData> recordOf(const FireRises& fire);
