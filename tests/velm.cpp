#include "engine/io/ATF.h"
#include "engine/io/UiPack.h"
#include "engine/text/TextField.h"
#include "Instead.h"
#include "interface.h"
#include "log.h"
#include "picturesUI.h"
#include "textsUI.h"
#include "velm/HeXie.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Tween.h"

namespace {

TEST_F(Interface, DrawsItsComponents) {
    screen.add<picturesUI>();
    frame(2);
    expectPicture("components");
}

// A skin is a part of an atlas in a pack, or a file of its own. A missing one is replaced by a noisy picture.
TEST_F(Interface, SkinsLieInPacks) {
    Pixels atlas{64, 32, std::string(64 * 32 * 4, '\xff')};
    UiPack pack;
    pack.atlases["main"] = {writeATF(atlas)};
    pack.atlases["big"] = {{}, 2048, 1024};
    pack.images["comp/ok.png"] = {"main", 10, 20, 20, 10, 40, 20};
    pack.images["comp/far.png"] = {"big", 0, 0, 5, 5};
    PackMgr::addPack(pack);
    PackMgr::addUnPack({{"icon/a.png", {80, 80, 128, 128}}}, "android");
    auto& picture = screen.add<Image>("png.comp.ok");
    EXPECT_EQ(picture.width(), 40) << "the picture is stored smaller than it is drawn";
    EXPECT_EQ(PackMgr::findSkin("png.comp.far")->k, "assets/pc/big.atf");
    EXPECT_EQ(PackMgr::findSkin("png.icon.a")->k, "assets/unpack/android/icon/a.atf");
    expectLog("no picture png.comp.none");
    picture.skin("png.comp.none");
    EXPECT_EQ(picture.width(), 128) << "a missing skin shows noise, so that testers notice it";
    picture.skin("");
    EXPECT_EQ(picture.width(), 0);
}

// An animation reports its end, and stops when it is removed from the screen.
TEST_F(Interface, ClipsPlayWhileTheyAreSeen) {
    Clip& clip = screen.add<picturesUI>().pulse;
    int ended = 0;
    clip.playFromTo(-1, -1, clip.then([ended = &ended] { ++*ended; }));
    frame(13);
    EXPECT_EQ(clip.index(), 2);
    frame(20);
    EXPECT_EQ(clip.index(), 3);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(clip.isPlaying());
    clip.autoPlay(true);
    clip.parent()->removeSelf();
    EXPECT_FALSE(clip.isPlaying());
}

// Two animations of the same component: the second one replaces the first one's goal for x only.
TEST_F(Interface, MovesNumbersToTheirGoals) {
    auto& view = screen.add<picturesUI>();
    int done = 0;
    Tween::to(view.bar, 0.5, {.x = 100, .value = 1}, view.then([done = &done] { ++*done; }));
    Tween::to(view.bar, 0.2, {.x = 0});
    frame(13);
    EXPECT_EQ(view.bar.x(), 0);
    EXPECT_GT(view.bar.value(), 0.8);
    EXPECT_LT(view.bar.value(), 1);
    frame(20);
    EXPECT_EQ(view.bar.value(), 1);
    EXPECT_EQ(done, 1);
}

TEST_F(Interface, LinksInTextsAreTapped) {
    auto& view = screen.add<textsUI>();
    frame(2);
    std::string heard;
    view.linked.nativeText.onLink(view.then([heard = &heard](const std::string& link) { *heard += link; }));
    tap(view.linked.devicePlace(10, 12).x, view.linked.devicePlace(10, 12).y);
    EXPECT_EQ(heard, "");
    tap(view.linked.devicePlace(60, 12).x, view.linked.devicePlace(60, 12).y);
    EXPECT_EQ(heard, "elder");
}

TEST_F(Interface, AGlowLiesOverTheButtonOnce) {
    Instead glow(ObjFilterUtil::makeEffect,
                 [](const std::string&) -> std::shared_ptr<Node3D> { return make<UIBase3D>(); });
    Button& button = screen.add<picturesUI>().two;
    int before = button.numChildren();
    ObjFilterUtil::showEffect(button, true);
    ObjFilterUtil::showEffect(button, true);
    EXPECT_EQ(button.numChildren(), before + 1);
    ObjFilterUtil::showEffect(button, false);
    EXPECT_EQ(button.numChildren(), before);
}

// The operator of the game sends a list of pairs: a pattern for forbidden words, and the text that replaces them. The
// addresses of links stay as they are. "(" is no valid pattern and is logged.
TEST(HeXie, ReplacesWhatTheOperatorNames) {
    expectLog("no pattern: (");
    HeXie::hexieArr({"abc", "xyz", "(", "-", "y", "没$1"});
    EXPECT_EQ(HeXie::hexie("ABCabc剑"), "x没$1zx没$1z剑");
    EXPECT_EQ(HeXie::hexie("<a href='event:abc'>abc</a><abc剑>"), "<a href='event:abc'>x没$1z</a><x没$1z剑>");
    HeXie::ts(true);
    EXPECT_EQ(HeXie::hexie("没有abc里"), "冇有x冇$1z裡");
    HeXie::clear();
    EXPECT_FALSE(HeXie::active());
}

}  // namespace
