// The painted portraits from which a player chooses when he creates a role, with rays of light in the colour of the
// class.
#include "art/draw.h"
#include "art/Flare.h"
#include "figures/Clip.h"
#include "Step.h"

namespace {

constexpr int width = 400, height = 400;
constexpr int portraitSize = 340;
constexpr int lightLevels = 6;  // of the pulsing light around the chosen role

struct Role {
    const char* name;
    const char* portrait;
    Colour light;
};
const Role roles[] = {
    {"xz_1_1", "male01", rgb(0xFF7A2A)}, {"xz_1_2", "female14", rgb(0xFF7A2A)},  // warriors
    {"xz_2_1", "male20", rgb(0x4AA0FF)}, {"xz_2_2", "female15", rgb(0x4AA0FF)},  // mages
    {"xz_3_1", "male06", rgb(0x5AE07A)}, {"xz_3_2", "female12", rgb(0x5AE07A)},  // Taoists
};

// The portrait in front of rays of light. `light` is their brightness. The client puts the middle of the picture at the
// feet of the role, so the lower half stays empty.
Picture draw(const Role& role, const Picture& portrait, float light) {
    Picture picture(width, height * 2);
    constexpr float middleX = width / 2.f, middleY = height - 190;
    picture.mapPixels([&](int x, int y, Colour) {
        float offsetX = static_cast<float>(x) - middleX, offsetY = static_cast<float>(y) - middleY;
        float distance = std::hypot(offsetX, offsetY) / 195, angle = std::atan2(offsetY, offsetX);
        float rays = .75f + .35f * std::sin(angle * 12) * std::sin(angle * 5 + 1);
        float fadeAtFeet = std::clamp((height - static_cast<float>(y)) / 60, 0.f, 1.f);
        return role.light * (std::clamp(1 - distance, 0.f, 1.f) * rays * light * fadeAtFeet);
    });
    return picture.draw(portrait, (width - portrait.width) / 2, height - portrait.height);
}

// The portrait of a role, which fades out at its sides and its lower edge.
Picture portraitOf(const Role& role) {
    const Picture& painted = Flare::picture("images/portraits/" + std::string(role.portrait) + ".png");
    return scaled(painted, portraitSize, portraitSize).mapPixels([](int x, int y, Colour pixel) {
        float sideways = static_cast<float>(std::min(x, portraitSize - 1 - x)) / 30;
        float upwards = static_cast<float>(portraitSize - y) / 24;
        return pixel * (std::clamp(sideways, 0.f, 1.f) * std::clamp(upwards, 0.f, 1.f));
    });
}

// The client shows the first frame for a role that isn't chosen, and plays all of them for the chosen role: the light
// flares up, and then pulses.
void write(const std::string& out, const Role& role) {
    const Picture portrait = portraitOf(role);
    std::vector<Sprite> flaring, pulsing;
    for (float light : {0.f, .5f, 1.f, 1.2f, .9f}) flaring.push_back(draw(role, portrait, light));
    for (int i = 0; i < lightLevels; ++i)
        pulsing.push_back(draw(role, portrait, .7f - .3f * static_cast<float>(i) / (lightLevels - 1)));
    Clip clip;
    auto addTwice = [&](const Sprite& sprite) { clip.frames.insert(clip.frames.end(), 2, {&sprite, 0}); };
    for (const Sprite& sprite : flaring) addTwice(sprite);
    for (const Sprite& sprite : pulsing) addTwice(sprite);
    for (auto sprite = pulsing.rbegin(); sprite != pulsing.rend(); ++sprite) addTwice(*sprite);
    ClipWriter().write(out + "/assets/icon/neiguan/android/" + role.name + "/idle", clip);
}

void make(const std::string& out) {
    runInParallel(std::size(roles), [&](size_t i) { write(out, roles[i]); });
}

const Step step("roles", {"demo/pack/figures", "demo/pack/art", Flare::root}, make);

}  // namespace
