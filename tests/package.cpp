#include "base/files.h"
#include "engine/io/AlphaJpg.h"

#include <gtest/gtest.h>

// The demo world's package, read as the client reads it.
namespace {

Pixels picture(const std::string& path) {
    std::string problem;
    auto pixels = decodePicture(readFile(PACKAGE "/assets/" + path).value_or(""), problem);
    EXPECT_TRUE(pixels) << path << ": " << problem;
    return pixels.value_or(Pixels());
}

TEST(Package, LoadingScreen) {
    EXPECT_GE(picture("loadbg3.jpg").width, 1280);
    for (const char* bar : {"loading/jd.wdp", "loading/lan.wdp"}) EXPECT_EQ(picture(bar).width, 1280) << bar;
    EXPECT_EQ(picture("loading/gonggao/bg.wdp").width, 672);
    for (const char* button : {"loading/gonggao/qd.wdp", "loading/gonggao/qx.wdp"})
        EXPECT_EQ(picture(button).width, 147) << button;
}

}  // namespace
