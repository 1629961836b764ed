#pragma once
#include "art/Picture.h"

// A picture with an anchor: the point of the picture that the client puts at the sprite's position. It is the feet of a
// figure, and the middle of everything else.
struct Sprite {
    Sprite(Picture drawn) : picture(std::move(drawn)), x(picture.width / 2), y(picture.height / 2) {}
    Sprite(Picture drawn, int x, int y) : picture(std::move(drawn)), x(x), y(y) {}
    Picture picture;
    int x, y;
};

// The animation for one action of a model, such as "run".
struct Clip {
    // A sprite that is used by several frames is stored only once.
    struct Frame {
        const Sprite* sprite;
        int direction;
    };
    std::vector<Frame> frames;  // all frames of the first direction, then those of the second, and so on
    double scale = 1;           // at which the client draws the pictures
};

// Writes the actions of one model. The texture of an action is reused for another action that consists of the same
// sprites.
class ClipWriter {
public:
    // Writes PATH.wdp with the texture, and PATH.dat with the place of each frame in it.
    void write(const std::string& path, const Clip& clip);

private:
    struct Cell {
        const Sprite* sprite;
        Box visible;  // the part of the sprite that isn't transparent
        Box place;    // of this part in the texture
    };
    struct Texture {
        std::vector<Cell> cells;
        int width = 64, height = 64;
        std::string bytes;  // the compressed image
    };
    static Texture makeTexture(const std::vector<const Sprite*>& sprites);

    std::map<std::vector<const Sprite*>, Texture> textures_;
};
