/*
 * Shows one of two notices above the bottom of the main screen, one for automatic walking and one
 * for automatic fighting, each with its own clip and button. alertRoot clears the other mode
 * first, then shows the clip of its own mode and decides about its button. Clips are made on first
 * use and stay in dic_, so hideRoot only takes them off the screen.
 */
#include "session/ZiDongZhanDou3DView.h"

#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "velm/StageObj.h"
#include "velm/UI3D.h"
#include "world/entities/GameClip2D.h"
#include "world/map/MapUtil.h"
#include "world/player/PlayerRoute.h"

namespace {

constexpr int32_t lastLevelWithShoes = 72;  // from then on one walks
constexpr double aboveBottom = 235;

}  // namespace

ZiDongZhanDou3DView::ZiDongZhanDou3DView() {
    showIf(false, clip_xunlu, clip_zhandou, btn_feixie, btn_shezhi, clip_feixie);
    for (Button* button : {&btn_feixie, &btn_shezhi}) button->uirect = Rectangle{-30, 0, 110, 100};
    click(btn_feixie, [] { session<PlayerRoute>().exeFly(); });
    click(btn_shezhi, [] { UIopenManager::Open({MenuParams::Fuzhu, 0, MenuParams::OPEN}); });
}

void ZiDongZhanDou3DView::alertRoot(Mode mode) {
    hideRoot(mode == xunlu ? zhandou : xunlu);
    auto& clip = dic_[mode];
    if (!clip) {
        clip = make<GameClip2D>();
        clip->setSourcedata("effect", mode == xunlu ? "zidongxunlu" : "zidongzhandou", true);
        clip->setPosition(100, 75);
    }
    if (!parent()) UI3D::wrapperMainui().addChild(self()), updateLayout();
    addChild(clip);
    showIf(mode == xunlu && myself().lvl <= lastLevelWithShoes && MapUtil::isBaseScene(), btn_feixie);
    showIf(mode == zhandou, btn_shezhi);
}

void ZiDongZhanDou3DView::hideRoot(Mode mode) {
    // The entry is empty for a mode that has not been shown yet, as when alertRoot runs for the
    // first time.
    if (dic_[mode]) dic_[mode]->removeSelf();
    (mode == xunlu ? btn_feixie : btn_shezhi).visible(false);
}

void ZiDongZhanDou3DView::updateLayout() {
    setPosition((StageObj::startWidth - width()) / 2, StageObj::startHeight - aboveBottom);
}
