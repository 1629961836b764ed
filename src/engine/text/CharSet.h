#pragma once
#include "engine/text/Font.h"

#include <unordered_map>

class TextureSet;

// A character in one size, in pixels of the screen.
struct CharInstance {
    char32_t txt;
    int16_t fontSize, outline;           // how large it is, and how thick its outline
    int16_t xadvance = 0;                // from here to the next one
    int16_t x = 0, y = 0;                // where its picture lies, from the pen and from the top of the line
    int16_t width = 0, height = 0;       // of the picture
    int16_t u = 0, outlineU = 0, v = 0;  // where it lies in the texture, and its outline beside it
    bool dirty = true;                   // not in the texture yet
};

// All texts share one texture. A character comes into it when it is drawn for the first time in a size, and stays.
class CharSet {
public:
    // All characters of one size and outline, once somebody asked for them.
    class Size {
    public:
        CharInstance& operator[](char32_t character);

    private:
        friend class CharSet;
        Size(Font& font, int fontSize, int outline) : font_(font), fontSize_(fontSize), outline_(outline) {}

        Font& font_;
        const int fontSize_, outline_;
        std::unordered_map<char32_t, CharInstance> chars_;
    };

    static CharSet& getInstance();
    CharSet();

    Size& size(int fontSize, int outline);
    // Puts it into the texture. False when this frame has drawn enough: it comes in one of the next ones.
    bool place(CharInstance& character);

    const std::shared_ptr<TextureSet> tset;
    int version = 1;  // rises when the texture was full and all characters left their places

    // The first pixels of the texture are covered whole, for lines.
    static constexpr int blockWidth = 256, blockHeight = 16;

private:
    struct Row {
        int top, height, right;
    };

    void store(const Font::Picture& picture, int x, int y);
    const Row* reserve(int width, int height);
    Row* addRow(int height);
    void clear();

    Font font_;
    std::vector<std::unique_ptr<Size>> sizes_;
    std::vector<Row> rows_;
    int frame_ = -1, drawn_ = 0;
};
