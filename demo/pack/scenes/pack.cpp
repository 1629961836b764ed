// The ground of each scene, cut into the tiles that the client streams, and small as a whole.
#include "art/compressed.h"
#include "base/files.h"
#include "engine/io/ATF.h"
#include "engine/io/OnCompFuns.h"
#include "scenes/Scene.h"
#include "Step.h"

#include <ctime>

namespace {

constexpr int side = 256;                     // of a tile
constexpr int margin = 8;                     // around a piece before it is enlarged, so that no seam shows
constexpr Grade sunlight{.8f, 1.16f, 1.22f};  // Flare's colours are dark

void save(const std::string& path, const Picture& picture) {
    writeFile(path, OnCompFuns::unDoAtf(writeATF(compressed(picture))));
}

void makeScene(const std::string& out, const Plan& plan) {
    Picture scene = graded(Scene(plan).paint(), sunlight);
    constexpr int part = side / Scene::scale;
    int columns = (scene.width + part - 1) / part, rows = (scene.height + part - 1) / part;
    std::string id = "s" + std::to_string(plan.id), folder = out + "/assets/map_android_hd/";
    together(static_cast<size_t>(columns * rows), [&](size_t i) {
        int column = static_cast<int>(i) % columns, row = static_cast<int>(i) / columns;
        Picture piece = scene.cut({column * part - margin, row * part - margin, part + 2 * margin, part + 2 * margin});
        Picture large = sharpened(scaled(piece, Scene::scale), 1.6f, .7f);
        save(folder + id + '/' + id + '_' + std::to_string(row) + '_' + std::to_string(column) + ".atf",
             large.cut({margin * Scene::scale, margin * Scene::scale, side, side}));
    });
    // Stretched over all tiles, it stands in for those that haven't come yet.
    save(folder + "android/" + id + "_s.atf", scaled(scene.cut({0, 0, columns * part, rows * part}), 1024, 512));
}

// Players keep the tiles that they have seen until they play another version.
void writeVersion(const std::string& out) {
    std::string minute = std::to_string(std::time(nullptr) / 60);
    writeFile(out + "/application.json",
              R"({"id": "demo-world", "name": "Demo World", "version": "1.0.)" + minute + "\"}\n");
    writeFile(out + "/assets/config/del.txt", R"(["assets/map_android_hd"])");
}

void make(const std::string& out) {
    eachTogether(plans(), [&](const Plan& plan) { makeScene(out, plan); });
    writeVersion(out);
}

const Step scenes("scenes", {"demo/pack/scenes", "demo/pack/art", Flare::root}, make);

}  // namespace
