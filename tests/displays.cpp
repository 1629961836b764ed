#include "cornersUI.h"
#include "interface.h"
#include "velm/UILayout.h"
#include "velm/UIMouseMgr.h"
#include "windowUI.h"

namespace {

// A window and a screen with parts in its corners, on displays of different sizes.
struct Displays : Interface {
    std::shared_ptr<windowUI> window_ = make<windowUI>();
    cornersUI& corners = screen.add<cornersUI>();

    Displays() : Interface(2400, 1080) { window_->show(); }
};

// The game draws in units of its own. The scale is chosen so that a display is always at least 1280 units wide and 720
// units high. The engine below has larger units of its own: mobileWidth and mobileHeight.
TEST_F(Displays, HaveTheirOwnCanvas) {
    struct {
        int width, height;  // of the display, in pixels
        double startWidth, startHeight, scale, mobileWidth, mobileHeight;
    } cases[] = {
        {1280, 720, 1280, 720, 1, 1024, 576},
        {1920, 1080, 1280, 720, 1.5, 1024, 576},
        {2400, 1080, 1600, 720, 1.5, 1280, 576},
        {2048, 1536, 1280, 960, 1.6, 1024, 768},
    };
    for (const auto& c : cases) {
        StageObj::changeStage(c.width, c.height);
        EXPECT_EQ(StageObj::startWidth, c.startWidth) << c.width;
        EXPECT_EQ(StageObj::startHeight, c.startHeight) << c.width;
        EXPECT_EQ(StageObj::scaleX, c.scale) << c.width;
        EXPECT_EQ(StageObj::mobileWidth, c.mobileWidth) << c.width;
        EXPECT_EQ(StageObj::mobileHeight, c.mobileHeight) << c.width;
    }
}

// After a change of the size, parts in a corner or in the middle are still there, and can be tapped there.
TEST_F(Displays, KeepEverythingInPlaceAndInReach) {
    constexpr double halfWidth = 24;
    auto& gem = screen.add<Image>("png.comp.gem");
    UILayout::layout(gem, 0.5, 0.1, -halfWidth);  // in the middle of the width, and near the upper edge
    frame(2);
    expectPicture("phone");
    for (auto [width, height] : {std::pair{1280, 720}, {800, 700}, {1920, 1080}}) {
        resize(width, height);
        frame();
        int taps = 0;
        corners.bottomRight.clickHandler(corners.then([taps = &taps] { ++*taps; }));
        tap(dynamic_cast<UIBase3D&>(*window_->getChildByName("close")));
        tap(width - 20.0, height - 20.0);  // the button in the corner
        EXPECT_EQ(taps, 1) << width;
        EXPECT_FALSE(window_->isPopup()) << width;
        EXPECT_EQ(gem.x() + halfWidth, StageObj::startWidth / 2) << width;
        window_->show();
    }
}

// A finger that moves a little during a tap doesn't drag anything yet. The limit is 10 units, which are 15 pixels here.
TEST_F(Displays, AFingerMayRollAsFarWhereThePixelsAreSmall) {
    constexpr int finger = 1;
    press(100, 100);
    move(114, 100);
    EXPECT_TRUE(UIMouseMgr::isStill(finger));
    move(116, 100);
    EXPECT_FALSE(UIMouseMgr::isStill(finger));
    release(116, 100);
}

}  // namespace
