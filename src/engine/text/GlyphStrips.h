#pragma once
#include <memory>
#include <optional>
#include <string_view>

class TextureSet;

// Pictures in the places of some characters, for the names over things. They stand in squares of the font's size, line
// by line; lines behind `numRow`, counted from 0, have narrower ones. Nothing of ours has any.
struct GlyphStrips {
    static void addBmdFont(std::shared_ptr<TextureSet> strip, std::string_view characters, int numRow = 0);

    struct Cell {
        TextureSet* strip;
        int x, y, width, height;  // pixels of the strip
    };
    static std::optional<Cell> find(char32_t character, int fontSize);
};
