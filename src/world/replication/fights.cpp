// How somebody fares: his life, his strength and what he gains.
#include "animations/AnConst.h"
#include "world/entities/User.h"
#include "world/events.h"
#include "world/replication/events.h"
#include "world/replication/updates.h"

void live(Animal& who, int64_t hp) {
    bool wasAlive = !who.isDied();
    who.anData().hp = hp;
    if (wasAlive && who.isDied()) who.Died();
    if (!wasAlive && !who.isDied()) who.setAction(AnConst::STAND);
}

namespace {

// Some kinds fill what the old servers sent here.
using Unused = int32_t;

void showLife(Animal& who) {
    who.sprite.updataBar();
    if (who.anData().self) SendEvent(Events::playerhpmpchange);
}

const OnFight life(1, [](Animal& who, int64_t, int64_t hp) {
    live(who, hp);
    showLife(who);
    who.showGate();
});

const OnFight mp(2, [](Animal& who, Unused, Unused, int32_t mp) {
    who.anData().mp = mp;
    showLife(who);
});

const OnFight most(8, [](Animal& who, int64_t maxhp, int32_t maxmp, int32_t maxForce) {
    AnData& data = who.anData();
    data.maxhp = maxhp;
    data.maxmp = maxmp;
    data.maxNeiGongMP = maxForce;
    data.hp = std::min(data.hp, maxhp);
    data.mp = std::min(data.mp, maxmp);
    data.NeiGong = std::min(data.NeiGong, maxForce);
    showLife(who);
});

const OnFight fighting(11, [](Animal& who, int32_t isFighting) {
    who.anData().fighting = isFighting > 0;
    if (isFighting <= 0 && who.Action() == AnConst::TOFIGHT) who.setAction(AnConst::STAND);
});

const OnFight owner(12, [](Animal& who, int64_t killer, const std::string& name) {
    who.anData().killer = killer;
    who.anData().customDesc = name;
    SendEvent(Events::changeGuiShuName, name);
});

const OnFight crime(7, [](User& user, int32_t crime) {
    user.usData().crime = crime;
    user.sprite.upDateName();
    if (user.usData().self) SendEvent(Events::playerprochange);
});

const OnFight wearsWings(23, [](Animal& who, int32_t id) {
    AnData& data = who.anData();
    data.winId = id;
    if (data.personCidArr.size() > 2) data.personCidArr[2] = id;
});

const OnFight force(27, [](User& user, Unused, Unused, int32_t force) {
    user.usData().NeiGong = force;
    user.sprite.updataBar();
    if (user.usData().self) SendEvent(Events::updataCurrShield, force);
});

const OnFight rebirth(30, [](Animal& who, Unused, Unused, Unused, int32_t level) {
    who.anData().trangeLvl = level;
    who.sprite.upDateName();
});

const OnFight shield(33, [](Animal& who, Unused, int32_t shield, int32_t most) {
    who.anData().hudun = shield;
    who.anData().maxhudun = most;
    who.sprite.updataBar();
});

// With his hero; the player himself hears of it in another way.
const OnFight merged(34, [](User& user, int32_t seconds) {
    if (!user.usData().self) user.yingxiongheit(seconds);
});

}  // namespace
