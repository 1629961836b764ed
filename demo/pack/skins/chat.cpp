// The chat: channels, faces and what speaks.
#include "skins/Skins.h"

namespace {

float toFloat(int value) { return static_cast<float>(value); }

// The channels in the colours of their lines.
struct ChannelLook {
    const char* name;
    const char* word;
    Colour colour;
};
const ChannelLook channels[] = {
    {"xt", "系统", rgb(0xB85A10)}, {"sj", "世界", rgb(0x8E7420)}, {"hh", "行会", rgb(0x1F6E9A)},
    {"zd", "队伍", rgb(0x2A8A28)}, {"fj", "附近", rgb(0x6E6A58)}, {"sl", "私聊", rgb(0x8E2E8A)},
};

Picture badge(Colour colour) {
    Picture picture(68, 32);
    Shape edge = slab(1, 1, 67, 31, 6);
    fill(picture, edge, vertical(colour * 1.2f, colour * .75f, 0, 32));
    return fill(picture, outline(edge, 1.5f), rgb(0xE8CE8A, .7f));
}

Picture channelButton(const char* word, Colour colour) {
    Picture picture(64, 64);
    picture.lay(inRing(Picture(60, 60, colour), 60, 5), 2, 2);
    return layCentred(picture, lettering(word, {.size = 22, .paint = rgb(0xFFF6DC), .rim = 2}), 32, 32);
}

// One face for each way to feel: two eyes, a mouth, and what is special.
Picture emotion(int number) {
    constexpr float size = 60, middle = size / 2;
    Picture picture(60, 60);
    Shape head = disc({middle, middle}, 27);
    int mood = number % 6, extra = number / 6;
    Colour skin = extra == 1 ? rgb(0xFF9A6A) : extra == 2 ? rgb(0x8FD0FF) : extra == 3 ? rgb(0xB8E878) : rgb(0xFFD24A);
    fill(picture, head, vertical(mix(skin, rgb(0xFFFFFF), .35f), skin * .85f, 4, 56));
    Paint ink = rgb(0x4A2A10);
    float eye = 9;
    for (float side : {-1.f, 1.f}) {
        float x = middle + side * eye;
        if (mood == 1 || mood == 4) fill(picture, stroke({{x - 5, 25}, {x, 21}, {x + 5, 25}}, 3), ink);  // laughs
        else if (mood == 2) {
            fill(picture, stroke({{x - 5 * side, 18}, {x + 5 * side, 24}}, 3), ink);
            fill(picture, disc({x, 26}, 3), ink);
        } else if (mood == 3 && side > 0) fill(picture, stroke({{x - 5, 24}, {x + 5, 24}}, 3), ink);  // winks
        else fill(picture, disc({x, 24}, mood == 5 ? 5.f : 3.6f), ink);
        if (mood == 5) fill(picture, disc({x, 24}, 2), rgb(0xFFFFFF));
    }
    auto arc = [&](float bend, float width) {
        std::vector<Point> line;
        for (int i = 0; i <= 8; ++i) {
            float t = toFloat(i) / 4 - 1;
            line.push_back({middle + t * width, 40 + bend * (1 - t * t)});
        }
        return line;
    };
    if (mood == 1) fill(picture, without(disc({middle, 36}, 12), slab(0, 0, 60, 37)), rgb(0x8E2417));
    else if (mood == 2 || mood == 4) fill(picture, stroke(arc(-6, 10), 3), ink);
    else if (mood == 5) fill(picture, disc({middle, 42}, 6), rgb(0x8E2417));
    else fill(picture, stroke(arc(7, 12), 3), ink);
    if (extra == 1)
        for (float x : {13.f, 47.f}) fill(picture, disc({x, 34}, 5), rgb(0xFF5A4A, .6f));  // blushes
    if (extra == 2) {
        fill(picture, polygon({{46, 26}, {52, 38}, {40, 38}}), rgb(0x2A8AE8));
        fill(picture, disc({46, 40}, 6), rgb(0x2A8AE8));
    }
    if (extra == 3) fill(picture, star({47, 14}, 11), vertical(rgb(0xFFF6A0), rgb(0xF0A020), 4, 24));
    return rimmed(picture, 1.5f);
}

Picture microphone() {
    Picture all = button(60, 64, rgb(0x37506B), 1), sign(60, 64);
    Paint light = vertical(rgb(0xFFF6DC), rgb(0xE8C070), 12, 52);
    fill(sign, slab(23, 12, 37, 36, 7), light);
    fill(sign, without(outline(disc({30, 30}, 15), 3), slab(0, 0, 60, 30)), light);
    fill(sign, stroke({{30, 45}, {30, 52}}, 3.5f), light);
    fill(sign, stroke({{21, 52}, {39, 52}}, 3.5f), light);
    return all.lay(rimmed(sign, 1.5f), 0, 0);
}

Picture pin() {
    Picture all = button(60, 64, rgb(0x6B4524), 1), sign(60, 64);
    Paint light = vertical(rgb(0xFFF6DC), rgb(0xE8C070), 12, 52);
    fill(sign, without(joined(disc({30, 25}, 13), polygon({{18, 30}, {42, 30}, {30, 53}})), disc({30, 25}, 5)), light);
    return all.lay(rimmed(sign, 1.5f), 0, 0);
}

Picture faceButton() {
    Picture all = button(60, 64, rgb(0x6B4524), 1);
    return layCentred(all, scaled(emotion(0), 46, 46), 30, 32);
}

Picture bubble() {
    Picture picture(80, 44);
    Shape edge = joined(slab(1, 8, 79, 43, 8), polygon({{14, 9}, {20, 0}, {28, 9}}));
    fill(picture, edge, vertical(rgb(0x3A3226, .92f), rgb(0x262019, .92f), 0, 44));
    return fill(picture, outline(edge, 1.5f), rgb(0x9A7B45, .8f));
}

Paint voiceGround() { return vertical(rgb(0x6FBF4A), rgb(0x3C7A28), 0, 34); }

Picture voiceBar() {
    Picture picture(90, 34);
    Shape edge = slab(1, 1, 89, 33, 8);
    fill(picture, edge, voiceGround());
    fill(picture, outline(edge, 1.5f), rgb(0xD8F0B0, .8f));
    for (int i = 0; i < 3; ++i) {
        float radius = 5 + toFloat(i) * 6;
        fill(picture,
             without(outline(disc({12, 17}, radius), 2.5f),
                     joined(slab(0, 0, 12, 34),
                            joined(slab(0, 0, 90, 17 - radius * .6f), slab(0, 17 + radius * .6f, 90, 34)))),
             rgb(0xFFFFFF));
    }
    return picture;
}

// Sound that swells while a voice message is heard, frame by frame, in place of the sign on its bar.
Picture waves() {
    constexpr int columns = 4, rows = 3, width = 44, height = 34, bars = 5;
    Picture frames(width * columns, height * rows);
    for (int frame = 0; frame < columns * rows; ++frame) {
        Picture one(width, height);
        fill(one, slab(0, 3, width, height - 3), voiceGround());
        for (int bar = 0; bar < bars; ++bar) {
            float phase = 6.2832f * (toFloat(frame) / (columns * rows) + toFloat(bar) / bars), x = 6 + toFloat(bar) * 8;
            float half = 6 + 5 * std::sin(phase);
            fill(one, stroke({{x, 17 - half}, {x, 17 + half}}, 3.5f), rgb(0xFFFFFF));
        }
        frames.lay(one, frame % columns * width, frame / columns * height);
    }
    return frames;
}

Picture exclamation() {
    Picture picture(26, 30);
    fill(picture, disc({13, 15}, 12), vertical(rgb(0xFF5A3A), rgb(0xB01E0E), 3, 27));
    fill(picture, stroke({{13, 8}, {13, 16}}, 4), rgb(0xFFFFFF));
    return fill(picture, disc({13, 22}, 2.2f), rgb(0xFFFFFF));
}

Picture upArrow() {
    Picture picture(20, 24);
    fill(picture, joined(polygon({{10, 2}, {18, 12}, {2, 12}}), slab(7, 11, 13, 22)),
         vertical(rgb(0xB8FF7A), rgb(0x3AA81E), 2, 22));
    return rimmed(picture, 1.2f);
}

const Skins faces("liaotian.emotion.#", 0, 23, emotion);
const Skins camps("liaotian.zy_#", 1, 8,
                  [](int camp) { return badge(mix(rgb(0x8A5A2A), rgb(0x2A5A8A), toFloat(camp) / 8)); });

const bool channelSkins = [] {
    for (const ChannelLook& look : channels) {
        Skins::all().push_back({std::string("liaotian.img_pd") + look.name, [&look] { return badge(look.colour); }});
        Skins::all().push_back(
            {std::string("zhukong.btn_") + look.name, [&look] { return channelButton(look.word, look.colour); }});
    }
    return true;
}();

const Skins chat{
    {"liaotian.btn_yuyin", microphone},
    {"liaotian.btn_biaoqing", faceButton},
    {"liaotian.btn_dingwei", pin},
    {"liaotian.liaotian_qp", bubble},
    {"liaotian.liaotian_di", [] { return plate(392, 84, .72f); }},
    {"comp.yuyingtiao", voiceBar},
    {"comp.gantanhao", exclamation},
    {"comp.clip_bofang", waves},
    {"comp.tisheng", upArrow},
};

}  // namespace
