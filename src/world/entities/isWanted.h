#pragma once

struct UsData;

// Whether the player wants to see somebody else, by his settings. There is one of its own for his guild.
bool isWanted(const UsData& other);
