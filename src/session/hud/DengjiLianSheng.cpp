#include "combat/SkillAlertS.h"
#include "gamedata/UserData.h"
#include "lianshengUI.h"
#include "screens/widgets/ShuziGunDong.h"
#include "script/registry.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"
#include "world/entities/events.h"

namespace {

constexpr int together = 1000, seenFor = 2000, blink = 100;  // milliseconds
constexpr double fadeTime = .3, rises = 120;

// Tells of several levels that came within a second.
struct DengjiLianSheng : lianshengUI {
    double chunx = clip_liansheng.x();
    ShuziGunDong& shuzi = add<ShuziGunDong>(clip_liansheng);
    int32_t known = myself().lvl, told = 0;

    DengjiLianSheng() {
        mouseEnabled = mouseChildren = false;
        shuzi.y(8);
        addEvent(Events::playerlvlup, [this] { doOnce(together, &DengjiLianSheng::count); });
    }
    void count() {
        if (isSkillAlertShown()) return doOnce(together, &DengjiLianSheng::count);  // both stand in the middle
        int32_t gained = myself().lvl - std::exchange(known, myself().lvl);
        if (gained > 1) showPane(gained);
    }
    // A skill came with the levels: they are told again after it.
    void giveWay() {
        if (!isSkillAlertShown()) return;
        hide();
        known -= told;
        doOnce(together, &DengjiLianSheng::count);
    }
    void hide() {
        Tween::stop(*this);
        clearTimer(&DengjiLianSheng::giveWay), clearTimer(&DengjiLianSheng::leave);
        removeSelf();
    }
    void leave() {
        told = 0;
        Tween::to(*this, fadeTime, {.y = y() - rises, .alpha = .04}, then(&DengjiLianSheng::hide));
    }
    void showPane(int32_t levels) {
        told = levels;
        Tween::stop(*this);
        alpha(1);
        setPosition((StageObj::startWidth - width()) / 2, (StageObj::startHeight - height()) / 2);
        App::dialog->getTopBox().addChild(self());
        shuzi.x(chunx - (levels < 10 ? 20 : levels < 100 ? 40 : 57));
        shuzi.creatStar(levels, 100, 50);
        doLoop(blink, &DengjiLianSheng::giveWay);
        doOnce(seenFor, &DengjiLianSheng::leave);
    }
};

const Controller<DengjiLianSheng> dengjiLianSheng;

}  // namespace
