#include "art/text.h"

#include "base/files.h"
#include "base/text.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace {

constexpr const char* path = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
constexpr float ascent = .86f, lineHeight = 1.1f;

// One for each thread: a face draws one glyph at a time.
struct Face {
    FT_Library library = nullptr;
    FT_Face face = nullptr;

    Face() {
        if (FT_Init_FreeType(&library) || FT_New_Face(library, path, 0, &face))
            throw std::runtime_error(std::string("lettering: expected the font ") + path);
    }
    ~Face() { FT_Done_FreeType(library); }
};

int reach(const Lettering& style) { return static_cast<int>(std::ceil(style.rim)); }

// The glyph's bitmap is its cover: 0 to 255.
FT_GlyphSlot drawGlyph(FT_Face face, char32_t character, const Lettering& style) {
    FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(style.size * 64), 72, 72);
    if (FT_Load_Char(face, character, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP))
        throw std::runtime_error("no such glyph");
    FT_Outline_Embolden(&face->glyph->outline, static_cast<FT_Pos>(style.size * style.bold * 64));
    FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL);
    return face->glyph;
}

void layGlyph(Picture& line, const FT_GlyphSlotRec& glyph, int x, const Lettering& style) {
    const FT_Bitmap& drawn = glyph.bitmap;
    int left = x + glyph.bitmap_left, top = reach(style) + static_cast<int>(style.size * ascent) - glyph.bitmap_top;
    for (int j = 0; j < static_cast<int>(drawn.rows); ++j)
        for (int i = 0; i < static_cast<int>(drawn.width); ++i) {
            if (!line.has(left + i, top + j)) continue;
            float cover = static_cast<float>(drawn.buffer[j * drawn.pitch + i]) / 255;
            Point place{static_cast<float>(left + i), static_cast<float>(top + j - reach(style)) / style.size};
            Colour& pixel = line.row(top + j)[left + i];
            pixel = over(style.paint.at(place, 0) * cover, pixel);
        }
}

}  // namespace

Picture lettering(std::string_view text, const Lettering& style) {
    thread_local Face face;
    int width = reach(style) * 2;
    for (char32_t character : characters(text))
        width += static_cast<int>(drawGlyph(face.face, character, style)->advance.x >> 6);
    Picture line(width, static_cast<int>(style.size * lineHeight) + reach(style) * 2);
    int x = reach(style);
    for (char32_t character : characters(text)) {
        FT_GlyphSlot glyph = drawGlyph(face.face, character, style);
        layGlyph(line, *glyph, x, style);
        x += static_cast<int>(glyph->advance.x >> 6);
    }
    return style.rim > 0 ? rimmed(line, style.rim, style.rimColour) : line;
}

Picture sheet(std::string_view text, int columns, int cellWidth, int cellHeight, const Lettering& style) {
    std::u32string all = characters(text);
    int count = static_cast<int>(all.size());
    Picture cells(columns * cellWidth, (count + columns - 1) / columns * cellHeight);
    for (int i = 0; i < count; ++i) {
        std::string character;
        appendCharacter(character, all[static_cast<size_t>(i)]);
        Picture drawn = lettering(character, style);
        int x = i % columns * cellWidth + (cellWidth - drawn.width) / 2, y = i / columns * cellHeight;
        cells.lay(drawn, x, y + (cellHeight - static_cast<int>(style.size)) / 2 - reach(style));
    }
    return cells;
}

Picture& layCentred(Picture& below, const Picture& top, int x, int y) {
    return below.lay(top, x - top.width / 2, y - top.height / 2);
}
