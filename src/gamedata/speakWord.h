#pragma once
#include <string>
#include <string_view>

// Returns the next sentence that a monster or an NPC says; "" if it never says anything. `thing` is the id of its row
// in the table "robot". Some sentences are only said in a fight, and others only outside of it: `fights` chooses
// between them.
std::string getSpeakWord(std::string_view thing, bool fights);
