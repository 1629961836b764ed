#include "cornersUI.h"
#include "interface.h"
#include "velm/UILayout.h"
#include "velm/UIMouseMgr.h"
#include "windowUI.h"

namespace {

// The same screen on displays of other sizes: what hangs on an edge or in the middle stays there.
struct Displays : Interface {
    std::shared_ptr<windowUI> window_ = make<windowUI>();
    cornersUI& corners = screen.add<cornersUI>();

    Displays() : Interface(2400, 1080) { window_->show(); }
};

TEST_F(Displays, HaveTheirOwnCanvas) {
    struct {
        int width, height;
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

TEST_F(Displays, KeepEverythingInPlaceAndInReach) {
    auto& middle = screen.add<Image>("png.comp.gem");
    UILayout::layout(middle, 0.5, 0.1, -24);
    frame(2);
    expectPicture("phone");
    for (auto [width, height] : {std::pair{1280, 720}, {800, 700}, {1920, 1080}}) {
        resize(width, height);
        frame();
        int taps = 0;
        corners.bottomRight.clickHandler(corners.then([taps = &taps] { ++*taps; }));
        tap(dynamic_cast<UIBase3D&>(*window_->getChildByName("close")));
        tap(width - 20.0, height - 20.0);
        EXPECT_EQ(taps, 1) << width;
        EXPECT_FALSE(window_->isPopup()) << width;
        EXPECT_EQ(middle.x() + 24, StageObj::startWidth / 2) << width;
        window_->show();
    }
}

TEST_F(Displays, AFingerMayRollAsFarWhereThePixelsAreSmall) {
    press(100, 100);
    move(114, 100);
    EXPECT_TRUE(UIMouseMgr::isStill(1));
    move(116, 100);
    EXPECT_FALSE(UIMouseMgr::isStill(1)) << "it drags";
    release(116, 100);
}

}  // namespace
