#pragma once
#include <string>
#include <string_view>

// What a monster or an NPC says next, by its id in the catalogue; nothing when it is silent.
std::string getSpeakWord(std::string_view thing, bool fights);
