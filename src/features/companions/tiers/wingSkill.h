#pragma once
#include <cstdint>

class UILabel;

// The skill that wings bring: its name and level in the words of the layout, and what it does. Before the first level,
// and to who has no wings yet, it is only promised.
void showWingSkill(int32_t wings, UILabel& name, UILabel& text, bool isOwned = true);
