#include "animations/AnConst.h"
#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "script/PackageRule.h"
#include "tansuoUI.h"
#include "washi_biaotouUI.h"
#include "world/entities/Animal.h"
#include "world/entities/AnimalSonudControl.h"
#include "world/entities/events.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int lyingTime = 1000;   // milliseconds
constexpr double vanishTime = 2;  // seconds

const PackageRule died("AnimalScript", "AnimalDied");

}  // namespace

void Animal::Died() {
    animalMove.dispose();
    anData().attacking = nullptr;
    onTargetDead.send("death of a leader", key.id);
    died(this);
    setAction(AnConst::DIE);
    sprite.upDateName();
    AnimalSonudControl::play(data().cid, AnimalSonudControl::DIED);
    if (data().kind != AnKind::MONSTER || isGuardian()) return;
    if (MapUtil::here() == MAP_TONGTIAN) SendEvent(Events::tongtianbossdied);
    int32_t cid = data().cid;
    if (MapUtil::isDuplicate() && !AnKind::isBoss3(cid)) SendEvent(Events::fubenAnimalNumChange, AnKind::isBoss(cid));
    if (MapUtil::isTeShuMap()) SendEvent(Events::upteshu_dabaomoster, cid);
    body->chengeTitle({});
    if (table("robot")[data().cid].i("isdead")) data().time = GlobalConfig::serverSeconds();
    else
        doOnce(lyingTime, [this] {
            if (inView) fade(0, {}, vanishTime);
        });
}

void Animal::blink() {
    isBright_ = !isBright_;
    double light = isBright_ ? 3 : 1;
    body->setRGB(light, light, light);
}

void Animal::showWashi(std::optional<int32_t> digs) {
    constexpr double size = .7;
    auto put = [this](const std::shared_ptr<View>& view, double height) {
        view->setPosition(-view->width() * size / 2, height);
        body->addMark(view, size);
    };
    constexpr int blinkTime = 300;  // milliseconds
    constexpr double above = 10, higher = 90;
    const Value& row = table("robot")[data().cid];
    if (!std::exchange(isLying_, true)) {
        showMarks();
        doLoop(blinkTime, &Animal::blink);
    }
    if (row.i("kill_type") && row["drop_sub"].size()) {
        if (!washi_) {
            washi_ = make<washi_biaotouUI>();
            washi_->washi_1.skin("png.biaotou.washi_" + row.s("kill_type"));
            put(washi_, above);
        }
        if (data().time <= 0) data().time = GlobalConfig::serverSeconds();  // it has fallen just now
        int32_t left = GlobalConfig::daojishi(int64_t{data().time} + row.i("isdead"));
        washi_->time.text(DateUtil::getPeriodTimes_b(std::max<int64_t>(left, 0)));
    }
    if (!digs) return;
    if (!digs_) {
        digs_ = make<tansuoUI>();
        put(digs_, higher);
    }
    digs_->visible(*digs > 0);
    digs_->clip_52.index(*digs);
}
