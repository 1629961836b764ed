// What the client shows before it has its interface.
#include "base/files.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/jpeg.h"
#include "skins/Skins.h"
#include "Step.h"

namespace {

constexpr int widest = 1600, height = 720;  // screens are wider than the canvas; the middle is always seen

// Dark at the sides and, for the texts, at the foot.
Picture background() {
    const Picture& painted = Flare::picture("images/menus/backgrounds/fire_temple.png");
    int rows = painted.width * height / widest;
    Picture picture = scaled(painted.cut({0, 2, painted.width, rows}), widest, height);
    return sharpened(picture, 2, .5f).each([](int x, int y, Colour pixel) {
        float side = std::abs(static_cast<float>(x) / widest * 2 - 1), foot = static_cast<float>(y) / height;
        float light = 1.12f - .45f * side * side - .8f * std::pow(foot, 8.f);
        Colour lit = pixel * light;
        lit[3] = 1;
        return lit;
    });
}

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

// The first thing that a player sees, and who painted what comes after it.
Picture splash() {
    Picture picture = scaled(background().cut({160, 0, 1280, height}), 1280, height).each([](int, int, Colour pixel) {
        return mix(rgb(0x0A0705), pixel, .4f);
    });
    layCentred(picture, lettering("演示世界", {.size = 120, .rim = 4}), 640, 300);
    Lettering small{.size = 22, .paint = rgb(0xD8C9A8), .rim = 0, .bold = 0};
    layCentred(picture, lettering("Art: Flare, copyright Clint Bellanger and contributors", small), 640, 600);
    return layCentred(picture, lettering("CC-BY-SA 3.0; cut, scaled and coloured", small), 640, 634);
}

void make(const std::string& out) {
    auto save = [&](const char* name, const std::string& bytes) { writeFile(out + "/assets/" + name, bytes); };
    save("../icons/1280_720.png", encodePng(splash().stored()));
    save("loading/gonggao/bg.wdp", encodePng(window(672, 463).stored()));
    save("loading/gonggao/qd.wdp", encodePng(noticeButton("确定", rgb(0x8E2417)).stored()));
    save("loading/gonggao/qx.wdp", encodePng(noticeButton("取消", rgb(0x37506B)).stored()));
    save("loadbg3.jpg", encodeJpeg(background().stored(), 88));
    save("loading/jd.wdp", encodePng(barFrame().stored()));
    save("loading/lan.wdp", encodePng(barFill().stored()));
}

const Step loading("loading", {"demo/pack/loading.cpp", "demo/pack/art", "demo/pack/skins/kit.cpp"}, make);

}  // namespace
