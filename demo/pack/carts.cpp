// Beasts that carry a chest through the camp.
#include "figures/Model.h"
#include "skins/Skins.h"
#include "Step.h"

namespace {

struct Carrier {
    const char* beast;
    float shadow;        // half its width
    int size, back;      // of the chest, and how high it lies over the feet
    bool walks = false;  // upright: who comes towards the player hides what he has on his back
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

Sprite laden(const Carrier& carrier, const Sprite& beast, int direction) {
    Picture chest = scaled(woodenChest(), carrier.size, carrier.size * 44 / 52);
    int up = std::max(0, carrier.back + chest.height - beast.y);  // more than the beast's picture has room for
    Picture all(beast.picture.width, beast.picture.height + up);
    auto layChest = [&] { all.lay(chest, beast.x - chest.width / 2, up + beast.y - carrier.back - chest.height); };
    bool isHidden = carrier.walks && direction > 3;
    if (isHidden) layChest();
    all.lay(beast.picture, 0, up);
    if (!isHidden) layChest();
    return {std::move(all), beast.x, beast.y + up};
}

void make(const std::string& out) {
    together(std::size(carriers), [&](size_t i) {
        const Carrier& carrier = carriers[i];
        std::string name = carrier.beast;
        Figure beast({.layers = {"enemies/" + name}, .shadow = carrier.shadow});
        std::map<std::pair<const Sprite*, int>, Sprite> drawn;
        ClipWriter writer;
        for (const Action& action : actions) {
            Clip clip{.scale = Model::inWorld};
            int stored = 0;
            for (int direction : Model::allRound) {
                for (int index : action.frames) {
                    const Sprite& frame = beast.frame(action.flare, index, direction);
                    auto known = drawn.find({&frame, direction});
                    if (known == drawn.end())
                        known = drawn.emplace(std::pair(&frame, direction), laden(carrier, frame, direction)).first;
                    clip.frames.push_back({&known->second, stored});
                }
                ++stored;
            }
            writer.write(out + "/assets/icon/npc/android/" + name + "_cart/" + action.name, clip);
        }
    });
}

const Step carts("carts", {"demo/pack/carts.cpp", "demo/pack/figures", "demo/pack/art", Flare::root}, make);

}  // namespace
