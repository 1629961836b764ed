// Portraits and names of all NPCs and monsters, from the rows of the table "robot".
#include "base/files.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/ATF.h"
#include "engine/io/jpeg.h"
#include "engine/io/OnCompFuns.h"
#include "figures/Clip.h"
#include "figures/Figure.h"
#include "figures/thumbnail.h"
#include "skins/Skins.h"
#include "Step.h"

namespace {

// Painted portraits, by the name of the model. All other models get a portrait from a frame of their animation.
const std::map<std::string, const char*> portraits{
    {"peasant_man1", "male18"},
    {"peasant_man2", "male14"},
    {"peasant_woman1", "female01"},
    {"peasant_woman2", "female02"},
    {"guild_man1", "male16"},
    {"guild_man2", "male19"},
    {"wandering_trader1", "male03"},
    {"wandering_trader2", "male04"},
    {"knight", "male02"},
    {"hero_warrior", "male05"},
    {"hero_mage", "female03"},
    {"hero_taoist", "male11"},
    {"peddler_goblin", "goblin"},
    {"goblin", "goblin"},
    {"goblin_elite", "goblin"},
};

// A square in the middle of the box, moved to its upper edge.
Box topSquare(Box box, int size) { return {box.x + (box.width - size) / 2, box.y, size, size}; }
Box middleSquare(Box box, int size) {
    return {box.x + (box.width - size) / 2, box.y + (box.height - size) / 2, size, size};
}

// The head of a dragon lies in the middle of its picture when it flies to the left.
Picture headOfDragon(Figure& dragon) {
    const Picture& flying = dragon.frame("run", 0, Facing::DownLeft).picture;
    Box visible = flying.visibleBox();
    int size = visible.height * 3 / 4;
    return flying.cropped({visible.x + visible.width / 8, visible.y + visible.height / 8, size, size});
}

// A part of the model's animation that shows its head.
Picture headOf(const std::string& model) {
    if (model == "chest") return Flare::picture("images/tilesets/tileset_dungeon.png").cropped({645, 806, 30, 29});
    Figure figure({.layers = {"enemies/" + model}, .scale = 4, .shadow = 0});
    if (model.starts_with("wyvern")) return headOfDragon(figure);
    // A standing skeleton holds its sword out, which would make the picture too wide.
    const bool isSkeleton = model.starts_with("skeleton");
    const Picture& whole = isSkeleton ? figure.frame("run", 0, Facing::Down).picture
                                      : figure.frame("stance", 0, Facing::DownRight).picture;
    Box visible = whole.visibleBox();
    bool isUpright = visible.height > visible.width;
    if (isUpright) return whole.cropped(topSquare(visible, std::min(visible.width, visible.height * 2 / 3)));
    // Animals are shown from the front and nearly whole. They are lighter than in the world, because their legs are
    // thin.
    constexpr Grade lightened{.7f, 1.3f, 1.1f};
    const Picture& front = figure.frame("stance", 0, Facing::Down).picture;
    visible = front.visibleBox();
    int size = std::max(visible.width * 3 / 4, visible.height);
    return colourGraded(front.cropped(middleSquare(visible, size)), lightened);
}

}  // namespace

Picture portraitOf(const std::string& model, int size) {
    // A statue, and a creature with a cart, show the portrait of the model without them.
    std::string plainModel = model.substr(0, std::min(model.find("_statue"), model.find("_cart")));
    auto painted = portraits.find(plainModel);
    Picture portrait = painted == portraits.end()
                           ? headOf(plainModel)
                           : Flare::picture("images/portraits/" + std::string(painted->second) + ".png");
    Picture background(size, size);
    background.mapPixels([&](int x, int y, Colour) {
        float middle = static_cast<float>(size) / 2;
        float distance = std::hypot(static_cast<float>(x) - middle, static_cast<float>(y) - middle) / middle;
        return mix(rgb(0x7A6A52), rgb(0x2E2A26), std::min(distance, 1.f));
    });
    return background.draw(scaled(portrait, size, size), 0, 0);
}

namespace {

// The name that is shown over the NPC's head. Its lower edge stands on the head.
void writeName(const std::string& path, const std::string& name) {
    Sprite words = lettering(name, {.size = 21, .paint = gradient(rgb(0xF6FFF0), rgb(0xA8DCC0), .15f, .85f)});
    words.y = words.picture.height;
    Clip clip{.frames = {{&words, 0}}};
    ClipWriter().write(path, clip);
}

// The title of the page that opens when the player talks to an NPC.
void writeTitle(const std::string& out, const std::string& name, const std::string& text) {
    writeFile(out + "/assets/png_m/comp/biaoti/" + name + ".jpg", encodePng(lettering(text, {.size = 28}).toPixels()));
}

// Writes all pictures of an NPC or monster.
void write(const std::string& out, const std::string& id, const Value& row) {
    constexpr int levelOfPictureNames = 1;  // the client shows the names of these NPCs as pictures
    std::string assets = out + "/assets/", model = row.s("jid", id);
    if (row.i("lvl") == levelOfPictureNames) writeName(assets + "icon/npc_name/android/" + id, row.s("name"));
    writeTitle(out, id, row.s("name"));
    writeFile(assets + "img/android/renwu/" + model + ".jpg", encodeJpeg(portraitOf(model, 256).toPixels(), 90));
    Picture bossIcon = framedByRing(portraitOf(model, 120), 128, 8);
    writeFile(assets + "icon/boss/android/" + model + ".atf", OnCompFuns::unDoAtf(writeATF(bossIcon.toPixels())));
    // The spirit that a defeated monster leaves: on cards, in the bag and on the ground.
    Picture spirit = framedByRing(portraitOf(model, 60), 64, 4);
    writeFile(assets + "icon/boss/android/" + id + ".atf", OnCompFuns::unDoAtf(writeATF(spirit.toPixels())));
    writeIcon(out, "spirit_" + model, spirit);
}

void writePng(const std::string& out, const char* name, const Picture& picture) {
    writeFile(out + "/assets/png_m/comp/" + name + ".jpg", encodePng(picture.toPixels()));
}

void make(const std::string& out, const Value& rows) {
    for (const auto& [id, row] : rows.fields()) write(out, id.s(), row);
    writeTitle(out, "shouling", "首领之家");  // the title for all floors of the home of bosses
    // The health bars over the heads. Their frame is so dark and transparent that an empty bar hardly shows.
    constexpr int height = 3;
    writePng(out, "xiaohong", Picture(50, height, rgb(0xFF5238)));      // red
    writePng(out, "xiaohuang", Picture(50, height, rgb(0xF0B020)));     // yellow
    writePng(out, "xiaohuanglan", Picture(50, height, rgb(0x3CB8F0)));  // blue
    writePng(out, "xiaokuang", Picture(52, 4, rgb(0x140C08, .4f)));     // the frame
}

const Step people("people",
                  {"demo/pack/people.cpp", "demo/pack/figures", "demo/pack/skins", "demo/pack/art", Flare::root},
                  {"robot", {"jid", "lvl", "name"}}, make);

}  // namespace
