// The pictures of the first screens, which the client shows before it has loaded the interface: the splash screen, the
// loading bar, and the window for messages.
#include "base/files.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/jpeg.h"
#include "skins/Skins.h"
#include "Step.h"

namespace {

// The empty loading bar.
Picture barFrame() {
    Picture picture(1280, 20);
    Shape bar = roundedBox(0, 0, 1280, 20, 6), rim = outline(bar, 4);
    fill(picture, bar, gradient(rgb(0x0E0B09), rgb(0x2A221B), 0, 20));
    return fill(picture, rim, metal(rim, 2));
}

// Draws the filling of the loading bar: orange with a light line along its upper edge.
Picture barFill() {
    Picture picture(1280, 20);
    fill(picture, roundedBox(4, 4, 1276, 16, 3), gradient(rgb(0xFFD978), rgb(0xC0561A), 4, 16));
    return fill(picture, roundedBox(6, 5, 1274, 8, 1), rgb(0xFFFFFF, .35f));
}

Picture noticeButton(const char* text, Colour body) {
    Picture picture = button(147, 51, body, 1);
    return drawCentred(picture, lettering(text, {.size = 26}), 73, 25);
}

// The window for messages: that the connection failed, or that there is a new version. Its title means "notice".
Picture notice() {
    constexpr int width = 672, height = 463, titleY = 46;
    Picture picture = windowFrame(width, height);
    drawCentred(picture, titlePlate(360, 44), width / 2, titleY);
    return drawCentred(picture, lettering("提示", {.size = 26}), width / 2, titleY);
}

// The name of the game: "demo world".
Picture title() { return lettering("演示世界", {.size = 120, .rim = 4}); }

// The first picture after the start: the game's name on a darkened landscape, and below it the authors of the art.
Picture splash() {
    Picture picture = landscape("fire_temple").cropped({160, 0, 1280, 720});
    for (Colour& pixel : picture.pixels) pixel = mix(rgb(0x0A0705), pixel, .4f);
    drawCentred(picture, title(), 640, 300);
    Lettering small{.size = 22, .paint = rgb(0xD8C9A8), .rim = 0, .bold = 0};
    drawCentred(picture, lettering("Art: Flare, copyright Clint Bellanger and contributors", small), 640, 600);
    return drawCentred(picture, lettering("CC-BY-SA 3.0; cut, scaled and coloured", small), 640, 634);
}

void make(const std::string& out) {
    auto save = [&](const char* name, const std::string& bytes) { writeFile(out + "/assets/" + name, bytes); };
    save("../icons/1280_720.png", encodePng(splash().toPixels()));
    save("loading/gonggao/bg.wdp", encodePng(notice().toPixels()));
    save("loading/gonggao/qd.wdp", encodePng(noticeButton("确定", rgb(0x8E2417)).toPixels()));
    save("loading/gonggao/qx.wdp", encodePng(noticeButton("取消", rgb(0x37506B)).toPixels()));
    save("logo1.png", encodePng(title().toPixels()));                               // on the login screen
    save("loadbg3.jpg", encodeJpeg(landscape("fire_temple", 960).toPixels(), 88));  // high enough for tablets
    save("loading/jd.wdp", encodePng(barFrame().toPixels()));
    save("loading/lan.wdp", encodePng(barFill().toPixels()));
}

const Step loading("loading",
                   {"demo/pack/loading.cpp", "demo/pack/art", "demo/pack/skins/kit.cpp", "demo/pack/skins/panels.cpp"},
                   make);

}  // namespace
