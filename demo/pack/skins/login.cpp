// The login: its picture, its buttons, and the marks of the servers.
#include "skins/Skins.h"

namespace {

// A gate in the mountain with light behind it.
Picture gate() { return graded(landscape("badlands"), {.gamma = 1.25f, .gain = 1.35f, .saturation = 1.15f}); }

Picture captioned(Picture picture, const char* text, float size, Paint paint) {
    Picture words = lettering(text, {.size = size, .paint = std::move(paint), .rim = 2.5f, .bold = .06f});
    return layCentred(picture, words, picture.width / 2, picture.height / 2);
}

// The way into the game: it glows, slowly, in eight frames.
Picture enterButton() {
    constexpr int width = 300, high = 96, frames = 8;
    Picture all(width, high * frames), rest = button(width - 20, high - 20, rgb(0x9A2A12), 1);
    for (int i = 0; i < frames; ++i) {
        float beat = .5f - .5f * std::cos(static_cast<float>(i) * 6.2831853f / frames);
        Picture frame(width, high);
        Shape edge = slab(10, 10, width - 10, high - 10, 8);
        frame.each([&](int x, int y, Colour) {
            float away = edge({static_cast<float>(x) + .5f, static_cast<float>(y) + .5f});
            return rgb(0xFFB648) * ((.35f + .55f * beat) * std::clamp(1 - away / 10, 0.f, 1.f));
        });
        frame.lay(rest, 10, 10);
        all.lay(captioned(frame, "进入游戏", 38, vertical(rgb(0xFFFFFF), rgb(0xFFCB5A), .1f, .9f)), 0, i * high);
    }
    return all;
}

// How a server is doing: smooth, not open yet, busy, special.
Picture lights() {
    constexpr uint32_t colours[] = {0x58D832, 0x8A8A8A, 0xF0451E, 0xF0B81E};
    Picture all(22 * 4, 22);
    for (int i = 0; i < 4; ++i) {
        Picture light(22, 22);
        fill(light, disc({11, 11}, 8), [&](Point p, float) {
            float shine = std::max(0.f, 1 - std::hypot(p.x - 8.5f, p.y - 8) / 7);
            return mix(rgb(colours[i]) * Colour{.8f, .8f, .8f, 1}, rgb(0xFFFFFF), shine * shine * .9f);
        });
        all.lay(rimmed(light, 1.5f), i * 22, 0);
    }
    return all;
}

Picture newBadge() {
    Picture badge(58, 30);
    fill(badge, slab(0, 0, 58, 30, 6), vertical(rgb(0xF05A2A), rgb(0xB01E0E), 0, 30));
    fill(badge, outline(slab(0, 0, 58, 30, 6), 1.5f), rgb(0xFFE0A0));
    return captioned(badge, "新服", 19, rgb(0xFFFFFF));
}

Picture roundButton(int icon, Colour colour, const char* text) {
    Picture picture(90, 104);
    picture.lay(inRing(sign(icon, 72, colour), 72, 6), 9, 0);
    return layCentred(picture, lettering(text, {.size = 22, .rim = 2.5f}), 45, 88);
}

// Of a class: its sign over its name.
Picture classButton(int icon, Colour colour, const char* name) {
    Picture both = button(112, 134, rgb(0x3E352B), 1), chosen = button(112, 134, rgb(0xA4681F), 1);
    Picture drawn = inRing(sign(icon, 68, colour), 68, 5), words = lettering(name, {.size = 26, .rim = 2.5f});
    for (Picture* state : {&both, &chosen}) layCentred(state->lay(drawn, 22, 16), words, 56, 107);
    return strips({both, chosen});
}

Picture die() {
    Picture picture = button(60, 60, rgb(0x37506B), 1), dots(60, 60);
    fill(dots, slab(16, 16, 44, 44, 6), vertical(rgb(0xFFFDF2), rgb(0xD8C9A8), 16, 44));
    for (Point at : {Point{23, 23}, Point{37, 23}, Point{30, 30}, Point{23, 37}, Point{37, 37}})
        fill(dots, disc(at, 3), rgb(0x8E2417));
    return picture.lay(rimmed(dots, 1.5f), 0, 0);
}

const Skins login{
    {"denglu.beijing", gate},
    {"denglu.beijing_juese",
     [] { return graded(landscape("ice_palace"), {.gain = .75f, .saturation = 1.3f}); }},  // behind the roles
    {"denglu.btn_denglu",
     [] {
         return captioned(button(280, 80, rgb(0x9A2A12), 1), "登录", 36,
                          vertical(rgb(0xFFFFFF), rgb(0xFFCB5A), .1f, .9f));
     }},
    {"denglu.clip_game", enterButton},  // 1 x 8 frames
    {"denglu.clip_yuan", lights},       // 4 frames
    {"denglu.fuwuqi", [] { return plate(460, 66, .9f); }},
    {"denglu.fuwu", [] { return plate(320, 68, .95f); }},
    {"denglu.xinfu", newBadge},
    {"denglu.btn_touzi", die},
    {"denglu.btn_zhan", [] { return classButton(1, rgb(0xA03A1E), "战士"); }},
    {"denglu.btn_fa", [] { return classButton(34, rgb(0x2A5ACF), "法师"); }},
    {"denglu.btn_dao", [] { return classButton(14, rgb(0x2E8A4A), "道士"); }},
    {"denglu.btn_gonggao", [] { return roundButton(28, rgb(0x7A4A1A), "公告"); }},
    {"denglu.btn_kefu", [] { return roundButton(29, rgb(0x2A5A7A), "客服"); }},
};

}  // namespace
