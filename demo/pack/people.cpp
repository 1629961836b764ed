// Faces and names of those who stand in the world, as the table "robot" lists them.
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

// Who was painted. The others show what they look like in the world.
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

Picture head(const std::string& model) {
    if (model == "chest") return Flare::picture("images/tilesets/tileset_dungeon.png").cut({645, 806, 30, 29});
    Figure figure({.layers = {"enemies/" + model}, .scale = 4, .shadow = 0});
    if (model.starts_with("wyvern")) {  // in flight, with its head in the middle
        const Picture& flying = figure.frame("run", 0, 7).picture;
        Box shown = flying.content();
        return flying.cut(
            {shown.x + shown.width / 8, shown.y + shown.height / 8, shown.height * 3 / 4, shown.height * 3 / 4});
    }
    const bool isBony = model.starts_with("skeleton");  // and reaches out with its sword when it stands
    const Picture& whole = isBony ? figure.frame("run", 0, 6).picture : figure.frame("stance", 0, 5).picture;
    Box shown = whole.content();
    if (shown.height > shown.width) {
        int size = std::min(shown.width, shown.height * 2 / 3);
        return whole.cut({shown.x + (shown.width - size) / 2, shown.y, size, size});
    }
    // Animals from the front and nearly whole, and lighter than on the ground: their legs are thin.
    constexpr Grade lit{.7f, 1.3f, 1.1f};
    const Picture& front = figure.frame("stance", 0, 6).picture;
    shown = front.content();
    int size = std::max(shown.width * 3 / 4, shown.height);
    return graded(front.cut({shown.x + (shown.width - size) / 2, shown.y + (shown.height - size) / 2, size, size}),
                  lit);
}

}  // namespace

Picture face(const std::string& model, int size) {
    std::string who = model.substr(0, std::min(model.find("_statue"), model.find("_cart")));
    auto painted = portraits.find(who);
    Picture drawn = painted == portraits.end()
                        ? head(who)
                        : Flare::picture("images/portraits/" + std::string(painted->second) + ".png");
    Picture ground(size, size);
    ground.each([&](int x, int y, Colour) {
        float middle = static_cast<float>(size) / 2;
        float away = std::hypot(static_cast<float>(x) - middle, static_cast<float>(y) - middle) / middle;
        return mix(rgb(0x7A6A52), rgb(0x2E2A26), std::min(away, 1.f));
    });
    return ground.lay(scaled(drawn, size, size), 0, 0);
}

namespace {

// The lowest level says that the name over a head is a picture. It stands on the head, and isn't taken for a button's.
void writeName(const std::string& path, const std::string& name) {
    Sprite words = lettering(name, {.size = 21, .paint = vertical(rgb(0xF6FFF0), rgb(0xA8DCC0), .15f, .85f)});
    words.y = words.picture.height;
    Clip clip{.frames = {{&words, 0}}};
    ClipWriter().write(path, clip);
}

// Of the page of an NPC.
void writeTitle(const std::string& out, const std::string& name, const std::string& text) {
    writeFile(out + "/assets/png_m/comp/biaoti/" + name + ".jpg", encodePng(lettering(text, {.size = 28}).stored()));
}

void write(const std::string& out, const std::string& id, const Value& row) {
    std::string assets = out + "/assets/", model = row.s("jid", id);
    if (row.i("lvl") == 1) writeName(assets + "icon/npc_name/android/" + id, row.s("name"));
    writeTitle(out, id, row.s("name"));
    writeFile(assets + "img/android/renwu/" + model + ".jpg", encodeJpeg(face(model, 256).stored(), 90));
    Picture small = inRing(face(model, 120), 128, 8);
    writeFile(assets + "icon/boss/android/" + model + ".atf", OnCompFuns::unDoAtf(writeATF(small.stored())));
    // What lives on of it: on cards, in bags and on the ground.
    Picture spirit = inRing(face(model, 60), 64, 4);
    writeFile(assets + "icon/boss/android/" + id + ".atf", OnCompFuns::unDoAtf(writeATF(spirit.stored())));
    writeIcon(out, "spirit_" + model, spirit);
}

void make(const std::string& out, const Value& rows) {
    for (const auto& [id, row] : rows.fields()) write(out, id.s(), row);
    writeTitle(out, "shouling", "首领之家");  // of all its floors
    // The bars over the heads: a frame, which hardly shows while it is empty, and what fills it.
    for (auto [name, height, colour] :
         {std::tuple{"xiaohong", 3, 0xFF5238}, {"xiaohuang", 3, 0xF0B020}, {"xiaohuanglan", 3, 0x3CB8F0}})
        writeFile(out + "/assets/png_m/comp/" + name + ".jpg",
                  encodePng(Picture(50, height, rgb(static_cast<uint32_t>(colour))).stored()));
    writeFile(out + "/assets/png_m/comp/xiaokuang.jpg", encodePng(Picture(52, 4, rgb(0x140C08, .4f)).stored()));
}

const Step people("people",
                  {"demo/pack/people.cpp", "demo/pack/figures", "demo/pack/skins", "demo/pack/art", Flare::root},
                  {"robot", {"jid", "lvl", "name"}}, make);

}  // namespace
