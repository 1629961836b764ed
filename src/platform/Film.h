#pragma once
#include <memory>
#include <string>

// Decodes the pictures of a film: an Ogg file in the format Theora. To play its sound as well, make a Sound from the
// bytes of the same file.
class Film {
public:
    explicit Film(std::string file);
    ~Film();

    // The size in pixels. Both are 0 if the file can't be decoded.
    int width = 0, height = 0;

    // Writes the picture of this moment into `rgba`, with 4 bytes for each pixel. Leaves `rgba` unchanged if it has
    // this picture already. Returns false when the film is over. Time can't go backwards.
    bool paint(double seconds, std::string& rgba);

private:
    struct Reader;
    std::unique_ptr<Reader> reader_;
};
