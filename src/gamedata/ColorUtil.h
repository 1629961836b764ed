#pragma once
#include <cstdint>
#include <string>

struct Html;
struct PropsVO;

struct ColorUtil {
    static constexpr uint32_t WHITE = 0xFFFFFF, GREEN = 0x82E895, BLUE = 0x0080FF, RED = 0xFF0000, ORANGE = 0xFF8040;

    // Of a quality, from 0 to 6.
    static uint32_t getStrByColor(int32_t quality);
    static std::string getColorStr(uint32_t color);  // "#ff8040"
    static Html nameOf(const PropsVO& item);         // in the colour of its quality
};
