/*
 * Shows a number above the scene for a short time and then takes itself off the stage. The clip
 * from the layout is removed at once and only lends its position and width to the text that stands
 * in for it.
 */
#include "screens/alerts/FubenJiShiView.h"

#include "screens/Column.h"
#include "screens/panels/events.h"
#include "screens/widgets/ClipText.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/Tween.h"

FubenJiShiView::FubenJiShiView() : number_(add<ClipText>()) {
    mouseEnabled = mouseChildren = false;
    standInColumn(*this, Rank::News, Anchor::Near, 76);
    clip_num.removeSelf();
    addEvent(Events::mobiletask_show, [this](bool isClear) {
        if (!isClear) removeSelf();  // a large window covers the main screen
    });
}

void FubenJiShiView::showText(int32_t wave) {
    constexpr double fadeIn = .5, stay = 2, fadeOut = 1;  // seconds
    number_.text(std::to_string(wave));
    number_.setPosition(clip_num.x() + (clip_num.width() - number_.textWidth()) / 2, clip_num.y());
    App::getBottom().addChild(*this);  // below all windows
    // A fade left over from the previous number would go on changing alpha.
    Tween::stop(*this);
    alpha(0);
    Tween::to(*this, fadeIn, {.alpha = 1});
    // The delay counts from the call, so it includes the fade-in: (0.5 + 2) * 1000 = 2500 ms. The
    // fade-out then ends at 3.5 s.
    doOnce((fadeIn + stay) * 1000, [this] { Tween::to(*this, fadeOut, {.alpha = 0}, then([this] { removeSelf(); })); });
}

static const Offer<&FubenJiShiView::showText> waveNumber;
