#include "session/hud/BossGroup.h"

#include "animations/GameClip2D.h"
#include "config/GlobalConfig.h"
#include "gamedata/Definitions.h"
#include "screens/widgets/NewbieControl.h"
#include "world/notices/events.h"
#include "youshangUI.h"

BossGroup::BossGroup(youshangUI& bar) : bar_(bar), glow_(make<GameClip2D>()), arrow_(make<NewbieView>()) {
    glow_->setSourcedata("effect", "jindutiao", true);
    glow_->setPosition(bar.jizhanboss_bar.width() / 2, bar.jizhanboss_bar.height() / 2);
    bar.jizhanboss_bar.mouseEnabled = bar.jizhanboss_bar.mouseChildren = false;
    addEvent(Events::XIULUOBAOZANG_UPDATE2, [this](std::optional<int32_t> back) { back_ = back.value_or(back_); });
    show(false);
}
BossGroup::~BossGroup() = default;

void BossGroup::show(bool on) {
    if (isShown_ == on) return;
    isShown_ = on;
    showIf(on, bar_.btn_yongzhezhilu, bar_.ditiao, bar_.jizhanboss_bar);
    clearTimer(&BossGroup::updateShenMiData);
    arrow_->removeFromParent();
    if (!on) return;
    bar_.jizhanboss_bar.value(waited());
    doLoop(1000, &BossGroup::updateShenMiData);
}

void BossGroup::opened() { arrow_->removeFromParent(); }

double BossGroup::waited() const {
    double whole = table("union")["1"][0].d("open_time"), left = back_ ? GlobalConfig::daojishi(back_) : 0;
    return left <= 0 || left >= whole ? 1 : 1 - left / whole;
}

void BossGroup::updateShenMiData() {
    double share = waited();
    bar_.jizhanboss_bar.value(share);
    bool isFull = share == 1;
    if (wasFull_ == isFull) return;
    wasFull_ = isFull;
    if (isFull) {
        bar_.jizhanboss_bar.addChild(glow_);
        arrow_->showDis(bar_.btn_yongzhezhilu, NewbieView::Below, "", 1);
    } else {
        glow_->removeSelf();
        arrow_->removeFromParent();
    }
}
