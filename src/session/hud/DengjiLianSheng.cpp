#include "gamedata/UserData.h"
#include "lianshengUI.h"
#include "screens/Column.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/ShuziGunDong.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "velm/Tween.h"
#include "world/entities/events.h"

namespace {

constexpr int countPause = 1000, shownFor = 2000;  // milliseconds
constexpr double fadeTime = .3, rise = 120;

// Shows how many levels the player has gained, if there were several within a second.
struct DengjiLianSheng : lianshengUI {
    double chunx = digitClip.x();
    ShuziGunDong& digits = add<ShuziGunDong>(digitClip);
    int32_t countedLevel = myself().lvl, gained = 0;

    DengjiLianSheng() {
        mouseEnabled = mouseChildren = false;
        digits.y(9);
        addEvent(Events::playerlvlup, [this] { doOnce(countPause, &DengjiLianSheng::count); });
    }
    void count() {
        int32_t levels = myself().lvl - countedLevel;
        countedLevel = myself().lvl;
        if (levels <= 1) return;
        gained = levels;
        showWhenFree();
    }
    // Shows the number when nothing more important is on the screen.
    void showWhenFree() {
        standInColumn(*this, Rank::Gain, Anchor::Near, 113);
        if (takeTurn(Turn::News, then(&DengjiLianSheng::showWhenFree), this)) showPane(gained);
    }
    void leave() {
        keepClearOf(*this, Rank::Gain);  // takes it out of the column, which would set its height while it rises
        Tween::to(*this, fadeTime, {.y = y() - rise, .alpha = .04}, then([this] { removeSelf(); }));
    }
    void showPane(int32_t levels) {
        Tween::stop(*this);
        alpha(1);
        App::dialog->addChildAt(self(), 0);  // behind all windows
        digits.x(chunx - shiftFor(levels));
        digits.creatStar(levels, 100, 50);
        doOnce(shownFor, &DengjiLianSheng::leave);
    }
    // By how many pixels the number begins more to the left, so that its middle stays in place.
    static double shiftFor(int32_t levels) {
        if (levels < 10) return 20;
        return levels < 100 ? 40 : 57;
    }
};

const Controller<DengjiLianSheng> dengjiLianSheng;
const OfferAs levelsForScripts("DengjiLianSheng.showPane", [](int32_t levels) {
    auto& pane = session<DengjiLianSheng>();
    pane.gained = levels;
    pane.showWhenFree();
});

}  // namespace
