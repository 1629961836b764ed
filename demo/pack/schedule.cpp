// Pictures of what takes place each day: a small one for the list, and a large one beside it. Each shows its own ground
// and whom one meets there.
#include "base/files.h"
#include "base/number.h"
#include "engine/io/jpeg.h"
#include "figures/Figure.h"
#include "scenes/Scene.h"
#include "Step.h"

namespace {

struct Meeting {
    int activity, scene;
    Point cell;  // what the picture shows
    const char* who;
    Colour tint = {};
};
const Meeting meetings[] = {
    {2, 13700, {29, 24}, "wyvern_adult", rgb(0xE0603A, .6f)},
    {4, 10200, {20, 22}, "antlion"},
    {5, 13700, {29, 16}, "knight"},
    {10, 10100, {40, 24}, "wyvern_water"},
    {12, 10200, {29, 22}, "goblin"},
    {17, 10130, {24, 14}, "skeleton_knight_boss"},
    {18, 10110, {18, 14}, "goblin_elite"},
    {19, 13700, {29, 30}, "wyvern_adult", rgb(0xF0C050, .5f)},
    {26, 10160, {16, 18}, "zombie"},
    {31, 10140, {30, 30}, "wyvern_fire"},
    {58, 13700, {20, 12}, "wyvern_adult"},
    {61, 13700, {43, 33}, "minotaur"},
    {62, 10110, {30, 28}, "wyvern_adult", rgb(0x7AA060, .6f)},
    {63, 10100, {28, 32}, "ice_ant"},
    {64, 10160, {26, 30}, "skeleton"},
    {65, 13700, {14, 12}, "skeleton_mage_boss"},
    {66, 10150, {30, 28}, "wyvern_adult", rgb(0x5A9AD8, .6f)},
    {67, 21501, {18, 14}, "minotaur", rgb(0x8A5AD0, .4f)},
    {68, 10200, {29, 9}, "skeleton_mage_boss"},
    {69, 10140, {43, 21}, "fire_ant"},
    {71, 10120, {12, 18}, "skeleton_archer"},
    {72, 21501, {30, 28}, "antlion"},
    {73, 10110, {30, 28}, "wyvern_adult", rgb(0x7AA060, .6f)},  // the same once more in the evening
};

// Who it is stands in the light on the right, as large as there is room for.
Picture draw(const Meeting& meeting, const Picture& scene, int width, int height) {
    constexpr double enlarged = 1.6, most = 4;
    const std::string_view name = meeting.who;
    const bool isPerson = name == "knight", flies = name.starts_with("wyvern");
    int x = static_cast<int>(meeting.cell.x * Scene::cellWidth),
        y = static_cast<int>(meeting.cell.y * Scene::cellHeight);
    int wide = static_cast<int>(width / enlarged), high = static_cast<int>(height / enlarged), middle = width * 2 / 3;
    Picture picture = scaled(scene.cut({x - wide / 2, y - high / 2, wide, high}), width, height);
    picture.each([&](int column, int row, Colour pixel) {
        float across = static_cast<float>(column - middle) / static_cast<float>(width),
              down = static_cast<float>(row * 2 - height) / static_cast<float>(height * 2);
        pixel *= 1.1f - std::min(.6f, 1.4f * std::hypot(across, down));
        pixel[3] = 1;
        return pixel;
    });
    Figure::Look look{.layers = {(isPerson ? "npcs/" : "enemies/") + std::string(name)},
                      .scale = 1,
                      .shadow = 0,
                      .tint = meeting.tint};
    auto frame = [&] {
        const Picture whole = Figure(look).frame(flies ? "run" : "stance", 0, flies ? 7 : 5).picture;
        return whole.cut(whole.content());
    };
    Picture who = frame();
    look.scale = std::min({height * (flies ? 1.1 : 1.5) / who.height, width * .6 / who.width, most});
    who = frame();
    int top = flies ? (height - who.height) / 2 : std::max(height / 16, height - who.height);
    return picture.lay(who, middle - who.width / 2, top);
}

void make(const std::string& out, const Value& rows) {
    std::vector<Picture> scenes(plans().size());
    together(scenes.size(), [&](size_t i) { scenes[i] = graded(Scene(plans()[i]).paint(), {.8f, 1.16f, 1.22f}); });
    auto sceneOf = [&](const Meeting& meeting) -> const Picture& {
        return scenes[static_cast<size_t>(std::ranges::find(plans(), meeting.scene, &Plan::id) - plans().begin())];
    };
    for (const auto& [id, row] : rows.fields()) {
        auto meeting = std::ranges::find(meetings, toInt(toNumber(id.s())), &Meeting::activity);
        auto write = [&](const std::string& name, int width, int height) {
            if (name.empty()) return;
            if (meeting == std::end(meetings))
                throw std::runtime_error("schedule: nothing is known of " + row.s("name"));
            writeFile(out + "/assets/icon/meirihuodong/" + name + ".jpg",
                      encodeJpeg(draw(*meeting, sceneOf(*meeting), width, height).stored(), 90));
        };
        write(row.s("info_img"), 404, 124);
        write(row.s("list_img"), 108, 34);
    }
}

const Step schedule("schedule",
                    {"demo/pack/schedule.cpp", "demo/pack/scenes", "demo/pack/figures", "demo/pack/art", Flare::root},
                    {"activity", {"name", "info_img", "list_img"}}, make);

}  // namespace
