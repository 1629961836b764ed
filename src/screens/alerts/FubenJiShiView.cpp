#include "screens/alerts/FubenJiShiView.h"

#include "screens/panels/events.h"
#include "screens/widgets/ClipText.h"
#include "velm/App.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"

FubenJiShiView::FubenJiShiView() : number_(add<ClipText>()) {
    mouseEnabled = mouseChildren = false;
    clip_num.removeSelf();
    addEvent(Events::mobiletask_show, [this](bool isClear) {
        if (!isClear) removeSelf();  // a window has come
    });
}

void FubenJiShiView::showText(int32_t wave) {
    constexpr double fadesIn = .5, stays = 3;
    number_.text(std::to_string(wave));
    number_.setPosition(clip_num.x() + (clip_num.width() - number_.textWidth()) / 2, clip_num.y());
    setPosition((StageObj::stageWidth() - width()) / 2, 150);
    App::addChild(std::static_pointer_cast<Node3D>(self()));
    Tween::stop(*this);
    alpha(0);
    Tween::to(*this, fadesIn, {.alpha = 1},
              then([this] { Tween::to(*this, stays, {.alpha = 0}, then([this] { removeSelf(); }), Ease::quadIn); }));
}
