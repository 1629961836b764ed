#include "skins/Skins.h"

namespace {

const Colour wood = rgb(0x6B4524), crimson = rgb(0x8E2417), slate = rgb(0x37506B), moss = rgb(0x3F6B2C);

// A button of which each state shows the same sign. `draw` gets a transparent picture of the button's size and its
// width and height.
template <class Draw> Picture withSign(int width, int height, Colour body, int states, Draw draw) {
    Picture face = button(width, height, body, states);
    Picture sign(width, height);
    draw(sign, static_cast<float>(width), static_cast<float>(height));
    sign = withRim(sign, 1.5f);
    for (int i = 0; i < states; ++i) face.draw(sign, 0, i * height);
    return face;
}

// The cross in the upper right corner of a window. The picture is larger than the visible button, up to the corner of
// the window, so that it is easier to hit with a thumb.
Picture closeButton() {
    constexpr int faceSize = 48, pictureSize = 52;
    Picture states = withSign(faceSize, faceSize, crimson, 2, [](Picture& sign, float width, float height) {
        Paint light = gradient(rgb(0xFFF1C8), rgb(0xF0B860), 15, 33);
        fill(sign, stroke({{15, 15}, {width - 15, height - 15}}, 5), light);
        fill(sign, stroke({{width - 15, 15}, {15, height - 15}}, 5), light);
    });
    auto state = [&](int i) {
        return states.cropped({0, i * faceSize, faceSize, faceSize}).cropped({0, 0, pictureSize, pictureSize});
    };
    return stacked({state(0), state(1)});
}

// A button with a triangle that points to the left or right.
Picture arrowButton(int width, int height, bool isLeft, int states) {
    return withSign(width, height, wood, states, [=](Picture& sign, float w, float h) {
        float tip = isLeft ? w * .33f : w * .67f, back = isLeft ? w * .62f : w * .38f;
        fill(sign, polygon({{tip, h / 2}, {back, h * .26f}, {back, h * .74f}}), rgb(0xFFE3A0));
    });
}

// A button with a plus, or else with a minus.
Picture plusButton(bool isPlus) {
    return withSign(36, 36, moss, 2, [=](Picture& sign, float w, float h) {
        fill(sign, stroke({{10, h / 2}, {w - 10, h / 2}}, 4), rgb(0xFFF1C8));
        if (isPlus) fill(sign, stroke({{w / 2, 10}, {w / 2, h - 10}}, 4), rgb(0xFFF1C8));
    });
}

// A box without and with a tick. The picture is wider than the box, because the text begins at its right edge.
Picture checkBox() {
    Picture empty = Picture(38, 32).draw(sunkenField(32, 32), 0, 0), ticked = empty, tick(32, 32);
    fill(tick, stroke({{8, 16}, {14, 23}, {25, 8}}, 4.5f), gradient(rgb(0xD9FF9A), rgb(0x6CC42A), 6, 26));
    return stacked({empty, ticked.draw(withRim(tick, 1.5f), 0, 0)});
}

// The knob of a slider.
Picture knob(int size) {
    Picture picture(size, size);
    auto half = static_cast<float>(size) / 2;
    Shape ball = disc({half, half}, half - 1);
    fill(picture, ball, metal(ball, half * 2));
    return fill(picture, outline(ball, 2), rgb(0x3A2410));
}

// A dot for each page of a view; that of the current page is lit.
Picture pageDot(bool isLit) {
    Picture picture(18, 18);
    fill(picture, disc({9, 9}, 7), rgb(0x1A1510, .9f));
    return fill(picture, disc({9, 9}, 4.5f), isLit ? rgb(0xFFC94F) : rgb(0x7A6A50));
}

Picture tab(int width, int height, int states) {
    Picture rest = button(width, height, rgb(0x3E352B), 1), chosen = button(width, height, rgb(0xA4681F), 1);
    return states == 2 ? stacked({rest, chosen}) : stacked({rest, rest, chosen});
}

// A narrow tab with two characters, one below the other.
Picture wordedTab(const char* first, const char* second) {
    constexpr int width = 40, height = 64;
    Picture states = tab(width, height, 2);
    for (int top : {0, height}) {
        drawCentred(states, lettering(first, {.size = 19}), width / 2, top + 21);
        drawCentred(states, lettering(second, {.size = 19}), width / 2, top + 43);
    }
    return states;
}

// A button with a question mark, which opens an explanation.
Picture questionButton() {
    return withSign(36, 36, slate, 2, [](Picture& sign, float w, float h) {
        drawCentred(sign, lettering("?", {.size = 24, .rim = 0, .bold = .06f}), static_cast<int>(w / 2),
                    static_cast<int>(h / 2));
    });
}

// A button whose states have different words on them.
Picture worded(int width, int height, std::initializer_list<const char*> words) {
    Picture states(width, height * static_cast<int>(words.size()));
    int top = 0;
    for (const char* word : words) {
        states.draw(button(width, height, crimson, 1), 0, top);
        drawCentred(states, lettering(word, {.size = 24}), width / 2, top + height / 2);
        top += height;
    }
    return states;
}

// A button has two states unless a comment gives another number. Then its layout sets `stateNum` to this number.
const Skins buttons{
    {"comp.btn.btn_tongyong", [] { return button(140, 46, wood); }},
    {"comp.btn.btn_tongyong2", [] { return button(130, 46, crimson, 1); }},  // confirms a question; 1
    {"comp.btn.btn_tongyong3", [] { return button(130, 46, slate, 1); }},    // refuses; 1
    {"comp.btn.btn_tongyong6", [] { return button(190, 60, crimson, 1); }},  // the main button of a window; 1
    {"comp.btn.btn_tongyong7", [] { return button(160, 52, moss, 1); }},     // collects a reward; 1
    {"comp.btn.btn_list2_03", [] { return button(150, 50, wood, 1); }},      // 1
    {"yongzhezhilu.btn_cs", [] { return button(130, 46, moss, 1); }},        // takes the player to a place; 1
    {"comp.btn.btn_guanbi", closeButton},
    {"comp.btn.btn_zuo", [] { return arrowButton(40, 40, true, 2); }},
    {"comp.btn.btn_you", [] { return arrowButton(40, 40, false, 2); }},
    {"comp.btn.btn_jia", [] { return plusButton(true); }},
    {"comp.btn.btn_jian", [] { return plusButton(false); }},
    {"comp.btn.btn_yeqian", [] { return tab(130, 46, 2); }},  // a tab
    // Entries of the world map: a group of places, and a place in it; 3.
    {"worldmap.btn_didian", [] { return button(120, 36, wood, 3); }},
    {"comp.btn_didiannei", [] { return button(120, 24, slate, 3); }},
    {"comp.btn.btn_gouxuan", checkBox},
    {"comp.btn.btn_tips", questionButton},
    {"comp.shuoming",
     [] {
         return questionButton().cropped({0, 0, 36, 36});
     }},  // only its first state
    // A picture with the word "activate", which can be tapped.
    {"hero.jihuo", [] { return worded(150, 50, {"激活"}); }},
    {"comp.btn.btn_yuandian", [] { return knob(32); }},         // on a slider; 1
    {"comp.bar.huadong", [] { return sunkenField(240, 12); }},  // a slider
    {"comp.bar.huadong$bar", [] { return knob(32); }},          // its knob
    {"comp.btn_yuandian",
     [] {
         return stacked({pageDot(false), pageDot(true)});
     }},
    {"gonggao.btn_fy",
     [] {
         return stacked({pageDot(false), pageDot(true)});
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
