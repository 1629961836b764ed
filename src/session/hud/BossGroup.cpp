#include "session/hud/BossGroup.h"

#include "animations/GameClip2D.h"
#include "config/GlobalConfig.h"
#include "gamedata/Definitions.h"
#include "screens/widgets/NewbieControl.h"
#include "world/notices/events.h"
#include "youshangUI.h"

BossGroup::BossGroup(youshangUI& bar) : bar_(bar), glow_(make<GameClip2D>()), arrow_(make<NewbieView>()) {
    glow_->setSourcedata("effect", "jindutiao", true);
    glow_->setPosition(bar.bossesBar.width() / 2, bar.bossesBar.height() / 2);
    bar.bossesBar.mouseEnabled = bar.bossesBar.mouseChildren = false;
    addEvent(Events::XIULUOBAOZANG_UPDATE2, [this](std::optional<int32_t> back) { back_ = back.value_or(back_); });
    show(false);
}
BossGroup::~BossGroup() = default;

void BossGroup::show(bool on) {
    if (isShown_ == on) return;
    isShown_ = on;
    showIf(on, bar_.bossesButton, bar_.bossesBackground, bar_.bossesBar);
    clearTimer(&BossGroup::updateShenMiData);
    arrow_->removeFromParent();
    if (!on) return;
    bar_.bossesBar.value(progress());
    doLoop(1000, &BossGroup::updateShenMiData);
}

void BossGroup::opened() { arrow_->removeFromParent(); }

// The elapsed part of the time until the guard appears again, from 0 to 1. It is 1 when he is there.
double BossGroup::progress() const {
    double wholeTime = table("union")["1"][0].d("open_time");
    double left = back_ ? GlobalConfig::daojishi(back_) : 0;
    bool isWaiting = left > 0 && left < wholeTime;
    return isWaiting ? 1 - left / wholeTime : 1;
}

// Called each second: updates the bar that fills until the guard of the treasure appears again. When the bar is full it
// glows, and an arrow points to the button.
void BossGroup::updateShenMiData() {
    double share = progress();
    bar_.bossesBar.value(share);
    bool isFull = share == 1;
    if (wasFull_ == isFull) return;
    wasFull_ = isFull;
    if (isFull) {
        bar_.bossesBar.addChild(glow_);
        arrow_->showDis(bar_.bossesButton, NewbieView::Below, "", 1);
    } else {
        glow_->removeSelf();
        arrow_->removeFromParent();
    }
}
