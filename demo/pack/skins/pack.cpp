// The interface's pictures, packed into atlases.
#include "base/files.h"
#include "engine/io/ATF.h"
#include "engine/io/UiPack.h"
#include "skins/Skins.h"
#include "Step.h"

#define STB_RECT_PACK_IMPLEMENTATION
#include <stb/stb_rect_pack.h>

namespace {

constexpr int side = 2048;
constexpr int gap = 1;  // each picture's edge is repeated around it, so that no neighbour shines in when it is scaled

void layWithEdge(Picture& atlas, const Picture& picture, int left, int top) {
    for (int y = -gap; y < picture.height + gap; ++y)
        for (int x = -gap; x < picture.width + gap; ++x) {
            const Colour* row = picture.row(std::clamp(y, 0, picture.height - 1));
            atlas.row(top + y)[left + x] = row[std::clamp(x, 0, picture.width - 1)];
        }
}

std::string keyOf(std::string name) {
    std::replace(name.begin(), name.end(), '.', '/');
    return name == "1" ? name : name + ".png";
}

struct Packer {
    explicit Packer(std::vector<Picture> pictures) : pictures(std::move(pictures)) {
        for (size_t i = 0; i < this->pictures.size(); ++i) {
            const Picture& picture = this->pictures[i];
            places.push_back({static_cast<int>(i), picture.width + gap * 2, picture.height + gap * 2});
        }
    }

    // Fills one atlas after the other until all have their place.
    void pack(UiPack& pack) {
        while (!places.empty()) {
            std::vector<stbrp_node> nodes(side);
            stbrp_context context;
            stbrp_init_target(&context, side, side, nodes.data(), side);
            stbrp_pack_rects(&context, places.data(), static_cast<int>(places.size()));
            auto left = std::partition(places.begin(), places.end(), [](const stbrp_rect& r) { return r.was_packed; });
            if (left == places.begin()) throw std::runtime_error("a skin is larger than an atlas");
            addAtlas(pack, {places.begin(), left});
            places.erase(places.begin(), left);
        }
    }

    void addAtlas(UiPack& pack, const std::vector<stbrp_rect>& placed) {
        std::string name = "ui" + std::to_string(pack.atlases.size());
        Picture atlas(side, side);
        for (const stbrp_rect& place : placed) {
            auto i = static_cast<size_t>(place.id);
            const Picture& picture = pictures[i];
            int x = place.x + gap, y = place.y + gap;
            layWithEdge(atlas, picture, x, y);
            pack.images[keyOf(Skins::all()[i].name)] = {name, x, y, picture.width, picture.height};
        }
        pack.atlases[name].texture = writeATF(atlas.stored());
    }

    std::vector<Picture> pictures;
    std::vector<stbrp_rect> places;
};

void make(const std::string& out) {
    std::vector<Skins::Skin>& skins = Skins::all();
    std::sort(skins.begin(), skins.end(), [](const auto& a, const auto& b) { return a.name < b.name; });
    std::vector<Picture> pictures(skins.size());
    together(skins.size(), [&](size_t i) { pictures[i] = skins[i].draw(); });
    UiPack pack;
    Packer(std::move(pictures)).pack(pack);
    writeFile(out + "/assets/ui_android.dat", writeUiPack(pack));
    writeFile(out + "/assets/unpack/unpack.json", writeUnpackList({}));
}

const Step skins("skins", {"demo/pack/skins", "demo/pack/art"}, make);

}  // namespace
