#pragma once
#include "gamedata/ThingData.h"
#include "world/replication/messages.h"

// Create the data of a thing from the message with which the server lets it appear in the scene.
std::shared_ptr<UsData> recordOf(const UserEnters& user);
std::shared_ptr<AnData> recordOf(const MonsterEnters& monster);
std::shared_ptr<PetData> recordOf(const PetEnters& pet);
std::shared_ptr<ThingData> recordOf(const ProduceEnters& produce);
std::shared_ptr<ThingData> recordOf(const ToolFalls& tool);  // null if the tables don't contain such an item
std::shared_ptr<ThingData> recordOf(const FireRises& fire);
