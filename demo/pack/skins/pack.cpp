// Draws all pictures of the interface, and packs them into large textures (atlases).
#include "base/files.h"
#include "base/text.h"
#include "engine/io/ATF.h"
#include "engine/io/OnCompFuns.h"
#include "engine/io/UiPack.h"
#include "skins/Skins.h"
#include "Step.h"

#include <bit>

#define STB_RECT_PACK_IMPLEMENTATION
#include <stb/stb_rect_pack.h>

namespace {

constexpr int side = 2048;  // of an atlas
constexpr int gap = 1;      // around each picture

// Repeats the edge of the picture around it. So no colour of a neighbouring picture appears at the edge when the GPU
// scales the picture.
void drawWithEdge(Picture& atlas, const Picture& picture, int left, int top) {
    for (int y = -gap; y < picture.height + gap; ++y)
        for (int x = -gap; x < picture.width + gap; ++x) {
            const Colour* row = picture.row(std::clamp(y, 0, picture.height - 1));
            atlas.row(top + y)[left + x] = row[std::clamp(x, 0, picture.width - 1)];
        }
}

// The key of a picture in the files: "comp/lock.png" for "comp.lock".
std::string keyOf(std::string name) {
    std::replace(name.begin(), name.end(), '.', '/');
    return name == "1" ? name : name + ".png";
}

// Pictures as large as the screen get a file of their own, so that they are loaded only when they are shown.
bool hasOwnFile(const Picture& picture) { return picture.width > side / 2; }

void writeOwnFile(const std::string& out, UnpackList& list, const std::string& key, const Picture& picture) {
    auto width = std::bit_ceil(static_cast<uint32_t>(picture.width));
    auto height = std::bit_ceil(static_cast<uint32_t>(picture.height));
    list[key] = {picture.width, picture.height, static_cast<int>(width), static_cast<int>(height)};
    std::string path = replaceAll(out + "/assets/unpack/android/" + key, ".png", ".atf");
    writeFile(path, OnCompFuns::unDoAtf(writeATF(picture.toPixels())));
}

// Distributes the small pictures over atlases. Pictures that look the same share a place.
struct Packer {
    explicit Packer(std::vector<Picture> drawn) : pictures(std::move(drawn)) {
        std::unordered_map<std::string, size_t> firstByContent;
        for (size_t i = 0; i < pictures.size(); ++i) {
            const Picture& picture = pictures[i];
            if (hasOwnFile(picture)) continue;
            size_t first = firstByContent.emplace(picture.toPixels().bytes, i).first->second;
            keys[first].push_back(keyOf(Skins::all()[i].name));
            if (first == i) places.push_back({static_cast<int>(i), picture.width + gap * 2, picture.height + gap * 2});
        }
    }

    // Fills one atlas after the other until each picture has a place.
    void pack(UiPack& pack) {
        while (!places.empty()) {
            std::vector<stbrp_node> nodes(side);
            stbrp_context context;
            stbrp_init_target(&context, side, side, nodes.data(), side);
            stbrp_pack_rects(&context, places.data(), static_cast<int>(places.size()));
            auto isPlaced = [](const stbrp_rect& place) { return place.was_packed; };
            auto remaining = std::partition(places.begin(), places.end(), isPlaced);
            if (remaining == places.begin()) throw std::runtime_error("a skin is larger than an atlas");
            addAtlas(pack, {places.begin(), remaining});
            places.erase(places.begin(), remaining);
        }
    }

    void addAtlas(UiPack& pack, const std::vector<stbrp_rect>& placed) {
        std::string name = "ui" + std::to_string(pack.atlases.size());
        Picture atlas(side, side);
        for (const stbrp_rect& place : placed) {
            auto i = static_cast<size_t>(place.id);
            const Picture& picture = pictures[i];
            int x = place.x + gap, y = place.y + gap;
            drawWithEdge(atlas, picture, x, y);
            for (const std::string& key : keys[i]) pack.images[key] = {name, x, y, picture.width, picture.height};
        }
        pack.atlases[name].texture = Value::bytes(writeATF(atlas.toPixels()));
    }

    std::vector<Picture> pictures;
    std::map<size_t, std::vector<std::string>> keys;  // of the pictures that share the place of this picture
    std::vector<stbrp_rect> places;  // those that aren't in an atlas yet; the id is the picture's index
};

// Sorts the pictures by name, so that the atlases are always the same. Throws when two have the same name.
void sortSkins(std::vector<Skins::Skin>& skins) {
    std::sort(skins.begin(), skins.end(), [](const auto& a, const auto& b) { return a.name < b.name; });
    auto hasSameName = [](const auto& a, const auto& b) { return a.name == b.name; };
    auto twin = std::adjacent_find(skins.begin(), skins.end(), hasSameName);
    if (twin != skins.end()) throw std::runtime_error("there are two skins called " + twin->name);
}

// Draws all pictures of the interface. Large ones get a file of their own, the others go into the atlases.
void make(const std::string& out) {
    std::vector<Skins::Skin>& skins = Skins::all();
    sortSkins(skins);
    std::vector<Picture> pictures(skins.size());
    runInParallel(skins.size(), [&](size_t i) { pictures[i] = skins[i].draw(); });
    UnpackList largePictures;
    for (size_t i = 0; i < skins.size(); ++i)
        if (hasOwnFile(pictures[i])) writeOwnFile(out, largePictures, keyOf(skins[i].name), pictures[i]);
    writeFile(out + "/assets/unpack/unpack.json", writeUnpackList(largePictures));
    UiPack pack;
    Packer(std::move(pictures)).pack(pack);
    writeFile(out + "/assets/ui_android.dat", writeUiPack(pack));
}

const Step skins("skins", {"demo/pack/skins", "demo/pack/art", "demo/pack/figures"}, make);

}  // namespace
