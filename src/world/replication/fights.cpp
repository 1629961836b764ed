// The changes of a character in a fight, which the server sends as `valuesChanged`: his health, his strength, his
// crimes and so on. See OnUpdate.
#include "animations/AnConst.h"
#include "world/entities/User.h"
#include "world/events.h"
#include "world/replication/events.h"
#include "world/replication/updates.h"

void live(Animal& character, int64_t hp) {
    bool wasAlive = !character.isDied();
    character.anData().hp = hp;
    if (wasAlive && character.isDied()) character.Died();
    if (!wasAlive && !character.isDied()) character.setAction(AnConst::STAND);
}

namespace {

// A value of the message that the client ignores.
using Unused = int32_t;

void showHealth(Animal& character) {
    character.sprite.updataBar();
    if (character.anData().self) SendEvent(Events::playerhpmpchange);
}

const OnFight health(1, [](Animal& character, int64_t, int64_t hp) {
    live(character, hp);
    showHealth(character);
    character.showGate();
});

const OnFight mana(2, [](Animal& character, Unused, Unused, int32_t mp) {
    character.anData().mp = mp;
    showHealth(character);
});

const OnFight maximums(8, [](Animal& character, int64_t maxhp, int32_t maxmp, int32_t maxForce) {
    AnData& data = character.anData();
    data.maxhp = maxhp;
    data.maxmp = maxmp;
    data.maxNeiGongMP = maxForce;
    data.hp = std::min(data.hp, maxhp);
    data.mp = std::min(data.mp, maxmp);
    data.NeiGong = std::min(data.NeiGong, maxForce);
    showHealth(character);
});

const OnFight fighting(11, [](Animal& character, int32_t isFighting) {
    character.anData().fighting = isFighting > 0;
    if (isFighting <= 0 && character.Action() == AnConst::TOFIGHT) character.setAction(AnConst::STAND);
});

// The player who gets the items of a boss.
const OnFight owner(12, [](Animal& boss, int64_t killer, const std::string& name) {
    boss.anData().killer = killer;
    boss.anData().customDesc = name;
    SendEvent(Events::changeGuiShuName, name);
});

const OnFight crime(7, [](User& user, int32_t crime) {
    user.usData().crime = crime;
    user.sprite.upDateName();
    if (user.usData().self) SendEvent(Events::playerprochange);
});

const OnFight wearsWings(23, [](Animal& character, int32_t id) {
    constexpr size_t wings = 2;  // place in the list
    AnData& data = character.anData();
    data.winId = id;
    if (data.personCidArr.size() > wings) data.personCidArr[wings] = id;
});

const OnFight force(27, [](User& user, Unused, Unused, int32_t force) {
    user.usData().NeiGong = force;
    user.sprite.updataBar();
    if (user.usData().self) SendEvent(Events::updataCurrShield, force);
});

const OnFight rebirth(30, [](Animal& character, Unused, Unused, Unused, int32_t count) {
    character.anData().trangeLvl = count;
    character.sprite.upDateName();
});

const OnFight shield(33, [](Animal& character, Unused, int32_t shield, int32_t maxShield) {
    character.anData().hudun = shield;
    character.anData().maxhudun = maxShield;
    character.sprite.updataBar();
});

// Another player has merged with his hero. For the player himself the server sends `heroPauseChanged`.
const OnFight merged(34, [](User& user, int32_t seconds) {
    if (!user.usData().self) user.yingxiongheit(seconds);
});

}  // namespace
