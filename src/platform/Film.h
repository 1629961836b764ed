#pragma once
#include <memory>
#include <string>

// The moving pictures of an Ogg file with Theora in it. Its sound is a Sound from the same bytes.
class Film {
public:
    explicit Film(std::string file);
    ~Film();

    // In pixels; 0 when it can't be shown.
    int width = 0, height = 0;

    // Paints the picture of this moment over `rgba`, unless it stands there already. False when the film is over.
    bool paint(double seconds, std::string& rgba);

private:
    struct Reader;
    std::unique_ptr<Reader> reader_;
};
