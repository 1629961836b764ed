#include "skins/Skins.h"

namespace {

// Fades out to both sides, behind a line of text: from the middle on, or in the last of so many parts.
Picture ribbon(int width, int height, Colour colour, float parts = 1) {
    return Picture(width, height).each([&](int x, int y, Colour) {
        float side = std::abs(static_cast<float>(x * 2 - width)) / static_cast<float>(width);
        float edge = std::min({static_cast<float>(y) / 4, static_cast<float>(height - 1 - y) / 4, 1.f});
        return colour * (std::pow(std::clamp((1 - side) * parts, 0.f, 1.f), .6f) * std::max(.25f, edge));
    });
}

}  // namespace

Picture titlePlate(int width, int height) {
    Picture picture = ribbon(width, height, rgb(0x4A3216, .95f));
    auto middle = static_cast<float>(width) / 2, last = static_cast<float>(height);
    for (float y : {1.f, last - 2})
        fill(picture, slab(0, y, static_cast<float>(width), y + 1.5f),
             [&](Point p, float) { return rgb(0xF0C56C, std::max(0.f, 1 - std::abs(p.x - middle) / middle)); });
    return picture;
}

namespace {

// A groove, and what lies in it. Flare's own texture gives the colour its life.
Picture groove(int width, int height) { return well(width, height); }
Picture content(int width, int height, Colour colour) {
    Picture picture(width, height);
    auto right = static_cast<float>(width) - 3, bottom = static_cast<float>(height) - 3;
    return fill(picture, slab(3, 3, right, bottom, 2), [=](Point p, float) {
        float down = (p.y - 3) / (bottom - 3), wave = noise(p.x * .06f, p.y * .25f, 5) * .12f;
        Colour lit = colour * (1.1f - .55f * down + (down < .35f ? .15f : 0) + wave);
        lit[3] = 1;
        return lit;
    });
}

Picture row(int width, int height, Colour colour, Colour rim) {
    Picture picture(width, height);
    Shape edge = slab(0, 0, static_cast<float>(width), static_cast<float>(height), 4);
    fill(picture, edge, colour);
    return fill(picture, outline(edge, 1.5f), rim);
}

Picture filmEdge(float line) {
    Picture picture(128, 130, rgb(0));
    return fill(picture, slab(0, line, 128, line + 2), rgb(0xB08A48));
}

// Grids to stretch them by: windows and plates 16,16,16,16; all else 8,8,8,8.
const Skins panels{
    {"1", [] { return Picture(8, 8, rgb(0xFFFFFF)); }},
    {"comp.chuangkou", [] { return window(720, 480); }},                             // a window
    {"comp.mianban", [] { return plate(256, 192, .92f); }},                          // a field in a window
    {"comp.anban", [] { return plate(128, 96, .82f); }},                             // a field on the scene
    {"comp.shangkuang", [] { return filmEdge(127); }},                               // over a talk
    {"comp.xiakuang", [] { return filmEdge(1); }},                                   // and under it
    {"comp.shurukuang", [] { return well(160, 40); }},                               // an input
    {"comp.biaoti", [] { return titlePlate(360, 44); }},                             // behind the title of a window
    {"comp.hang", [] { return row(128, 48, rgb(0x3A322A, .85f), rgb(0x6A573A)); }},  // a row of a list
    {"comp.hang_xuanzhong", [] { return row(128, 48, rgb(0x4A3414, .95f), rgb(0xF2C765)); }},  // the chosen one
    {"comp.fengexian", [] { return ribbon(360, 3, rgb(0xD9AE5E)); }},                          // a line between fields
    {"comp.huaguo", [] { return row(64, 32, rgb(0xFFD37A, .22f), rgb(0xFFD98A, .8f)); }},      // what the finger is on
    {"hanghui.xuanzhekuan", [] { return plate(96, 96, .95f); }},
    {"comp.tips", [] { return plate(128, 128); }},
    {"comp.tipsxian", [] { return ribbon(300, 2, rgb(0xD9AE5E)); }},
    {"comp.xiaoxibeijing", [] { return ribbon(400, 34, black * .92f, 3); }},
    {"comp.piaodongwenzidi", [] { return ribbon(600, 40, rgb(0x2B1606, .85f)); }},
    {"comp.clip_piaodai",
     [] {
         return strips({ribbon(480, 60, rgb(0x5A3206, .9f)), ribbon(480, 60, rgb(0x0E3460, .9f))});
     }},
    {"comp.bar.shangchendi", [] { return groove(240, 20); }},
    {"comp.bar.shangchen", [] { return groove(240, 18); }},
    {"comp.bar.shangchen$bar", [] { return content(240, 18, rgb(0xE0912E)); }},
    {"comp.bar.xue", [] { return groove(240, 20); }},  // life
    {"comp.bar.xue$bar", [] { return content(240, 20, rgb(0xC8251C)); }},
    {"comp.bar.mo", [] { return groove(240, 20); }},  // mana
    {"comp.bar.mo$bar", [] { return content(240, 20, rgb(0x2A66D0)); }},
    {"comp.bar.jingyan", [] { return groove(240, 12); }},  // experience
    {"comp.bar.jingyan$bar", [] { return content(240, 12, rgb(0xE8B63A)); }},
    {"zhukong.jingyan", [] { return groove(1000, 14); }},  // along the lower edge of the display
    {"zhukong.jingyan$bar", [] { return content(1000, 14, rgb(0xE8B63A)); }},
    // A boss's life: layers that lie on one another, so that only the lowest has a groove. Each gets a colour of its
    // own on them, and what he has just lost is brighter.
    {"boss.xue1", [] { return groove(400, 28); }},
    {"boss.xue1$bar", [] { return content(400, 28, rgb(0xFFFFFF)); }},
    {"boss.liang", [] { return Picture(400, 28); }},
    {"boss.liang$bar", [] { return content(400, 28, rgb(0xFFFFFF) * 1.5f); }},
    {"boss.xue", [] { return Picture(400, 28); }},
    {"boss.xue$bar", [] { return content(400, 28, rgb(0xFFFFFF)); }},
    {"comp.bar.lv", [] { return groove(240, 20); }},  // progress that goes well
    {"comp.bar.lv$bar", [] { return content(240, 20, rgb(0x4FA83A)); }},
};

}  // namespace
