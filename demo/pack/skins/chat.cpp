// The pictures of the chat: its channels, emoticons, and buttons and bars for voice messages.
#include "skins/Skins.h"

namespace {

float toFloat(int value) { return static_cast<float>(value); }

// The channels of the chat. Each has the colour in which its messages are written.
struct ChannelLook {
    const char* name;
    const char* word;
    Colour colour;
};
const ChannelLook channels[] = {
    {"xt", "系统", rgb(0xB85A10)}, {"sj", "世界", rgb(0x8E7420)}, {"hh", "行会", rgb(0x1F6E9A)},
    {"zd", "队伍", rgb(0x2A8A28)}, {"fj", "附近", rgb(0x6E6A58)}, {"sl", "私聊", rgb(0x8E2E8A)},
};

// The sign of a channel in front of its messages. The client writes the name on it.
Picture badge(Colour colour) {
    Picture picture(68, 32);
    Shape edge = roundedBox(1, 1, 67, 31, 6);
    fill(picture, edge, gradient(colour * 1.2f, colour * .75f, 0, 32));
    return fill(picture, outline(edge, 1.5f), rgb(0xE8CE8A, .7f));
}

Picture channelButton(const char* word, Colour colour) {
    Picture picture(64, 64);
    picture.draw(framedByRing(Picture(60, 60, colour), 60, 5), 2, 2);
    return drawCentred(picture, lettering(word, {.size = 22, .paint = rgb(0xFFF6DC), .rim = 2}), 32, 32);
}

enum Mood { Happy, Laughing, Angry, Winking, Sad, Surprised, moodCount };
enum Feature { Plain, Blushing, Crying, Starry };

// Draws both eyes: arcs when laughing or sad, dots otherwise. When winking, the right one is a line.
void drawEyes(Picture& picture, Mood mood, const Paint& ink) {
    constexpr float middle = 30, distance = 9;
    for (float side : {-1.f, 1.f}) {
        float x = middle + side * distance;
        bool isClosed = mood == Winking && side > 0;
        if (mood == Laughing || mood == Sad) {
            fill(picture, stroke({{x - 5, 25}, {x, 21}, {x + 5, 25}}, 3), ink);
        } else if (mood == Angry) {
            fill(picture, stroke({{x - 5 * side, 18}, {x + 5 * side, 24}}, 3), ink);  // the eyebrow
            fill(picture, disc({x, 26}, 3), ink);
        } else if (isClosed) {
            fill(picture, stroke({{x - 5, 24}, {x + 5, 24}}, 3), ink);
        } else {
            fill(picture, disc({x, 24}, mood == Surprised ? 5.f : 3.6f), ink);
        }
        if (mood == Surprised) fill(picture, disc({x, 24}, 2), rgb(0xFFFFFF));
    }
}

// A curved line. Its ends are `width` from the middle, and its middle lies `bend` lower than the ends.
std::vector<Point> mouthLine(float bend, float width) {
    std::vector<Point> line;
    for (int i = 0; i <= 8; ++i) {
        float part = toFloat(i) / 4 - 1;
        line.push_back({30 + part * width, 40 + bend * (1 - part * part)});
    }
    return line;
}

void drawMouth(Picture& picture, Mood mood, const Paint& ink) {
    const Colour red = rgb(0x8E2417);
    if (mood == Laughing) fill(picture, without(disc({30, 36}, 12), roundedBox(0, 0, 60, 37)), red);
    else if (mood == Angry || mood == Sad) fill(picture, stroke(mouthLine(-6, 10), 3), ink);
    else if (mood == Surprised) fill(picture, disc({30, 42}, 6), red);
    else fill(picture, stroke(mouthLine(7, 12), 3), ink);
}

// An emoticon. There is one for each combination of a mood and a feature.
Picture emoticon(int number) {
    const Mood mood = static_cast<Mood>(number % moodCount);
    const Feature feature = static_cast<Feature>(number / moodCount);
    const Colour skins[] = {rgb(0xFFD24A), rgb(0xFF9A6A), rgb(0x8FD0FF), rgb(0xB8E878)};  // by feature
    Colour skin = skins[feature];
    Picture picture(60, 60);
    fill(picture, disc({30, 30}, 27), gradient(mix(skin, rgb(0xFFFFFF), .35f), skin * .85f, 4, 56));
    const Paint ink = rgb(0x4A2A10);
    drawEyes(picture, mood, ink);
    drawMouth(picture, mood, ink);
    if (feature == Blushing)
        for (float x : {13.f, 47.f}) fill(picture, disc({x, 34}, 5), rgb(0xFF5A4A, .6f));
    if (feature == Crying) {  // a tear
        fill(picture, polygon({{46, 26}, {52, 38}, {40, 38}}), rgb(0x2A8AE8));
        fill(picture, disc({46, 40}, 6), rgb(0x2A8AE8));
    }
    if (feature == Starry) fill(picture, star({47, 14}, 11), gradient(rgb(0xFFF6A0), rgb(0xF0A020), 4, 24));
    return withRim(picture, 1.5f);
}

// The button that records a voice message.
Picture microphoneButton() {
    Picture face = button(60, 64, rgb(0x37506B), 1), sign(60, 64);
    Paint light = gradient(rgb(0xFFF6DC), rgb(0xE8C070), 12, 52);
    Shape capsule = roundedBox(23, 12, 37, 36, 7);
    Shape holder = without(outline(disc({30, 30}, 15), 3), roundedBox(0, 0, 60, 30));
    Shape stand = stroke({{30, 45}, {30, 52}}, 3.5f), foot = stroke({{21, 52}, {39, 52}}, 3.5f);
    for (const Shape& part : {capsule, holder, stand, foot}) fill(sign, part, light);
    return face.draw(withRim(sign, 1.5f), 0, 0);
}

// The button that inserts the player's position into a message: the pin of a map.
Picture positionButton() {
    Picture face = button(60, 64, rgb(0x6B4524), 1), sign(60, 64);
    Shape drop = joined(disc({30, 25}, 13), polygon({{18, 30}, {42, 30}, {30, 53}})), hole = disc({30, 25}, 5);
    fill(sign, without(drop, hole), gradient(rgb(0xFFF6DC), rgb(0xE8C070), 12, 52));
    return face.draw(withRim(sign, 1.5f), 0, 0);
}

// The button that opens the list of emoticons.
Picture emoticonButton() {
    Picture face = button(60, 64, rgb(0x6B4524), 1);
    return drawCentred(face, scaled(emoticon(0), 46, 46), 30, 32);
}

Picture bubble() {
    Picture picture(80, 44);
    Shape edge = joined(roundedBox(1, 8, 79, 43, 8), polygon({{14, 9}, {20, 0}, {28, 9}}));
    fill(picture, edge, gradient(rgb(0x3A3226, .92f), rgb(0x262019, .92f), 0, 44));
    return fill(picture, outline(edge, 1.5f), rgb(0x9A7B45, .8f));
}

Paint voiceGreen() { return gradient(rgb(0x6FBF4A), rgb(0x3C7A28), 0, 34); }

// The bar of a voice message. Three arcs on its left side stand for the sound.
Picture voiceBar() {
    constexpr float width = 90, height = 34, middle = height / 2, arcsX = 12;
    Picture picture(static_cast<int>(width), static_cast<int>(height));
    Shape edge = roundedBox(1, 1, width - 1, height - 1, 8);
    fill(picture, edge, voiceGreen());
    fill(picture, outline(edge, 1.5f), rgb(0xD8F0B0, .8f));
    for (int i = 0; i < 3; ++i) {
        float radius = 5 + toFloat(i) * 6;
        Shape circle = outline(disc({arcsX, middle}, radius), 2.5f);
        // Removes the left, upper and lower part of the circle, so that only an arc on its right side remains.
        Shape left = roundedBox(0, 0, arcsX, height), above = roundedBox(0, 0, width, middle - radius * .6f),
              below = roundedBox(0, middle + radius * .6f, width, height);
        fill(picture, without(circle, joined(left, joined(above, below))), rgb(0xFFFFFF));
    }
    return picture;
}

// Moving bars that replace the arcs on the voice bar while the message is played.
Picture soundWaves() {
    constexpr int columns = 4, rows = 3, width = 44, height = 34, bars = 5;
    Picture frames(width * columns, height * rows);
    for (int i = 0; i < columns * rows; ++i) {
        Picture frame(width, height);
        fill(frame, roundedBox(0, 3, width, height - 3), voiceGreen());
        for (int bar = 0; bar < bars; ++bar) {
            float phase = 6.2832f * (toFloat(i) / (columns * rows) + toFloat(bar) / bars);
            float x = 6 + toFloat(bar) * 8, halfHeight = 6 + 5 * std::sin(phase);
            fill(frame, stroke({{x, 17 - halfHeight}, {x, 17 + halfHeight}}, 3.5f), rgb(0xFFFFFF));
        }
        frames.draw(frame, i % columns * width, i / columns * height);
    }
    return frames;
}

// Marks a voice message that the player has not heard yet.
Picture exclamation() {
    Picture picture(26, 30);
    fill(picture, disc({13, 15}, 12), gradient(rgb(0xFF5A3A), rgb(0xB01E0E), 3, 27));
    fill(picture, stroke({{13, 8}, {13, 16}}, 4), rgb(0xFFFFFF));
    return fill(picture, disc({13, 22}, 2.2f), rgb(0xFFFFFF));
}

Picture upArrow() {
    Picture picture(20, 24);
    fill(picture, joined(polygon({{10, 2}, {18, 12}, {2, 12}}), roundedBox(7, 11, 13, 22)),
         gradient(rgb(0xB8FF7A), rgb(0x3AA81E), 2, 22));
    return withRim(picture, 1.2f);
}

const Skins emoticons("liaotian.emotion.#", 0, 23, emoticon);
const Skins camps("liaotian.zy_#", 1, 8,
                  [](int camp) { return badge(mix(rgb(0x8A5A2A), rgb(0x2A5A8A), toFloat(camp) / 8)); });

// Adds a sign and a button for each channel to the skins, before main() begins.
const bool areChannelsAdded = [] {
    for (const ChannelLook& look : channels) {
        Skins::all().push_back({std::string("liaotian.img_pd") + look.name, [&look] { return badge(look.colour); }});
        Skins::all().push_back(
            {std::string("zhukong.btn_") + look.name, [&look] { return channelButton(look.word, look.colour); }});
    }
    return true;
}();

const Skins chat{
    {"liaotian.btn_yuyin", microphoneButton},
    {"liaotian.btn_biaoqing", emoticonButton},
    {"liaotian.btn_dingwei", positionButton},
    {"liaotian.liaotian_qp", bubble},
    {"liaotian.liaotian_di", [] { return darkPanel(392, 84, .72f); }},
    {"comp.yuyingtiao", voiceBar},
    {"comp.gantanhao", exclamation},
    {"comp.clip_bofang", soundWaves},
    {"comp.tisheng", upArrow},
};

}  // namespace
