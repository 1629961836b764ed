#include "art/text.h"

#include "base/text.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace {

constexpr const char* fontPath = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
constexpr float ascent = .86f, lineHeight = 1.1f;  // as parts of the font size

// The loaded font. Each thread has its own, because a FreeType face holds only one drawn glyph at a time.
struct Face {
    FT_Library library = nullptr;
    FT_Face face = nullptr;

    Face() {
        if (FT_Init_FreeType(&library) || FT_New_Face(library, fontPath, 0, &face))
            throw std::runtime_error(std::string("lettering: expected the font ") + fontPath);
    }
    ~Face() { FT_Done_FreeType(library); }
};

// The space in pixels that the rim needs on each side of the text.
int rimSpace(const Lettering& style) { return static_cast<int>(std::ceil(style.rim)); }

// Renders a character into the face's glyph slot. Each byte of its bitmap says how much of a pixel is covered, from 0
// to 255.
FT_GlyphSlot drawGlyph(FT_Face face, char32_t character, const Lettering& style) {
    FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(style.size * 64), 72, 72);
    if (FT_Load_Char(face, character, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP))
        throw std::runtime_error("no such glyph");
    FT_Outline_Embolden(&face->glyph->outline, static_cast<FT_Pos>(style.size * style.bold * 64));
    FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL);
    return face->glyph;
}

// Draws a rendered glyph on the line, with its origin at `x`.
void drawOnLine(Picture& line, const FT_GlyphSlotRec& glyph, int x, const Lettering& style) {
    const FT_Bitmap& bitmap = glyph.bitmap;
    int baseline = rimSpace(style) + static_cast<int>(style.size * ascent);
    int left = x + glyph.bitmap_left, top = baseline - glyph.bitmap_top;
    for (int row = 0; row < static_cast<int>(bitmap.rows); ++row)
        for (int column = 0; column < static_cast<int>(bitmap.width); ++column) {
            int pixelX = left + column, pixelY = top + row;
            if (!line.has(pixelX, pixelY)) continue;
            float coverage = static_cast<float>(bitmap.buffer[row * bitmap.pitch + column]) / 255;
            // The paint counts heights from 0 to 1 over the line.
            Point place{static_cast<float>(pixelX), static_cast<float>(pixelY - rimSpace(style)) / style.size};
            Colour& pixel = line.row(pixelY)[pixelX];
            pixel = over(style.paint.at(place, 0) * coverage, pixel);
        }
}

}  // namespace

Picture lettering(std::string_view text, const Lettering& style) {
    thread_local Face face;
    // The first pass only adds up the widths of the characters, the second one draws them.
    int width = rimSpace(style) * 2;
    for (char32_t character : characters(text))
        width += static_cast<int>(drawGlyph(face.face, character, style)->advance.x >> 6);
    Picture line(width, static_cast<int>(style.size * lineHeight) + rimSpace(style) * 2);
    int x = rimSpace(style);
    for (char32_t character : characters(text)) {
        FT_GlyphSlot glyph = drawGlyph(face.face, character, style);
        drawOnLine(line, *glyph, x, style);
        x += static_cast<int>(glyph->advance.x >> 6);
    }
    return style.rim > 0 ? withRim(line, style.rim, style.rimColour) : line;
}

Picture characterSheet(std::string_view text, int columns, int cellWidth, int cellHeight, const Lettering& style) {
    std::u32string codes = characters(text);
    int count = static_cast<int>(codes.size()), rows = (count + columns - 1) / columns;
    Picture cells(columns * cellWidth, rows * cellHeight);
    for (int i = 0; i < count; ++i) {
        std::string character;
        appendCharacter(character, codes[static_cast<size_t>(i)]);
        Picture drawn = lettering(character, style);
        int left = i % columns * cellWidth, top = i / columns * cellHeight;
        int x = left + (cellWidth - drawn.width) / 2;
        int y = top + (cellHeight - static_cast<int>(style.size)) / 2 - rimSpace(style);
        cells.draw(drawn, x, y);
    }
    return cells;
}

Picture& drawCentred(Picture& below, const Picture& top, int x, int y) {
    return below.draw(top, x - top.width / 2, y - top.height / 2);
}
