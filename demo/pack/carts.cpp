// Creatures that carry a chest through the camp of the players. The player escorts them.
#include "figures/Model.h"
#include "skins/Skins.h"
#include "Step.h"

namespace {

struct Carrier {
    const char* beast;       // its animation
    float shadow;            // half the width of the shadow in pixels
    int chestWidth;          // in pixels
    int chestHeight;         // of its lower edge above the ground
    bool isUpright = false;  // carries the chest on its back, where it is hidden when the creature faces the player
};
constexpr Carrier carriers[] = {{"antlion_small", 14, 44, 16},
                                {"antlion", 24, 66, 30},
                                {"ice_ant", 24, 66, 30},
                                {"fire_ant", 24, 66, 30},
                                {"minotaur", 22, 74, 70, true}};

const std::vector<Action> actions{{"idle", "stance", {0, 1, 2, 3, 2, 1}},
                                  {"run", "run", {0, 2, 4, 6}},
                                  {"walk", "run", {0, 2, 4, 6}},
                                  {"hit", "hit", {0, 1}},
                                  {"vertigo", "hit", {1, 0}},
                                  {"die", "die", {0, 1, 2, 3, 4, 5}}};

// A frame of the creature with the chest on its back. The picture grows upwards when the chest needs more room.
Sprite withChest(const Carrier& carrier, const Sprite& beast, int direction) {
    Picture chest = scaled(woodenChest(), carrier.chestWidth, carrier.chestWidth * 44 / 52);
    int addedHeight = std::max(0, carrier.chestHeight + chest.height - beast.y);
    int chestX = beast.x - chest.width / 2;
    int chestY = addedHeight + beast.y - carrier.chestHeight - chest.height;
    Picture picture(beast.picture.width, beast.picture.height + addedHeight);
    bool isBehindBeast = carrier.isUpright && direction > Facing::UpRight;
    if (isBehindBeast) picture.draw(chest, chestX, chestY);
    picture.draw(beast.picture, 0, addedHeight);
    if (!isBehindBeast) picture.draw(chest, chestX, chestY);
    return {std::move(picture), beast.x, beast.y + addedHeight};
}

// The frames of a creature with its chest. Actions share frames, so each frame is drawn only once.
class LadenFrames {
public:
    explicit LadenFrames(const Carrier& carrier)
        : carrier_(carrier), beast_({.layers = {std::string("enemies/") + carrier.beast}, .shadow = carrier.shadow}) {}

    const Sprite& frame(const char* action, int index, int direction) {
        const Sprite& bare = beast_.frame(action, index, direction);
        std::pair key(&bare, direction);
        auto known = drawn_.find(key);
        if (known == drawn_.end()) known = drawn_.emplace(key, withChest(carrier_, bare, direction)).first;
        return known->second;
    }

private:
    const Carrier& carrier_;
    Figure beast_;
    std::map<std::pair<const Sprite*, int>, Sprite> drawn_;
};

// Writes all actions of a creature with its chest, each for five directions.
void write(const std::string& out, const Carrier& carrier) {
    LadenFrames beast(carrier);
    ClipWriter writer;
    std::string folder = out + "/assets/icon/npc/android/" + carrier.beast + "_cart/";
    for (const Action& action : actions) {
        Clip clip{.scale = Model::inWorld};
        for (int clipDirection = 0; int direction : Model::allRound) {
            for (int index : action.frames)
                clip.frames.push_back({&beast.frame(action.flare, index, direction), clipDirection});
            ++clipDirection;
        }
        writer.write(folder + action.name, clip);
    }
}

void make(const std::string& out) {
    runInParallel(std::size(carriers), [&](size_t i) { write(out, carriers[i]); });
}

const Step carts("carts", {"demo/pack/carts.cpp", "demo/pack/figures", "demo/pack/art", Flare::root}, make);

}  // namespace
