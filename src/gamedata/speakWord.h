#pragma once
#include <string>
#include <string_view>

// The next sentence that a monster or an NPC says; "" if it says nothing. `thing` is the id of its row, and `fights`
// chooses the sentences for a fight.
std::string getSpeakWord(std::string_view thing, bool fights);
