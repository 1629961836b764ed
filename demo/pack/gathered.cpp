// Plants and stones that players gather, as they stand in the scenes.
#include "data/World.h"
#include "figures/Clip.h"
#include "scenes/things.h"
#include "Step.h"

namespace {

constexpr Grade sunlight{.8f, 1.16f, 1.22f};  // as for the ground that they stand on
constexpr double enlarged = 2, inWorld = .8;

void make(const std::string& out) {
    const World world(SOURCE_DIR);
    for (const auto& [id, row] : world.tables["grass"].fields()) {
        if (row["tile"].isNull()) continue;
        const TilePicture& tile = tilePicture(row.i("tile"));
        Picture picture = sharpened(scaled(graded(tile.picture, sunlight), enlarged), 1.6f, .7f);
        Sprite sprite(std::move(picture), static_cast<int>(tile.x * enlarged), static_cast<int>(tile.y * enlarged));
        ClipWriter().write(out + "/assets/icon/npc/android/" + id.s() + "/idle", {{{&sprite, 0}}, inWorld});
    }
}

const Step gathered("gathered",
                    {"demo/pack/gathered.cpp", "demo/pack/scenes", "demo/pack/art", "demo/data", Flare::root}, make);

}  // namespace
