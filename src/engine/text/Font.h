#pragma once
#include <string>
#include <vector>

// The only font of the game, with Chinese and Latin characters. It is drawn without hinting, so that letters have the
// same shape in all sizes.
class Font {
public:
    // The picture of a character. `coverage` has one byte for each pixel, row by row. x is the distance from the
    // character's place on its line to the picture, y the distance from the top of the line.
    struct Picture {
        int x = 0, y = 0, width = 0, height = 0;
        std::vector<uint8_t> coverage;
    };

    Font();
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    // The distance from this character to the next one in pixels.
    int advance(char32_t character, int size);
    Picture draw(char32_t character, int size);

private:
    struct Library;
    bool select(int size);

    std::string file_;  // the content of the font file; the font library reads from it whenever it draws a character
    std::unique_ptr<Library> library_;
    int size_ = 0;  // the size in pixels that is selected in the library
};
