#pragma once
#include "engine/core/Rectangle.h"
#include "engine/text/GlyphStrips.h"
#include "engine/text/markup.h"

struct CharInstance;

// Puts characters into lines. Places are given in units of the design; what is drawn lies on whole pixels, so that it
// is sharp.
class TextLayout {
public:
    // Characters of one style, or a picture between them.
    struct Run {
        TextStyle style;
        double pictureWidth = 0;
    };
    struct Char {
        char32_t txt;
        int run;
        CharInstance* instance = nullptr;  // how it looks, unless it stands for a picture

        int x = 0, width = 0, line = 0;  // in pixels
        bool shown = false;
    };
    // Pixels, from the first corner of the text, and from that of the texture.
    struct Quad {
        int x, y;
        int16_t width, height, u, v;
        uint32_t color;  // its bytes are red, green and blue
    };

    void clear();
    void append(std::string_view text, const Run& run);
    void arrange(double glyphScale);
    // Lists what is to be drawn. False when characters are missing in the texture, which come with the next frames.
    bool fill();

    const TextStyle& style(const Char& character) const { return runs[character.run].style; }
    Rectangle boundaries(const Char& character) const;
    // Between the characters, before the one of this index.
    Rectangle caret(size_t index, int fontSize) const;

    std::vector<Run> runs;
    std::vector<Char> chars;
    double width = 100, height = 100, leading = 0, scrollV = 0;
    bool wordWrap = false;
    std::string autoSize = "none";
    int margin = 2;
    int outline = 1, shade = 51;  // of the characters, see GlyphStyle
    bool takesStrips = false;     // some characters may be pictures

    double textWidth = 0, textHeight = 0;
    std::vector<Quad> quads;
    std::vector<std::pair<Quad, GlyphStrips::Cell>> strips;

private:
    struct Line {
        int top, maxFontSize;  // in units of the design
        int width, offsetX;    // in pixels
    };
    void place(Char& character);
    void wrap(const Char& next);
    void startLine();
    void finish();
    double top(const Char& character) const;
    int pixels(double units) const;

    std::vector<Line> lines_;
    double scale_ = 1, scroll_ = 0;
    int pen_ = 0, edge_ = 0;  // in pixels
    bool isCut_ = false;      // what goes beyond the edge isn't shown
};
