/*
 * Keeps a list of strips and finds a character's cell from its position in the strip's character
 * list. Strips are never removed, so the plain texture pointer in a returned Cell stays valid.
 */
#include "engine/text/CharPictures.h"

#include "base/Log.h"
#include "base/text.h"
#include "engine/core/TextureSet.h"

namespace {

struct Strip {
    std::u32string characters;
    std::shared_ptr<TextureSet> picture;
};
std::vector<Strip> strips;
int lastWideRow = 0;  // in the rows after this one pictures are narrower; the same number holds for all strips

}  // namespace

void CharPictures::addBmdFont(std::shared_ptr<TextureSet> strip, std::string_view characters, int numRow) {
    lastWideRow = numRow;
    if (!strip) return Log::error("bmd null");
    Strip& added = strips.emplace_back(Strip{{}, std::move(strip)});
    for (size_t at = 0; at < characters.size();) added.characters += nextCharacter(characters, at);
}

std::optional<CharPictures::Cell> CharPictures::find(char32_t character, int fontSize) {
    constexpr int margin = 5;  // empty pixels on both sides of a narrow picture
    for (const auto& [characters, picture] : strips) {
        size_t index = characters.find(character);
        int columns = picture->imageWidth / std::max(fontSize, 1);
        // A font size larger than the strip's width gives no columns; skipping the strip avoids a
        // division by zero below. If several strips have the character, the first usable one wins.
        if (index == characters.npos || columns == 0) continue;
        // With a strip 100 pixels wide and font size 20, index 7 is column 2 of row 1. If that row
        // is narrow, x is 45 and the width 10.
        int column = static_cast<int>(index) % columns, row = static_cast<int>(index) / columns;
        bool isNarrow = row > lastWideRow;
        int emptyPixels = isNarrow ? margin : 0;
        return Cell{.strip = picture.get(),
                    .x = column * fontSize + emptyPixels,
                    .y = row * fontSize,
                    .width = fontSize - 2 * emptyPixels,
                    .height = fontSize};
    }
    return {};
}
