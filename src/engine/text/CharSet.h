#pragma once
#include "engine/text/Font.h"

#include <array>
#include <memory>
#include <vector>

class TextureSet;

// The size and the outline of characters, in pixels of the screen.
struct GlyphStyle {
    int fontSize, outline;
    int shade;  // how bright the outline is beside the character, of 255
    bool operator==(const GlyphStyle&) const = default;
};

// A character in one style, in pixels of the screen.
struct CharInstance {
    char32_t txt = 0;
    const GlyphStyle* style = nullptr;
    int16_t xadvance = 0;           // from here to the next one
    int16_t x = 0, y = 0;           // where its picture lies, from the pen and from the top of the line
    int16_t width = 0, height = 0;  // of the picture
    int16_t u = 0, v = 0;           // where it lies in the texture
    bool dirty = true;              // not in the texture yet
};

// All texts share one texture. A character comes into it when it is drawn for the first time in a style, and stays.
class CharSet {
public:
    // All characters of a style that somebody asked for.
    class Chars {
    public:
        CharInstance& operator[](char32_t character) {
            size_t page = character / pageSize;
            if (page >= pages_.size() || !pages_[page]) addPage(page);
            CharInstance& instance = (*pages_[page])[character % pageSize];
            return instance.style ? instance : measure(instance, character);
        }

    private:
        friend class CharSet;
        static constexpr size_t pageSize = 32;  // small ones: a few texts use characters from all over a script
        using Page = std::array<CharInstance, pageSize>;

        Chars(Font& font, const GlyphStyle& style) : font_(font), style_(style) {}
        void addPage(size_t page);
        CharInstance& measure(CharInstance& instance, char32_t character);

        Font& font_;
        const GlyphStyle style_;
        std::vector<std::unique_ptr<Page>> pages_;
    };

    static CharSet& getInstance();
    CharSet();

    Chars& chars(const GlyphStyle& style);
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

    const Row* reserve(int width, int height);
    Row* addRow(int height);
    void clear();

    Font font_;
    std::vector<std::unique_ptr<Chars>> chars_;
    std::vector<Row> rows_;
    int frame_ = -1, drawn_ = 0, cleared_ = 0;
};
