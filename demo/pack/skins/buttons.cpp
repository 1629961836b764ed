#include "skins/Skins.h"

namespace {

const Colour wood = rgb(0x6B4524), crimson = rgb(0x8E2417), slate = rgb(0x37506B), moss = rgb(0x3F6B2C);

// A button as large as its sign.
template <class Draw> Picture withSign(int width, int height, Colour body, int states, Draw draw) {
    Picture all = button(width, height, body, states);
    Picture sign(width, height);
    draw(sign, static_cast<float>(width), static_cast<float>(height));
    sign = rimmed(sign, 1.5f);
    for (int i = 0; i < states; ++i) all.lay(sign, 0, i * height);
    return all;
}

// The picture reaches beyond its face into the corner of the window, so that a thumb hits it.
Picture closeButton() {
    constexpr int face = 48, side = 52;
    Picture states = withSign(face, face, crimson, 2, [](Picture& sign, float w, float h) {
        Paint light = vertical(rgb(0xFFF1C8), rgb(0xF0B860), 15, 33);
        fill(sign, stroke({{15, 15}, {w - 15, h - 15}}, 5), light);
        fill(sign, stroke({{w - 15, 15}, {15, h - 15}}, 5), light);
    });
    auto state = [&](int i) { return states.cut({0, i * face, face, face}).cut({0, 0, side, side}); };
    return strips({state(0), state(1)});
}

// Points to the right; the others are turned.
Picture arrowButton(int width, int height, bool isLeft, int states) {
    return withSign(width, height, wood, states, [=](Picture& sign, float w, float h) {
        float tip = isLeft ? w * .33f : w * .67f, back = isLeft ? w * .62f : w * .38f;
        fill(sign, polygon({{tip, h / 2}, {back, h * .26f}, {back, h * .74f}}), rgb(0xFFE3A0));
    });
}

Picture plusButton(bool isPlus) {
    return withSign(36, 36, moss, 2, [=](Picture& sign, float w, float h) {
        fill(sign, stroke({{10, h / 2}, {w - 10, h / 2}}, 4), rgb(0xFFF1C8));
        if (isPlus) fill(sign, stroke({{w / 2, 10}, {w / 2, h - 10}}, 4), rgb(0xFFF1C8));
    });
}

// Its text begins where the picture ends.
Picture checkBox() {
    Picture box = Picture(38, 32).lay(well(32, 32), 0, 0), ticked = box, tick(32, 32);
    fill(tick, stroke({{8, 16}, {14, 23}, {25, 8}}, 4.5f), vertical(rgb(0xD9FF9A), rgb(0x6CC42A), 6, 26));
    return strips({box, ticked.lay(rimmed(tick, 1.5f), 0, 0)});
}

Picture knob(int size) {
    Picture picture(size, size);
    auto half = static_cast<float>(size) / 2;
    Shape ball = disc({half, half}, half - 1);
    fill(picture, ball, metal(ball, half * 2));
    return fill(picture, outline(ball, 2), rgb(0x3A2410));
}

Picture pageDot(bool isLit) {
    Picture picture(18, 18);
    fill(picture, disc({9, 9}, 7), rgb(0x1A1510, .9f));
    return fill(picture, disc({9, 9}, 4.5f), isLit ? rgb(0xFFC94F) : rgb(0x7A6A50));
}

Picture tab(int width, int height, int states) {
    Picture rest = button(width, height, rgb(0x3E352B), 1), chosen = button(width, height, rgb(0xA4681F), 1);
    return states == 2 ? strips({rest, chosen}) : strips({rest, rest, chosen});
}

// Two characters, one below the other.
Picture wordedTab(const char* first, const char* second) {
    Picture all = tab(40, 64, 2);
    for (int y : {0, 64}) {
        layCentred(all, lettering(first, {.size = 19}), 20, y + 21);
        layCentred(all, lettering(second, {.size = 19}), 20, y + 43);
    }
    return all;
}

Picture question() {
    return withSign(36, 36, slate, 2, [](Picture& sign, float w, float h) {
        layCentred(sign, lettering("?", {.size = 24, .rim = 0, .bold = .06f}), static_cast<int>(w / 2),
                   static_cast<int>(h / 2));
    });
}

Picture worded(int width, int height, std::initializer_list<const char*> words) {
    Picture all(width, height * static_cast<int>(words.size()));
    int y = 0;
    for (const char* word : words) {
        all.lay(button(width, height, crimson, 1), 0, y);
        layCentred(all, lettering(word, {.size = 24}), width / 2, y + height / 2);
        y += height;
    }
    return all;
}

// A button has two strips unless the comment says otherwise; then the layout gives it that `stateNum`.
const Skins buttons{
    {"comp.btn.btn_tongyong", [] { return button(140, 46, wood); }},
    {"comp.btn.btn_tongyong2", [] { return button(130, 46, crimson, 1); }},  // says yes; 1
    {"comp.btn.btn_tongyong3", [] { return button(130, 46, slate, 1); }},    // says no; 1
    {"comp.btn.btn_tongyong6", [] { return button(190, 60, crimson, 1); }},  // the one that matters; 1
    {"comp.btn.btn_tongyong7", [] { return button(160, 52, moss, 1); }},     // takes a reward; 1
    {"comp.btn.btn_list2_03", [] { return button(150, 50, wood, 1); }},      // 1
    {"yongzhezhilu.btn_cs", [] { return button(130, 46, moss, 1); }},        // goes there; 1
    {"comp.btn.btn_guanbi", closeButton},
    {"comp.btn.btn_zuo", [] { return arrowButton(40, 40, true, 2); }},
    {"comp.btn.btn_you", [] { return arrowButton(40, 40, false, 2); }},
    {"comp.btn.btn_jia", [] { return plusButton(true); }},
    {"comp.btn.btn_jian", [] { return plusButton(false); }},
    {"comp.btn.btn_yeqian", [] { return tab(130, 46, 2); }},  // a tab
    // Groups of places, and those in them; 3.
    {"worldmap.btn_didian", [] { return button(120, 36, wood, 3); }},
    {"comp.btn_didiannei", [] { return button(120, 24, slate, 3); }},
    {"comp.btn.btn_gouxuan", checkBox},
    {"comp.btn.btn_tips", question},
    {"comp.shuoming",
     [] {
         return question().cut({0, 0, 36, 36});
     }},  // the same as a picture
    // Clips that are tapped: one state below the other, with the words on them.
    {"hero.jihuo", [] { return worded(150, 50, {"激活"}); }},
    {"comp.btn.btn_yuandian", [] { return knob(32); }},  // on a slider; 1
    {"comp.bar.huadong", [] { return well(240, 12); }},  // a slider
    {"comp.bar.huadong$bar", [] { return knob(32); }},   // its knob
    {"comp.btn_yuandian",
     [] {
         return strips({pageDot(false), pageDot(true)});
     }},
    {"gonggao.btn_fy",
     [] {
         return strips({pageDot(false), pageDot(true)});
     }},
    {"renwuyindao.yeqian", [] { return tab(40, 84, 2); }},
    {"renwuyindao.btn_dabao", [] { return wordedTab("打", "宝"); }},
    {"renwuyindao.btn_fuben", [] { return wordedTab("副", "本"); }},
    {"renwuyindao.btn_huodong", [] { return wordedTab("活", "动"); }},
    {"renwuyindao.btn_kuafu", [] { return wordedTab("跨", "服"); }},
    {"renwuyindao.btn_mingjiang", [] { return wordedTab("首", "领"); }},
    {"renwuyindao.btn_mijing", [] { return wordedTab("秘", "境"); }},
    {"renwuyindao.btn_renwu", [] { return wordedTab("任", "务"); }},
    {"renwuyindao.btn_zudui", [] { return wordedTab("队", "伍"); }},
    {"renwuyindao.btn_zuo11", [] { return wordedTab("贡", "献"); }},
    {"renwuyindao.btn_zhankai1", [] { return arrowButton(47, 43, true, 1); }},   // 1
    {"renwuyindao.btn_zhankai2", [] { return arrowButton(47, 43, false, 1); }},  // 1
};

}  // namespace
