#pragma once
#include "art/Flare.h"

// The ground and what stands on it, in tiles of 64 x 32 pixels: i goes down to the right, j down to the left.
struct Tile {
    int i = 0, j = 0;
    auto operator<=>(const Tile&) const = default;
};

struct TilePicture {
    Picture picture;
    int x = 0, y = 0;  // of the tile's centre in the picture
};
// Grass has the same numbers under snow; what doesn't grow there is as everywhere.
const TilePicture& tilePicture(int number, bool isSnowy = false);

// Something that is put together from tile pictures. Nobody walks on its foot.
struct Thing {
    struct Part {
        Tile place;
        int picture;
        int depth = 0;  // how many tiles nearer its foot comes than the place
    };
    std::vector<Part> parts;
    Tile footFrom{0, 0}, footTo{0, 0};  // both belong to the foot
    bool isFlat = false;                // one walks over it
};
// By name; of a kind with several pictures, number `choice`.
Thing findThing(const std::string& name, unsigned choice);
