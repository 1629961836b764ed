/*
 * Opens a scroll by moving its right rod and widening the visible part with it. The constructor
 * rolls it up to the width of one rod and, after a pause, starts unroll on each frame until the
 * rod reaches end_. Separately, vipShengJi fills in the contents.
 */
#include "session/hud/VipScroll.h"

#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/Column.h"
#include "screens/panels/UIopenManager.h"

namespace {

constexpr int rolledUp = 2000;  // milliseconds until it opens
constexpr double scrollSpeed = 3, rod = 16;

}  // namespace

VipScroll::VipScroll() {
    left_.setSkin(clip_bossnum.skin(), "0123456789/", 1, 11);
    left_.gap(-5);
    left_.scale(.75);
    left_.y(clip_bossnum.y());
    clip_bossnum.removeSelf();
    // The member initialisers have already read end_ and centre_ from the layout, so the rod can
    // be moved now.
    juanzhou2.x(juanzhou1.x() + rod / 2);
    showWidth(rod);
    uirect = Rectangle{0, 0, width(), height()};
    clickHandler(then([] { UIopenManager::Open({MenuParams::QUANLI, 1}); }));
    standInColumn(*this, Rank::Hint, Anchor::Near, 58);
    doOnce(rolledUp, [this] { doFrameLoop(1, &VipScroll::unroll); });
}

void VipScroll::unroll() {
    // The limit makes the rod land exactly on end_, so the comparison below can stop the timer.
    juanzhou2.x(std::min(juanzhou2.x() + scrollSpeed, end_));
    showWidth(juanzhou2.x() + rod);
    if (juanzhou2.x() == end_) clearTimer(&VipScroll::unroll);
}

// Before its day has come, it tells how long that takes.
void VipScroll::vipShengJi(int32_t level, int32_t done, int32_t needed) {
    clip_shengji.index(level), clip_bosslv.index(level + 1);
    left_.text(std::to_string(std::max(0, needed - done)));
    // The width depends on the text, so the text is set first.
    left_.x(centre_ - left_.textWidth() * left_.scale() / 2);
    int32_t day = table("VIP")["vip_item"][myself().vip].i("kaifu_day"), today = DateUtil::kfDayNum();
    // With kaifu_day 5, day 2 is early and gives index 2; from day 4 on the boss is shown.
    bool isEarly = day - 1 > today;
    showIf(!isEarly, img1, clip_bosslv, VIPboss, left_);
    showIf(isEarly, clip_tian, img2);
    clip_tian.index(std::max(0, day - 1 - today));
}
