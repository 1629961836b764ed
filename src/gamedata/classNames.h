#pragma once
#include <cstdint>
#include <string>

// What a class of characters is called: 1 to 3, and 0 for what suits all of them.
std::string nameOfClass(int32_t faction);
