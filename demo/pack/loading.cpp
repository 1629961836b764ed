// What the client shows before it has its interface.
#include "base/files.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/jpeg.h"
#include "skins/Skins.h"
#include "Step.h"

namespace {

Picture barFrame() {
    Picture picture(1280, 20);
    Shape whole = slab(0, 0, 1280, 20, 6), rim = outline(whole, 4);
    fill(picture, whole, vertical(rgb(0x0E0B09), rgb(0x2A221B), 0, 20));
    return fill(picture, rim, metal(rim, 2));
}

Picture barFill() {
    Picture picture(1280, 20);
    fill(picture, slab(4, 4, 1276, 16, 3), vertical(rgb(0xFFD978), rgb(0xC0561A), 4, 16));
    return fill(picture, slab(6, 5, 1274, 8, 1), rgb(0xFFFFFF, .35f));
}

Picture noticeButton(const char* text, Colour body) {
    Picture picture = button(147, 51, body, 1);
    return layCentred(picture, lettering(text, {.size = 26}), 73, 25);
}

// What went wrong with the link, or what is new.
Picture notice() {
    constexpr int middle = 336, line = 46;
    Picture picture = window(2 * middle, 463);
    layCentred(picture, titlePlate(360, 44), middle, line);
    return layCentred(picture, lettering("提示", {.size = 26}), middle, line);
}

Picture title() { return lettering("演示世界", {.size = 120, .rim = 4}); }

// The first thing that a player sees, and who painted what comes after it.
Picture splash() {
    Picture picture = landscape("fire_temple").cut({160, 0, 1280, 720});
    for (Colour& pixel : picture.pixels) pixel = mix(rgb(0x0A0705), pixel, .4f);
    layCentred(picture, title(), 640, 300);
    Lettering small{.size = 22, .paint = rgb(0xD8C9A8), .rim = 0, .bold = 0};
    layCentred(picture, lettering("Art: Flare, copyright Clint Bellanger and contributors", small), 640, 600);
    return layCentred(picture, lettering("CC-BY-SA 3.0; cut, scaled and coloured", small), 640, 634);
}

void make(const std::string& out) {
    auto save = [&](const char* name, const std::string& bytes) { writeFile(out + "/assets/" + name, bytes); };
    save("../icons/1280_720.png", encodePng(splash().stored()));
    save("loading/gonggao/bg.wdp", encodePng(notice().stored()));
    save("loading/gonggao/qd.wdp", encodePng(noticeButton("确定", rgb(0x8E2417)).stored()));
    save("loading/gonggao/qx.wdp", encodePng(noticeButton("取消", rgb(0x37506B)).stored()));
    save("logo1.png", encodePng(title().stored()));                               // over the login
    save("loadbg3.jpg", encodeJpeg(landscape("fire_temple", 960).stored(), 88));  // tablets are as high
    save("loading/jd.wdp", encodePng(barFrame().stored()));
    save("loading/lan.wdp", encodePng(barFill().stored()));
}

const Step loading("loading",
                   {"demo/pack/loading.cpp", "demo/pack/art", "demo/pack/skins/kit.cpp", "demo/pack/skins/panels.cpp"},
                   make);

}  // namespace
