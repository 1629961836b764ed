// Plants and stones that players gather, as they stand in the scenes.
#include "figures/Clip.h"
#include "scenes/things.h"
#include "skins/Skins.h"
#include "Step.h"

namespace {

constexpr Grade sunlight{.8f, 1.16f, 1.22f};  // as for the ground that they stand on
constexpr double enlarged = 2, inWorld = .8;
constexpr int iconSize = 72;

void make(const std::string& out, const Value& rows) {
    for (const auto& [id, row] : rows.fields()) {
        auto write = [&out, &id](const Sprite& sprite) {
            ClipWriter().write(out + "/assets/icon/npc/android/" + id.s() + "/idle", {{{&sprite, 0}}, inWorld});
        };
        if (!row["icon"].isNull()) write({itemIcon(row.i("icon"), iconSize), iconSize / 2, iconSize * 7 / 8});
        if (row["tile"].isNull()) continue;
        const TilePicture& tile = tilePicture(row.i("tile"));
        Picture picture = sharpened(scaled(graded(tile.picture, sunlight), enlarged), 1.6f, .7f);
        write({std::move(picture), static_cast<int>(tile.x * enlarged), static_cast<int>(tile.y * enlarged)});
    }
}

const Step gathered("gathered",
                    {"demo/pack/gathered.cpp", "demo/pack/scenes", "demo/pack/skins", "demo/pack/art", Flare::root},
                    {"grass", {"icon", "tile"}}, make);

}  // namespace
