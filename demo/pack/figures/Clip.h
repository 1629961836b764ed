#pragma once
#include "art/Picture.h"

// A picture, and the point in it that is put where the client says: the feet of a figure, the middle of all else.
struct Sprite {
    Sprite(Picture drawn) : picture(std::move(drawn)), x(picture.width / 2), y(picture.height / 2) {}
    Sprite(Picture drawn, int x, int y) : picture(std::move(drawn)), x(x), y(y) {}
    Picture picture;
    int x, y;
};

// One action of a model, as the client plays it.
struct Clip {
    // Repeating a sprite costs no room.
    struct Frame {
        const Sprite* sprite;
        int direction;
    };
    std::vector<Frame> frames;  // of the first direction, then of the next
    double scale = 1;           // it is drawn at
};

// Writes the actions of one model. Those that show the same pictures share the work of making a texture.
class ClipWriter {
public:
    // PATH.dat says where each frame lies in the texture beside it, and where it stands.
    void write(const std::string& path, const Clip& clip);

private:
    struct Cell {
        const Sprite* sprite;
        Box shown, place;
    };
    struct Texture {
        std::vector<Cell> cells;
        int width = 64, height = 64;
        std::string bytes;
    };
    static Texture makeTexture(const std::vector<const Sprite*>& sprites);

    std::map<std::vector<const Sprite*>, Texture> textures_;
};
