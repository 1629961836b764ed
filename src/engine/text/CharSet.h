#pragma once
#include "engine/text/Font.h"

#include <array>
#include <memory>
#include <vector>

class TextureSet;

// How characters are drawn into the texture. All sizes are in pixels of the screen.
struct GlyphStyle {
    int fontSize, outline;
    int outlineBrightness;  // from 0 for black to 255 for the brightness of the character itself
    bool operator==(const GlyphStyle&) const = default;
};

// A character in one style, and where its picture lies in the texture. All sizes are in pixels of the screen.
struct CharInstance {
    char32_t txt = 0;
    const GlyphStyle* style = nullptr;
    int16_t xadvance = 0;           // the distance to the next character
    int16_t x = 0, y = 0;           // where the picture is drawn, relative to the character's place on its line
    int16_t width = 0, height = 0;  // the size of the picture; 0 for a character without one, such as a space
    int16_t u = 0, v = 0;           // the picture's upper left corner in the texture
    bool dirty = true;              // whether the picture still has to be drawn into the texture
};

// The texture with the pictures of all characters, which all texts share. A character is drawn into it when a text
// shows the character in this style for the first time. It stays there until the texture is full, see `version`.
class CharSet {
public:
    // The characters of one style. They are made when they are looked up for the first time.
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
        // Characters are stored in pages, and only pages that are used exist. They are small, because even a few
        // Chinese texts use characters from everywhere in the character set.
        static constexpr size_t pageSize = 32;
        using Page = std::array<CharInstance, pageSize>;

        Chars(Font& font, const GlyphStyle& style) : font_(font), style_(style) {}
        void addPage(size_t page);
        void markDirty();
        CharInstance& measure(CharInstance& instance, char32_t character);

        Font& font_;
        const GlyphStyle style_;
        std::vector<std::unique_ptr<Page>> pages_;
    };

    static CharSet& getInstance();
    CharSet();

    Chars& chars(const GlyphStyle& style);
    // Draws a character into the texture. Returns false if this frame has drawn too many characters already. The caller
    // has to try again in the next frame.
    bool place(CharInstance& character);

    const std::shared_ptr<TextureSet> tset;
    // Grows when the texture was full and was cleared. All characters then have to be placed again.
    int version = 1;

    // This area in the upper left corner of the texture is fully covered. Underlines are drawn with it.
    static constexpr int blockWidth = 256, blockHeight = 16;

private:
    // The pictures stand in rows. `right` is the end of the last picture in the row.
    struct Row {
        int top, height, right;
    };

    const Row* reserve(int width, int height);
    Row* addRow(int height);
    void copyIntoTexture(const std::string& pixels, int u, int v, int width, int height);
    void clear();

    Font font_;
    std::vector<std::unique_ptr<Chars>> chars_;
    std::vector<Row> rows_;
    int frame_ = -1, drawn_ = 0;  // the last frame in which characters were drawn, and how many
    int cleared_ = 0;             // the frame in which the texture was cleared last
};
