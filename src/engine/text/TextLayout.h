#pragma once
#include "engine/core/Rectangle.h"
#include "engine/text/CharPictures.h"
#include "engine/text/CharSet.h"
#include "engine/text/markup.h"

// Arranges characters in lines. Sizes and places are in units of the interface, unless a comment says pixels.
// Characters are placed on whole pixels of the screen, so that they are sharp.
class TextLayout {
public:
    // A piece of the text in one style. If `pictureWidth` isn't 0, it is a picture of this width instead.
    struct Run {
        TextStyle style;
        double pictureWidth = 0;
    };
    struct Char {
        char32_t txt;
        int run;  // index of the run that the character belongs to
        // Its picture in the texture of all characters. Null if another picture is shown instead of the character.
        CharInstance* instance = nullptr;

        int x = 0, width = 0;  // in pixels
        int line = 0;          // index of its line
        bool shown = false;
    };
    // A rectangle to draw, in pixels. x and y count from the upper left corner of the text, u and v from that of the
    // texture.
    struct Quad {
        int x, y;
        int16_t width, height, u, v;
        uint32_t color;  // its bytes are red, green and blue, see inBytes()
    };

    void clear();
    void append(std::string_view text, const Run& run);
    // Places all characters. `glyphScale` says how many pixels a unit is wide.
    void arrange(double glyphScale);
    // Fills `quads` and `charPictures` with everything that is to be drawn. Returns false if some characters aren't in
    // the texture yet. It then has to be called again in the next frame.
    bool fill();

    const TextStyle& style(const Char& character) const { return runs[character.run].style; }
    Rectangle boundaries(const Char& character) const;
    // The place of the text cursor before the character with this index. On an empty line it is as high as `fontSize`.
    Rectangle caret(size_t index, int fontSize) const;

    std::vector<Run> runs;
    std::vector<Char> chars;
    double width = 100, height = 100, leading = 0, scrollV = 0;
    bool wordWrap = false;
    std::string autoSize = "none";
    int margin = 2;                           // empty space at the left and above the first line
    int outline = 1, outlineBrightness = 51;  // see GlyphStyle
    bool usesCharPictures = false;            // whether some characters are replaced by pictures, see CharPictures

    double textWidth = 0, textHeight = 0;  // the size of the text, which may be larger than the box
    std::vector<Quad> quads;
    std::vector<std::pair<Quad, CharPictures::Cell>> charPictures;

private:
    struct Line {
        int top, maxFontSize;  // in units of the interface
        int width, offsetX;    // in pixels; the offset aligns the line
    };
    void measure(Char& character, CharSet::Chars& glyphs);
    void place(Char& character);
    void wrap(const Char& next);
    void startLine();
    void finish();
    bool addGlyph(CharInstance& glyph, int x, int y, uint32_t color);
    void addCharPicture(const Char& character, int x, int y, uint32_t color);
    void addUnderline(const Char& character, int x, int y, uint32_t color);
    double top(const Char& character) const;
    int pixels(double units) const;

    std::vector<Line> lines_;
    double scale_ = 1;            // pixels for each unit of the interface
    double scroll_ = 0;           // how far the text is moved upwards; 0 or negative
    int pen_ = 0;                 // where the next character is placed, in pixels
    int rightEdge_ = 0;           // of the box, in pixels
    bool hidesOverflow_ = false;  // whether characters beyond the edge are hidden
};
