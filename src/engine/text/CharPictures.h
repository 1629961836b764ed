#pragma once
#include <memory>
#include <optional>
#include <string_view>

class TextureSet;

// Pictures that are drawn instead of certain characters in the names above entities. They lie on textures, the strips.
// The game itself has no such pictures.
struct CharPictures {
    // `strip` contains the pictures of `characters` in this order. Each stands in a square cell as large as the font
    // size, row by row. In rows after the row `numRow`, counted from 0, the pictures are narrower than their cells.
    static void addBmdFont(std::shared_ptr<TextureSet> strip, std::string_view characters, int numRow = 0);

    struct Cell {
        TextureSet* strip;
        int x, y, width, height;  // the place of the picture in pixels of the strip
    };
    // The picture of a character, or nothing if it has none.
    static std::optional<Cell> find(char32_t character, int fontSize);
};
