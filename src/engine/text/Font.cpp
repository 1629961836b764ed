#include "engine/text/Font.h"

#include "base/files.h"
#include "base/Log.h"
#include "config/AIRUtils.h"
#include "platform/Folders.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H

namespace {

constexpr const char* packed = "assets/font/wqy-microhei.ttc";
constexpr const char* installed = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";  // for tests without a package
// The distance from the top of a line to its base line, as a fraction of the font size. With this value Chinese
// characters stand in the middle of their line.
constexpr double ascent = 0.86;

std::string fontFile() {
    const auto& opath = AIRUtils::opath;
    std::string file = AIRUtils::readString(Folders::package + "/" + (opath ? opath->getPath(packed) : packed));
    if (file.empty()) file = readFile(installed).value_or("");
    return file;
}

// Whether the character is invisible: control characters, and marks such as the one that turns the character before it
// into an emoji.
bool isInvisible(char32_t character) {
    return character < ' ' || (character >= 0x200B && character < 0x2010) ||
           (character >= 0xFE00 && character < 0xFE10) || character == 0xFEFF;
}

}  // namespace

struct Font::Library {
    FT_Library all = nullptr;
    FT_Face face = nullptr;

    explicit Library(const std::string& file) {
        auto bytes = reinterpret_cast<const FT_Byte*>(file.data());
        if (FT_Init_FreeType(&all) || FT_New_Memory_Face(all, bytes, static_cast<FT_Long>(file.size()), 0, &face))
            Log::error("Font: expected a font, came " + std::to_string(file.size()) + " bytes");
    }
    ~Library() { FT_Done_FreeType(all); }
};

Font::Font() : file_(fontFile()), library_(std::make_unique<Library>(file_)) {}

Font::~Font() = default;

bool Font::select(int size) {
    if (!library_->face || size <= 0) return false;
    if (size != size_) FT_Set_Pixel_Sizes(library_->face, 0, static_cast<FT_UInt>(size));
    size_ = size;
    return true;
}

int Font::advance(char32_t character, int size) {
    if (isInvisible(character) || !select(size)) return 0;
    FT_Fixed width = 0;  // in pixels times 65536
    FT_Get_Advance(library_->face, FT_Get_Char_Index(library_->face, character), FT_LOAD_NO_HINTING, &width);
    constexpr FT_Fixed halfPixel = 0x8000;  // rounds to the next whole pixel
    return static_cast<int>((width + halfPixel) >> 16);
}

Font::Picture Font::draw(char32_t character, int size) {
    if (isInvisible(character) || !select(size)) return {};
    if (FT_Load_Char(library_->face, character, FT_LOAD_NO_HINTING | FT_LOAD_RENDER)) return {};
    const FT_GlyphSlot glyph = library_->face->glyph;
    const FT_Bitmap& drawn = glyph->bitmap;
    int baseLine = static_cast<int>(std::lround(size * ascent));  // counted from the top of the line
    Picture picture{.x = glyph->bitmap_left,
                    .y = baseLine - glyph->bitmap_top,
                    .width = static_cast<int>(drawn.width),
                    .height = static_cast<int>(drawn.rows),
                    .coverage = {}};
    for (int row = 0; row < picture.height; ++row) {
        const uint8_t* firstPixel = drawn.buffer + row * drawn.pitch;
        picture.coverage.insert(picture.coverage.end(), firstPixel, firstPixel + picture.width);
    }
    return picture;
}
