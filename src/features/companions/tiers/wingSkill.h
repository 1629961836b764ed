#pragma once
#include <cstdint>

class UILabel;

// Shows the skill that the player has from his wings: the name with the level, and the description. Wings without a
// skill hide both labels. At level 0, and with `isOwned` false, the labels show what the skill will do once the player
// has it.
void showWingSkill(int32_t wings, UILabel& name, UILabel& description, bool isOwned = true);
