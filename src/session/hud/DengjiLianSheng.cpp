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

constexpr int together = 1000, seenFor = 2000;  // milliseconds
constexpr double fadeTime = .3, rise = 120;

// Tells of several levels that came within a second.
struct DengjiLianSheng : lianshengUI {
    double chunx = clip_liansheng.x();
    ShuziGunDong& shuzi = add<ShuziGunDong>(clip_liansheng);
    int32_t known = myself().lvl, gained = 0;

    DengjiLianSheng() {
        mouseEnabled = mouseChildren = false;
        shuzi.y(9);
        addEvent(Events::playerlvlup, [this] { doOnce(together, &DengjiLianSheng::count); });
    }
    void count() {
        int32_t levels = myself().lvl - std::exchange(known, myself().lvl);
        if (levels > 1) {
            gained = levels;
            tell();
        }
    }
    void tell() {
        standInColumn(*this, Rank::Gain, Anchor::Near, 113);
        if (takeTurn(Turn::News, then(&DengjiLianSheng::tell), this)) showPane(gained);
    }
    void leave() {
        keepClearOf(*this, Rank::Gain);  // from now on it goes its own way
        Tween::to(*this, fadeTime, {.y = y() - rise, .alpha = .04}, then([this] { removeSelf(); }));
    }
    void showPane(int32_t levels) {
        Tween::stop(*this);
        alpha(1);
        App::dialog->addChildAt(self(), 0);  // behind a window that opens just then
        shuzi.x(chunx - (levels < 10 ? 20 : levels < 100 ? 40 : 57));
        shuzi.creatStar(levels, 100, 50);
        doOnce(seenFor, &DengjiLianSheng::leave);
    }
};

const Controller<DengjiLianSheng> dengjiLianSheng;
const OfferAs levelsForScripts("DengjiLianSheng.showPane", [](int32_t levels) {
    auto& pane = session<DengjiLianSheng>();
    pane.gained = levels;
    pane.tell();
});

}  // namespace
