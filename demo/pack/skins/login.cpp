// Pictures for the login, the list of servers, and the creation of a role.
#include "skins/Skins.h"

namespace {

// The background of the login: a gate in the mountains with light behind it.
Picture gate() { return colourGraded(landscape("badlands"), {.gamma = 1.25f, .gain = 1.35f, .saturation = 1.15f}); }

Picture withCaption(Picture picture, const char* text, float size, Paint paint) {
    Picture words = lettering(text, {.size = size, .paint = std::move(paint), .rim = 2.5f, .bold = .06f});
    return drawCentred(picture, words, picture.width / 2, picture.height / 2);
}

// The button that enters the game. It glows and fades slowly, in eight frames from top to bottom.
Picture enterButton() {
    constexpr int width = 300, height = 96, frames = 8, margin = 10;
    Picture column(width, height * frames), face = button(width - 2 * margin, height - 2 * margin, rgb(0x9A2A12), 1);
    Shape edge = roundedBox(margin, margin, width - margin, height - margin, 8);
    for (int i = 0; i < frames; ++i) {
        float strength = .5f - .5f * std::cos(static_cast<float>(i) * 6.2831853f / frames);
        Picture frame(width, height);
        frame.mapPixels([&](int x, int y, Colour) {
            float distance = edge({static_cast<float>(x) + .5f, static_cast<float>(y) + .5f});
            return rgb(0xFFB648) * ((.35f + .55f * strength) * std::clamp(1 - distance / 10, 0.f, 1.f));
        });
        frame.draw(face, margin, margin);
        Paint golden = gradient(rgb(0xFFFFFF), rgb(0xFFCB5A), .1f, .9f);
        column.draw(withCaption(frame, "进入游戏", 38, golden), 0, i * height);
    }
    return column;
}

// The lights for the state of a server, side by side: available, closed, busy, special.
Picture stateLights() {
    constexpr uint32_t colours[] = {0x58D832, 0x8A8A8A, 0xF0451E, 0xF0B81E};
    constexpr int size = 22;
    Picture row(size * 4, size);
    for (int x = 0; uint32_t colour : colours) {
        Picture light(size, size);
        fill(light, disc({11, 11}, 8), [&](Point p, float) {
            float shine = std::max(0.f, 1 - std::hypot(p.x - 8.5f, p.y - 8) / 7);
            return mix(rgb(colour) * Colour{.8f, .8f, .8f, 1}, rgb(0xFFFFFF), shine * shine * .9f);
        });
        row.draw(withRim(light, 1.5f), x, 0);
        x += size;
    }
    return row;
}

// Marks a new server.
Picture newBadge() {
    Picture badge(58, 30);
    fill(badge, roundedBox(0, 0, 58, 30, 6), gradient(rgb(0xF05A2A), rgb(0xB01E0E), 0, 30));
    fill(badge, outline(roundedBox(0, 0, 58, 30, 6), 1.5f), rgb(0xFFE0A0));
    return withCaption(badge, "新服", 19, rgb(0xFFFFFF));
}

Picture roundButton(int icon, Colour colour, const char* text) {
    Picture picture(90, 104);
    picture.draw(framedByRing(skillIcon(icon, 72, colour), 72, 6), 9, 0);
    return drawCentred(picture, lettering(text, {.size = 22, .rim = 2.5f}), 45, 88);
}

// A button that selects a class: its sign, and below it its name. Its second state is for the selected class.
Picture classButton(int icon, Colour colour, const char* name) {
    Picture atRest = button(112, 134, rgb(0x3E352B), 1), selected = button(112, 134, rgb(0xA4681F), 1);
    Picture sign = framedByRing(skillIcon(icon, 68, colour), 68, 5);
    Picture words = lettering(name, {.size = 26, .rim = 2.5f});
    for (Picture* state : {&atRest, &selected}) {
        state->draw(sign, 22, 16);
        drawCentred(*state, words, 56, 107);
    }
    return stacked({atRest, selected});
}

// The button that proposes a random name for a new role.
Picture die() {
    Picture picture = button(60, 60, rgb(0x37506B), 1), dots(60, 60);
    fill(dots, roundedBox(16, 16, 44, 44, 6), gradient(rgb(0xFFFDF2), rgb(0xD8C9A8), 16, 44));
    for (Point at : {Point{23, 23}, Point{37, 23}, Point{30, 30}, Point{23, 37}, Point{37, 37}})
        fill(dots, disc(at, 3), rgb(0x8E2417));
    return picture.draw(withRim(dots, 1.5f), 0, 0);
}

const Skins login{
    {"denglu.beijing", gate},
    {"denglu.beijing_juese",
     [] { return colourGraded(landscape("ice_palace"), {.gain = .75f, .saturation = 1.3f}); }},  // to create a role
    {"denglu.btn_denglu",
     [] {
         return withCaption(button(280, 80, rgb(0x9A2A12), 1), "登录", 36,
                            gradient(rgb(0xFFFFFF), rgb(0xFFCB5A), .1f, .9f));
     }},
    {"denglu.clip_game", enterButton},  // 1 x 8 frames
    {"denglu.clip_yuan", stateLights},  // 4 frames
    {"denglu.fuwuqi", [] { return darkPanel(460, 66, .9f); }},
    {"denglu.fuwu", [] { return darkPanel(320, 68, .95f); }},
    {"denglu.xinfu", newBadge},
    {"denglu.btn_touzi", die},
    {"denglu.btn_zhan", [] { return classButton(1, rgb(0xA03A1E), "战士"); }},
    {"denglu.btn_fa", [] { return classButton(34, rgb(0x2A5ACF), "法师"); }},
    {"denglu.btn_dao", [] { return classButton(14, rgb(0x2E8A4A), "道士"); }},
    {"denglu.btn_gonggao", [] { return roundButton(28, rgb(0x7A4A1A), "公告"); }},
    {"denglu.btn_kefu", [] { return roundButton(29, rgb(0x2A5A7A), "客服"); }},
};

}  // namespace
