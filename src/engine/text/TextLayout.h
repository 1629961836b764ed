#pragma once
#include "engine/core/Rectangle.h"
#include "engine/text/markup.h"

struct CharInstance;

// Puts characters into lines. Places are given in units of the design; what is drawn lies on whole pixels, so that it
// is sharp.
class TextLayout {
public:
    struct Char {
        char32_t txt;
        TextStyle style;
        double pictureWidth = 0;           // of the picture that stands for it
        CharInstance* instance = nullptr;  // or how it looks

        int x = 0, width = 0, line = 0;  // in pixels
        bool shown = false;
    };
    // Pixels, from the first corner of the text, and from that of the texture. The outline is wider on each side.
    struct Quad {
        int16_t x, y, width, height, u, outlineU, v;
        uint32_t color;  // its bytes are red, green and blue
    };

    void arrange(double glyphScale, int outline);
    // Lists what is to be drawn. False when characters are missing in the texture, which come with the next frames.
    bool fill();

    Rectangle boundaries(const Char& character) const;
    // Between the characters, before the one of this index.
    Rectangle caret(size_t index, int fontSize) const;

    std::vector<Char> chars;
    double width = 100, height = 100, leading = 0, scrollV = 0;
    bool wordWrap = false;
    std::string autoSize = "none";
    int margin = 2;

    double textWidth = 0, textHeight = 0;
    std::vector<Quad> quads;

private:
    struct Line {
        int top, maxFontSize;  // in units of the design
        int width, offsetX;    // in pixels
    };
    void place(Char& character);
    void startLine();
    void finish();
    double top(const Char& character) const;
    int pixels(double units) const;
    void add(const Char& character, int x, int y, const CharInstance& picture);

    std::vector<Line> lines_;
    double scale_ = 1, scroll_ = 0;
    int pen_ = 0;
};
