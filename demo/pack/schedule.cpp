// Pictures of what takes place each day: a small one for the list, and a large one beside it.
#include "base/files.h"
#include "data/World.h"
#include "engine/io/jpeg.h"
#include "skins/Skins.h"
#include "Step.h"

namespace {

constexpr const char* places[] = {"fire_temple", "badlands", "ice_palace"};

void make(const std::string& out) {
    const World world(SOURCE_DIR);
    size_t next = 0;
    for (const auto& [id, row] : world.tables["activity"].fields()) {
        int shift = static_cast<int>(next * 97 % 500);
        Picture place = landscape(places[next++ % std::size(places)]).cut({160 + shift, 180, 780, 240});
        std::string folder = out + "/assets/icon/meirihuodong/";
        auto write = [&](const std::string& name, const Picture& picture) {
            if (!name.empty()) writeFile(folder + name + ".jpg", encodeJpeg(picture.stored(), 88));
        };
        write(row.s("info_img"), scaled(place, 404, 124));
        write(row.s("list_img"), scaled(place.cut({0, 0, 740, 233}), 108, 34));
    }
}

const Step schedule("schedule",
                    {"demo/pack/schedule.cpp", "demo/pack/skins", "demo/pack/art", "demo/data", Flare::root}, make);

}  // namespace
