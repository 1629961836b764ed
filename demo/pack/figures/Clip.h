#pragma once
#include "art/Picture.h"

// One action of a model, as the client plays it.
struct Clip {
    // A frame has its foot point in the middle. Repeating one costs no room.
    struct Frame {
        const Picture* picture;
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
        const Picture* picture;
        Box shown, place;
    };
    struct Texture {
        std::vector<Cell> cells;
        int width = 64, height = 64;
        std::string bytes;
    };
    static Texture makeTexture(const std::vector<const Picture*>& pictures);

    std::map<std::vector<const Picture*>, Texture> textures_;
};
