#include "engine/text/GlyphStrips.h"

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

void GlyphStrips::addBmdFont(std::shared_ptr<TextureSet> strip, std::string_view characters, int numRow) {
    lastWideRow = numRow;
    if (!strip) return Log::error("bmd null");
    Strip& added = strips.emplace_back(Strip{{}, std::move(strip)});
    for (size_t at = 0; at < characters.size();) added.characters += nextCharacter(characters, at);
}

std::optional<GlyphStrips::Cell> GlyphStrips::find(char32_t character, int fontSize) {
    constexpr int margin = 5;  // empty pixels on both sides of a narrow picture
    for (const auto& [characters, picture] : strips) {
        size_t at = characters.find(character);
        int columns = picture->imageWidth / std::max(fontSize, 1);
        if (at == characters.npos || !columns) continue;
        int column = static_cast<int>(at) % columns, row = static_cast<int>(at) / columns;
        int empty = row > lastWideRow ? margin : 0;
        return Cell{picture.get(), column * fontSize + empty, row * fontSize, fontSize - 2 * empty, fontSize};
    }
    return {};
}
