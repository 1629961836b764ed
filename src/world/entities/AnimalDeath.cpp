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

constexpr int lyingTime = 1000;   // milliseconds for which a corpse lies there before it fades out
constexpr double vanishTime = 2;  // seconds that the fading takes

const PackageRule died("AnimalScript", "AnimalDied");  // a function of scripts that is called at each death

// Puts a small view above a corpse.
void putAbove(MulitBody& corpse, const std::shared_ptr<View>& view, double height) {
    constexpr double scale = .7;
    view->setPosition(-view->width() * scale / 2, height);
    corpse.addMark(view, scale);
}

// Raises the events for the windows of dungeons, which count the dead monsters. `cid` is the row of the monster.
void tellOfDeath(int32_t cid) {
    if (MapUtil::here() == MAP_TONGTIAN) SendEvent(Events::tongtianbossdied);
    if (MapUtil::isDuplicate() && !AnKind::isBoss3(cid)) SendEvent(Events::fubenAnimalNumChange, AnKind::isBoss(cid));
    if (MapUtil::isTeShuMap()) SendEvent(Events::upteshu_dabaomoster, cid);
}

}  // namespace

// Lets the character fall. The corpse of a monster fades out, unless the player can search it.
void Animal::Died() {
    animalMove.dispose();
    anData().attacking = nullptr;
    onTargetDead.send("death of a leader", key.id);
    died(this);
    setAction(AnConst::DIE);
    sprite.upDateName();
    AnimalSonudControl::play(data().cid, AnimalSonudControl::DIED);
    if (data().kind != AnKind::MONSTER || isGuardian()) return;

    tellOfDeath(data().cid);
    body->chengeTitle({});
    bool canBeSearched = table("robot")[data().cid].i("isdead");
    if (canBeSearched) data().time = GlobalConfig::serverSeconds();  // showCorpseTime counts down from here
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
    constexpr int blinkTime = 300;  // milliseconds
    if (!isLying_) {
        isLying_ = true;
        showMarks();
        doLoop(blinkTime, &Animal::blink);
    }
    showCorpseTime();
    if (digs) showDigs(*digs);
}

// Shows how long the corpse will still lie there, if the player can find something in it.
void Animal::showCorpseTime() {
    constexpr double height = 10;
    const Value& row = table("robot")[data().cid];
    bool holdsItems = row.i("kill_type") && row["drop_sub"].size();
    if (!holdsItems) return;
    if (!corpseTime_) {
        corpseTime_ = make<washi_biaotouUI>();
        corpseTime_->kindIcon.skin("png.biaotou.washi_" + row.s("kill_type"));
        putAbove(*body, corpseTime_, height);
    }
    if (data().time <= 0) data().time = GlobalConfig::serverSeconds();  // it has died just now
    int32_t secondsLeft = GlobalConfig::daojishi(data().time + row.i("isdead"));
    corpseTime_->timeLabel.text(DateUtil::getPeriodTimes_b(std::max<int64_t>(secondsLeft, 0)));
}

void Animal::showDigs(int32_t digs) {
    constexpr double height = 90;
    if (!digs_) {
        digs_ = make<tansuoUI>();
        putAbove(*body, digs_, height);
    }
    digs_->visible(digs > 0);
    digs_->countClip.index(digs);
}
