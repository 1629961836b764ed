#include "skins/Skins.h"

namespace {

// A coloured stripe behind a line of text, which fades out to both sides. With 1 for `parts` it begins to fade in the
// middle, with 3 only in the last third of each side.
Picture ribbon(int width, int height, Colour colour, float parts = 1) {
    return Picture(width, height).mapPixels([&](int x, int y, Colour) {
        float fromMiddle = std::abs(static_cast<float>(x * 2 - width)) / static_cast<float>(width);
        float toEdge = std::min({static_cast<float>(y) / 4, static_cast<float>(height - 1 - y) / 4, 1.f});
        float strength = std::pow(std::clamp((1 - fromMiddle) * parts, 0.f, 1.f), .6f);
        return colour * (strength * std::max(.25f, toEdge));
    });
}

}  // namespace

Picture titlePlate(int width, int height) {
    Picture picture = ribbon(width, height, rgb(0x4A3216, .95f));
    auto middle = static_cast<float>(width) / 2, bottom = static_cast<float>(height);
    auto fadingGold = [&](Point p, float) { return rgb(0xF0C56C, std::max(0.f, 1 - std::abs(p.x - middle) / middle)); };
    for (float y : {1.f, bottom - 2}) {
        Shape line = roundedBox(0, y, static_cast<float>(width), y + 1.5f);
        fill(picture, line, fadingGold);
    }
    return picture;
}

namespace {

Picture emptyBar(int width, int height) { return sunkenField(width, height); }
// The part of a bar that grows, such as the life of a character. It shines like a liquid.
Picture barContent(int width, int height, Colour colour) {
    Picture picture(width, height);
    auto right = static_cast<float>(width) - 3, bottom = static_cast<float>(height) - 3;
    return fill(picture, roundedBox(3, 3, right, bottom, 2), [=](Point p, float) {
        float down = (p.y - 3) / (bottom - 3), wave = noise(p.x * .06f, p.y * .25f, 5) * .12f;
        float reflection = down < .35f ? .15f : 0;
        Colour lit = colour * (1.1f - .55f * down + reflection + wave);
        lit[3] = 1;
        return lit;
    });
}

Picture row(int width, int height, Colour colour, Colour rim) {
    Picture picture(width, height);
    Shape edge = roundedBox(0, 0, static_cast<float>(width), static_cast<float>(height), 4);
    fill(picture, edge, colour);
    return fill(picture, outline(edge, 1.5f), rim);
}

// A black stripe with a golden line at the height `line`. Two of them make the screen look like a film during a
// dialogue.
Picture filmEdge(float line) {
    Picture picture(128, 130, rgb(0));
    return fill(picture, roundedBox(0, line, 128, line + 2), rgb(0xB08A48));
}

// The layouts stretch these pictures, except for their edges: 16 pixels of windows and fields, 8 pixels of all others.
const Skins panels{
    {"1", [] { return Picture(8, 8, rgb(0xFFFFFF)); }},
    {"comp.chuangkou", [] { return windowFrame(720, 480); }},                        // a window
    {"comp.mianban", [] { return darkPanel(256, 192, .92f); }},                      // a field in a window
    {"comp.anban", [] { return darkPanel(128, 96, .82f); }},                         // a field on the scene
    {"comp.shangkuang", [] { return filmEdge(127); }},                               // above a dialogue
    {"comp.xiakuang", [] { return filmEdge(1); }},                                   // below a dialogue
    {"comp.shurukuang", [] { return sunkenField(160, 40); }},                        // an input
    {"comp.biaoti", [] { return titlePlate(360, 44); }},                             // behind the title of a window
    {"comp.hang", [] { return row(128, 48, rgb(0x3A322A, .85f), rgb(0x6A573A)); }},  // a row of a list
    {"comp.hang_xuanzhong", [] { return row(128, 48, rgb(0x4A3414, .95f), rgb(0xF2C765)); }},  // the selected row
    {"comp.fengexian", [] { return ribbon(360, 3, rgb(0xD9AE5E)); }},                          // a line between fields
    {"comp.huaguo", [] { return row(64, 32, rgb(0xFFD37A, .22f), rgb(0xFFD98A, .8f)); }},      // the touched row
    {"hanghui.xuanzhekuan", [] { return darkPanel(96, 96, .95f); }},
    {"comp.tips", [] { return darkPanel(128, 128); }},
    {"comp.tipsxian", [] { return ribbon(300, 2, rgb(0xD9AE5E)); }},
    {"comp.xiaoxibeijing", [] { return ribbon(400, 34, black * .92f, 3); }},
    {"comp.piaodongwenzidi", [] { return ribbon(600, 40, rgb(0x2B1606, .85f)); }},
    {"comp.clip_piaodai",
     [] {
         return stacked({ribbon(480, 60, rgb(0x5A3206, .9f)), ribbon(480, 60, rgb(0x0E3460, .9f))});
     }},
    {"comp.bar.shangchendi", [] { return emptyBar(240, 20); }},
    {"comp.bar.shangchen", [] { return emptyBar(240, 18); }},
    {"comp.bar.shangchen$bar", [] { return barContent(240, 18, rgb(0xE0912E)); }},
    {"comp.bar.xue", [] { return emptyBar(240, 20); }},  // life
    {"comp.bar.xue$bar", [] { return barContent(240, 20, rgb(0xC8251C)); }},
    {"comp.bar.mo", [] { return emptyBar(240, 20); }},  // mana
    {"comp.bar.mo$bar", [] { return barContent(240, 20, rgb(0x2A66D0)); }},
    {"comp.bar.jingyan", [] { return emptyBar(240, 12); }},  // experience
    {"comp.bar.jingyan$bar", [] { return barContent(240, 12, rgb(0xE8B63A)); }},
    {"zhukong.jingyan", [] { return emptyBar(1000, 14); }},  // along the lower edge of the screen
    {"zhukong.jingyan$bar", [] { return barContent(1000, 14, rgb(0xE8B63A)); }},
    // The life of a boss consists of several bars on top of each other, so only the lowest has a background. The client
    // gives each bar its own colour. The part that the boss has just lost is brighter.
    {"boss.xue1", [] { return emptyBar(400, 28); }},
    {"boss.xue1$bar", [] { return barContent(400, 28, rgb(0xFFFFFF)); }},
    {"boss.liang", [] { return Picture(400, 28); }},
    {"boss.liang$bar", [] { return barContent(400, 28, rgb(0xFFFFFF) * 1.5f); }},
    {"boss.xue", [] { return Picture(400, 28); }},
    {"boss.xue$bar", [] { return barContent(400, 28, rgb(0xFFFFFF)); }},
    {"comp.bar.lv", [] { return emptyBar(240, 20); }},  // progress of a task
    {"comp.bar.lv$bar", [] { return barContent(240, 20, rgb(0x4FA83A)); }},
};

}  // namespace
