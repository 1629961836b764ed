#pragma once
#include <cstdint>

// Colours for texts and marks. The colours for the quality of items are in ColorUtil.
struct Color {
    static constexpr uint32_t WHITE = 0xFFFFFF, LIGHT_GRAY = 0xC0C0C0, GRAY = 0x808080, DARK_GRAY = 0x404040, BLACK = 0,
                              RED = 0xFF0000, PINK = 0xFFAFAF, ORANGE = 0xFFC800, HALO_ORANGE = 0xFFC200,
                              YELLOW = 0xFFFF00, GREEN = 0x00FF00, HALO_GREEN = 0x80FF4D, MAGENTA = 0xFF00FF,
                              CYAN = 0x00FFFF, HUI = 0xB1B1B2, PALE_RED = 0xFF4F4F, PALE_GREEN = 0xBFFF99,
                              ALIVE = 0x89FA96, EQUIP_LAN = 0x0161FF, EQUIP_ZI = 0x871F78, EQUIP_CHENG = 0xFF7F00;

    // Colours as strings, for HTML texts.
    using Text = const char*;
    static constexpr Text WHITE_S = "#ffffff", LIGHT_GRAY_S = "#c0c0c0", GRAY_S = "#808080", DARK_GRAY_S = "#404040",
                          BLACK_S = "#000000", RED_S = "#ff0000", WARNING = RED_S, PINK_S = "#ffafaf",
                          ORANGE_S = "#ffc800", HALO_ORANGE_S = "#FFC200", YELLOW_S = "#ffff00", GREEN_S = "#00ff00",
                          HALO_GREEN_S = "#80FF4D", MAGENTA_S = "#ff00ff", CYAN_S = "#00ffff", HUI_S = "#b1b1b2",
                          PALE_RED_S = "#ff4f4f", PALE_GREEN_S = "#bfff99", BROWN_S = "#FF6347", BLUE_S = "#0000ff",
                          HALO_BLUE_S = "#2BF5F5", DEFAULT = "#50faf0";
};
