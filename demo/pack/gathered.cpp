// The plants and stones that players gather, from the rows of the table "grass". A row names either an item, whose icon
// is shown on the ground, or a tile picture of the scenes.
#include "figures/Clip.h"
#include "scenes/things.h"
#include "skins/Skins.h"
#include "Step.h"

namespace {

constexpr Grade sunlight{.8f, 1.16f, 1.22f};  // the same as for the ground of the scenes
constexpr double enlarged = 2;                // the pictures are stored so much larger
constexpr double inWorld = .8;                // and drawn at this scale
constexpr int iconSize = 72;

void writePicture(const std::string& out, const std::string& id, const Sprite& sprite) {
    ClipWriter().write(out + "/assets/icon/npc/android/" + id + "/idle", {{{&sprite, 0}}, inWorld});
}

// Each row becomes an animation with a single frame.
void make(const std::string& out, const Value& rows) {
    for (const auto& [id, row] : rows.fields()) {
        if (!row["icon"].isNull()) {
            constexpr int footX = iconSize / 2, footY = iconSize * 7 / 8;
            writePicture(out, id.s(), {itemIcon(row.i("icon"), iconSize), footX, footY});
        }
        if (!row["tile"].isNull()) {
            const TilePicture& tile = tilePicture(row.i("tile"));
            int footX = static_cast<int>(tile.x * enlarged), footY = static_cast<int>(tile.y * enlarged);
            Picture picture = sharpened(scaled(colourGraded(tile.picture, sunlight), enlarged), 1.6f, .7f);
            writePicture(out, id.s(), {std::move(picture), footX, footY});
        }
    }
}

const Step gathered("gathered",
                    {"demo/pack/gathered.cpp", "demo/pack/scenes", "demo/pack/skins", "demo/pack/art", Flare::root},
                    {"grass", {"icon", "tile"}}, make);

}  // namespace
