#pragma once
#include <cstdint>
#include <string>

struct Html;
struct PropsVO;

struct ColorUtil {
    static constexpr uint32_t WHITE = 0xFFFFFF, GREEN = 0x82E895, BLUE = 0x0080FF, RED = 0xFF0000, ORANGE = 0xFF8040;

    // The colour for the names of items of this quality (0 to 6).
    static uint32_t getStrByColor(int32_t quality);
    // The colour as markup needs it: "#ff8040".
    static std::string getColorStr(uint32_t color);
    // The item's name in the colour of its quality.
    static Html nameOf(const PropsVO& item);
};
