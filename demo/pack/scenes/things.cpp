#include "scenes/things.h"

namespace {

// Things of a single tile picture, each with its variants.
const std::map<std::string, std::vector<int>> simple{
    {"fir", {248, 249, 250, 251}},
    {"leaf", {252, 253, 254, 255}},
    {"palm", {240, 241, 242, 243}},
    {"bare", {244, 245, 246, 247}},
    {"stump", {136, 137}},
    {"rock", {132, 133, 134, 135}},
    {"plant", {112, 113, 114, 115, 116, 117, 118, 119, 120, 121, 122, 123, 124, 125, 126, 127}},
    {"stone", {128, 129, 130, 131}},
    {"crates", {96, 97, 98, 99}},
    {"logs", {100, 101}},
    {"fire", {102}},
    {"anvil", {103}},
    {"fence_i", {104}},
    {"fence_j", {108}},
    {"signpost", {138, 139}},
    {"grave", {140, 141, 142, 143}},
    {"ring", {264}},
    {"portal", {265}},
};
bool isFlat(const std::string& name) {
    return name == "plant" || name == "stone" || name == "ring" || name == "portal";
}

// Things of several tile pictures. Each part has its tile and the number of its picture; then follow the first and the
// last tile that the thing blocks.
const std::map<std::string, Thing> built{
    {"house", {{{{-1, 2}, 208}, {{0, 0}, 211}, {{0, 1}, 210}, {{0, 2}, 209}}, {-1, 0}, {0, 2}}},
    {"cabin", {{{{-2, 1}, 212}, {{-1, 1}, 213}, {{0, 0}, 215}, {{0, 1}, 214}}, {-2, 0}, {0, 1}}},
    {"tent", {{{{0, 1}, 72}, {{0, 0}, 73}}, {0, 0}, {0, 1}}},
    {"shelter", {{{{0, 0}, 74}, {{1, 0}, 75}}, {0, 0}, {1, 0}}},
    {"boat", {{{{0, 0}, 168}, {{1, 0}, 169}, {{2, 0}, 170}}, {0, 0}, {2, 0}}},
    {"ruin",
     {{{{0, 0}, 216}, {{1, 0}, 217}, {{2, 0}, 218}, {{3, 0}, 219}, {{3, -1}, 220}, {{3, -2}, 221}, {{3, -3}, 222}},
      {0, -3},
      {3, 0}}},
    {"tower", {{{{0, 0}, 296, 2}}, {0, -5}, {3, -1}}},
};

constexpr int firstRing = 264, lastRing = 267, tower = 296;

// Removes the piece of grass around a ring of stone. It would only fit a ground of grass.
Picture withoutGrass(Picture picture) {
    for (Colour& pixel : picture.pixels)
        if (pixel[1] > pixel[0] * 1.04f && pixel[1] > pixel[2] * 1.25f) pixel = Colour{};
    return picture;
}

// Makes the red planks of the tower look as old as its stones.
Picture withOldWood(Picture picture) {
    for (Colour& pixel : picture.pixels) {
        bool isRed = pixel[0] >= pixel[1] * 1.3f;
        if (!isRed) continue;
        float light = (pixel[0] + pixel[1] + pixel[2]) / 3;
        pixel = mix(pixel, Colour{light * 1.04f, light, light * .9f, pixel[3]}, .62f);
    }
    return picture;
}

// Reads all tile pictures of a set, such as "grassland", by their numbers.
std::map<int, TilePicture> readTiles(const std::string& set) {
    std::map<int, TilePicture> tiles;
    const Picture* image = nullptr;
    for (const Flare::Line& line : Flare::read("tilesetdefs/tileset_" + set + ".txt")) {
        if (line.key == "img") image = &Flare::picture(line.value);
        if (line.key != "tile") continue;
        std::vector<int> n = line.numbers();  // number, x, y, width, height, centre x, centre y
        int number = n.at(0);
        Picture picture = image->cropped({n.at(1), n.at(2), n.at(3), n.at(4)});
        bool isRing = number >= firstRing && number <= lastRing;
        if (isRing) picture = withoutGrass(std::move(picture));
        if (number == tower) picture = withOldWood(std::move(picture));
        tiles[number] = {std::move(picture), n.at(5), n.at(6)};
    }
    return tiles;
}

}  // namespace

const TilePicture& tilePicture(int number, bool isSnowy) {
    static const std::map<int, TilePicture> grassland = readTiles("grassland"), snow = readTiles("snowplains");
    if (isSnowy) {
        auto found = snow.find(number);
        if (found != snow.end()) return found->second;
    }
    auto found = grassland.find(number);
    if (found == grassland.end()) throw std::runtime_error("there is no tile " + std::to_string(number));
    return found->second;
}

Thing findThing(const std::string& name, unsigned variant) {
    auto thing = built.find(name);
    if (thing != built.end()) return thing->second;
    auto found = simple.find(name);
    if (found == simple.end()) throw std::runtime_error("a scene has no thing called " + name);
    const std::vector<int>& variants = found->second;
    return {{{{0, 0}, variants[variant % variants.size()]}}, {0, 0}, {0, 0}, isFlat(name)};
}
