#pragma once
#include "art/Flare.h"

// A tile of the ground with 64 x 32 pixels. i counts to the lower right, j to the lower left.
struct Tile {
    int i = 0, j = 0;
    auto operator<=>(const Tile&) const = default;
};

struct TilePicture {
    Picture picture;
    int x = 0, y = 0;  // the point of the picture that lies on the centre of the tile
};
// The picture with this number. In snow, some numbers have another picture.
const TilePicture& tilePicture(int number, bool isSnowy = false);

// A thing that stands in a scene, such as a house. It can consist of several tile pictures.
struct Thing {
    struct Part {
        Tile place;
        int picture;
        int depth = 0;  // moves the part so many tiles towards the player when things are sorted by their distance
    };
    std::vector<Part> parts;
    Tile footFrom{0, 0}, footTo{0, 0};  // the first and last tile that the thing blocks
    bool isFlat = false;                // it lies on the ground and blocks nothing
};
// The thing with this name. Some have several variants, such as different trees; any number selects one of them.
Thing findThing(const std::string& name, unsigned variant);
