// The pictures of the daily activities: a small one for the list, and a large one for the description beside it. Each
// shows the place of the activity, and the monster or NPC that the player meets there.
#include "base/files.h"
#include "base/number.h"
#include "engine/io/jpeg.h"
#include "figures/Figure.h"
#include "scenes/Scene.h"
#include "Step.h"

namespace {

struct Meeting {
    int activity, scene;  // ids
    Point cell;           // the part of the scene that the picture shows
    const char* model;    // of the monster or NPC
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
    {73, 10110, {30, 28}, "wyvern_adult", rgb(0x7AA060, .6f)},  // activity 62 is repeated in the evening
};

// The part of the scene around the meeting. It grows darker with the distance from `lightX`, where the model stands.
Picture placeOf(const Meeting& meeting, const Picture& scene, int width, int height, int lightX) {
    constexpr double enlarged = 1.6;
    int x = static_cast<int>(meeting.cell.x * Scene::cellWidth);
    int y = static_cast<int>(meeting.cell.y * Scene::cellHeight);
    int partWidth = static_cast<int>(width / enlarged), partHeight = static_cast<int>(height / enlarged);
    Picture part = scene.cropped({x - partWidth / 2, y - partHeight / 2, partWidth, partHeight});
    return scaled(part, width, height).mapPixels([&](int column, int row, Colour pixel) {
        float offsetX = static_cast<float>(column - lightX) / static_cast<float>(width);
        float offsetY = static_cast<float>(row * 2 - height) / static_cast<float>(height * 2);
        pixel *= 1.1f - std::min(.6f, 1.4f * std::hypot(offsetX, offsetY));
        pixel[3] = 1;
        return pixel;
    });
}

Picture modelOf(const Figure::Look& look, bool isFlying) {
    Figure figure(look);
    const Picture& frame = isFlying ? figure.frame("run", 0, Facing::DownLeft).picture
                                    : figure.frame("stance", 0, Facing::DownRight).picture;
    return frame.cropped(frame.visibleBox());
}

// The picture of an activity, with the model as large as possible on its right side.
Picture draw(const Meeting& meeting, const Picture& scene, int width, int height) {
    constexpr double largestScale = 4;
    const std::string model = meeting.model;
    const bool isPerson = model == "knight", isFlying = model.starts_with("wyvern");
    int middle = width * 2 / 3;
    Picture picture = placeOf(meeting, scene, width, height, middle);
    Figure::Look look{
        .layers = {(isPerson ? "npcs/" : "enemies/") + model}, .scale = 1, .shadow = 0, .tint = meeting.tint};
    // The first drawing only tells how large the model is.
    Picture drawn = modelOf(look, isFlying);
    look.scale = std::min({height * (isFlying ? 1.1 : 1.5) / drawn.height, width * .6 / drawn.width, largestScale});
    drawn = modelOf(look, isFlying);
    int top = isFlying ? (height - drawn.height) / 2 : std::max(height / 16, height - drawn.height);
    return picture.draw(drawn, middle - drawn.width / 2, top);
}

std::vector<Picture> paintScenes() {
    constexpr Grade sunlight{.8f, 1.16f, 1.22f};
    std::vector<Picture> scenes(plans().size());
    runInParallel(scenes.size(), [&](size_t i) { scenes[i] = colourGraded(Scene(plans()[i]).paint(), sunlight); });
    return scenes;
}

// Draws the pictures that the rows of the activities name.
void make(const std::string& out, const Value& activities) {
    const std::vector<Picture> scenes = paintScenes();
    for (const auto& [id, activity] : activities.fields()) {
        auto meeting = std::ranges::find(meetings, toInt(toNumber(id.s())), &Meeting::activity);
        auto write = [&](const std::string& name, int width, int height) {
            if (name.empty()) return;
            if (meeting == std::end(meetings))
                throw std::runtime_error("schedule: nothing is known of " + activity.s("name"));
            auto plan = std::ranges::find(plans(), meeting->scene, &Plan::id);
            const Picture& scene = scenes[static_cast<size_t>(plan - plans().begin())];
            writeFile(out + "/assets/icon/meirihuodong/" + name + ".jpg",
                      encodeJpeg(draw(*meeting, scene, width, height).toPixels(), 90));
        };
        write(activity.s("info_img"), 404, 124);
        write(activity.s("list_img"), 108, 34);
    }
}

const Step schedule("schedule",
                    {"demo/pack/schedule.cpp", "demo/pack/scenes", "demo/pack/figures", "demo/pack/art", Flare::root},
                    {"activity", {"name", "info_img", "list_img"}}, make);

}  // namespace
