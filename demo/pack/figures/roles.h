#pragma once
#include <string>

// Those whom a player chooses from when he makes a character: painted, in the light of their class.
void writeRoles(const std::string& out);
