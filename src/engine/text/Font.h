#pragma once
#include <string>
#include <vector>

// The one font of the game: Chinese and Latin, without hinting, so that letters look alike in every size.
class Font {
public:
    // How one character looks: rows of coverage, beside the pen and below the top of its line.
    struct Picture {
        int x = 0, y = 0, width = 0, height = 0;
        std::vector<uint8_t> coverage;
    };

    Font();
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    // From this character to the next one, in pixels.
    int advance(char32_t character, int size);
    Picture draw(char32_t character, int size);

private:
    struct Library;
    bool select(int size);

    std::string file_;  // the library reads from it as long as it lives
    std::unique_ptr<Library> library_;
    int size_ = 0;
};
