// Writes the ground of all scenes: cut into square textures, which the client loads while the player walks, and a small
// picture of the whole scene.
#include "art/compressed.h"
#include "base/files.h"
#include "engine/io/ATF.h"
#include "engine/io/OnCompFuns.h"
#include "scenes/Scene.h"
#include "Step.h"

#include <ctime>

namespace {

constexpr int side = 256;  // of a texture
constexpr int margin = 8;  // a piece is enlarged with so much of its surroundings, so that no seam shows
constexpr Grade sunlight{.8f, 1.16f, 1.22f};  // lightens the dark colours of the free art

void save(const std::string& path, const Picture& picture) {
    writeFile(path, OnCompFuns::unDoAtf(writeATF(compressed(picture))));
}

// The square piece of the scene in this column and row, enlarged to the size of a texture.
Picture textureOf(const Picture& scene, int column, int row) {
    constexpr int pieceSide = side / Scene::scale, withMargin = pieceSide + 2 * margin;
    Picture piece = scene.cropped({column * pieceSide - margin, row * pieceSide - margin, withMargin, withMargin});
    Picture large = sharpened(scaled(piece, Scene::scale), 1.6f, .7f);
    return large.cropped({margin * Scene::scale, margin * Scene::scale, side, side});
}

// Paints a scene, and writes its textures and the small picture.
void makeScene(const std::string& out, const Plan& plan) {
    Picture scene = colourGraded(Scene(plan).paint(), sunlight);
    constexpr int pieceSide = side / Scene::scale;
    int columns = (scene.width + pieceSide - 1) / pieceSide, rows = (scene.height + pieceSide - 1) / pieceSide;
    std::string id = "s" + std::to_string(plan.id), folder = out + "/assets/map_android_hd/";
    runInParallel(static_cast<size_t>(columns * rows), [&](size_t i) {
        int column = static_cast<int>(i) % columns, row = static_cast<int>(i) / columns;
        std::string name = id + '_' + std::to_string(row) + '_' + std::to_string(column) + ".atf";
        save(folder + id + '/' + name, textureOf(scene, column, row));
    });
    // The client stretches the small picture over the whole scene until the textures are loaded.
    Picture whole = scene.cropped({0, 0, columns * pieceSide, rows * pieceSide});
    save(folder + "android/" + id + "_s.atf", scaled(whole, 1024, 512));
}

// Writes the version of the package. The client keeps the textures of scenes until the version changes, so it contains
// the current minute.
void writeVersion(const std::string& out) {
    constexpr int secondsPerMinute = 60;
    std::string minute = std::to_string(std::time(nullptr) / secondsPerMinute);
    writeFile(out + "/application.json",
              R"({"id": "demo-world", "name": "Demo World", "version": "1.0.)" + minute + "\"}\n");
    writeFile(out + "/assets/config/del.txt", R"(["assets/map_android_hd"])");  // deleted after a change of the version
}

void make(const std::string& out) {
    forEachInParallel(plans(), [&](const Plan& plan) { makeScene(out, plan); });
    writeVersion(out);
}

const Step scenes("scenes", {"demo/pack/scenes", "demo/pack/art", Flare::root}, make);

}  // namespace
