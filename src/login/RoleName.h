#pragma once
#include <cstdint>
#include <string>

// Names for new characters, put together by chance from the two parts that the texts of the game offer.
struct RoleName {
    static std::string getRandomName(int32_t sex);  // 1 male, 2 female
    static std::string randomNanme();
};
