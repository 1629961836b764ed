// Those whom a player chooses from when he makes a character: painted, in the light of their class.
#include "art/draw.h"
#include "art/Flare.h"
#include "figures/Clip.h"
#include "Step.h"

namespace {

constexpr int width = 400, height = 400, levels = 6;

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

// Rays around the head. The figure stands on the middle of the whole picture, so its lower half stays empty.
Picture draw(const Role& role, const Picture& portrait, float light) {
    Picture picture(width, height * 2);
    constexpr float middleX = width / 2.f, middleY = height - 190;
    picture.each([&](int x, int y, Colour) {
        float dx = static_cast<float>(x) - middleX, dy = static_cast<float>(y) - middleY;
        float away = std::hypot(dx, dy) / 195, angle = std::atan2(dy, dx);
        float rays = .75f + .35f * std::sin(angle * 12) * std::sin(angle * 5 + 1);
        float foot = std::clamp((height - static_cast<float>(y)) / 60, 0.f, 1.f);
        return role.light * (std::clamp(1 - away, 0.f, 1.f) * rays * light * foot);
    });
    return picture.lay(portrait, (width - portrait.width) / 2, height - portrait.height);
}

void write(const std::string& out, const Role& role) {
    Picture portrait = Flare::picture("images/portraits/" + std::string(role.portrait) + ".png");
    portrait = scaled(portrait, 340, 340).each([](int x, int y, Colour pixel) {
        float side = static_cast<float>(std::min(x, 339 - x)) / 30, foot = static_cast<float>(340 - y) / 24;
        return pixel * (std::clamp(side, 0.f, 1.f) * std::clamp(foot, 0.f, 1.f));
    });
    // At rest without any light; chosen, it flares up, and then breathes.
    std::vector<Sprite> coming, standing;
    for (float light : {0.f, .5f, 1.f, 1.2f, .9f}) coming.push_back(draw(role, portrait, light));
    for (int i = 0; i < levels; ++i)
        standing.push_back(draw(role, portrait, .7f - .3f * static_cast<float>(i) / (levels - 1)));
    Clip clip;
    for (int i = 0; i < 10; ++i) clip.frames.push_back({&coming[static_cast<size_t>(i / 2)], 0});
    for (int i = 0; i < levels * 4; ++i) {
        int level = i / 2 < levels ? i / 2 : levels * 2 - 1 - i / 2;
        clip.frames.push_back({&standing[static_cast<size_t>(level)], 0});
    }
    ClipWriter().write(out + "/assets/icon/neiguan/android/" + role.name + "/idle", clip);
}

void make(const std::string& out) {
    together(std::size(roles), [&](size_t i) { write(out, roles[i]); });
}

const Step step("roles", {"demo/pack/figures", "demo/pack/art", Flare::root}, make);

}  // namespace
