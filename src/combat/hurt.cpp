// Shows the effects of a fight in the scene: somebody is hurt, pushed away or struck by a special effect.
#include "animations/AnConst.h"
#include "base/HtmlUtil.h"
#include "combat/attackRules.h"
#include "combat/FightConfig.h"
#include "combat/Gathering.h"
#include "combat/Hurteff.h"
#include "combat/StateMap.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "world/entities/AnimalSonudControl.h"
#include "world/entities/FightPlay.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"
#include "world/replication/updates.h"

namespace {

constexpr int flashTime = 120, hurtTime = 300;  // milliseconds

// True for the player's own role and for his pets.
bool isOwn(const Thing* thing) {
    auto* pet = dynamic_cast<const Pet*>(thing);
    return thing && (thing->key.id == myself().id || (pet && pet->isOwn()));
}

void flash(Animal& animal) {
    animal.body->setRGB(5, 5, 5);
    animal.doOnce(flashTime, [animal = &animal] { showStates(*animal); });
}

// A monster that stands still shows the movement of being hurt, with its sound.
void Playhurt(Animal& animal) {
    bool isPerson = !animal.anData().personCidArr.empty();
    if (animal.data().kind != AnKind::MONSTER || isPerson || animal.Action() != AnConst::STAND) return;
    animal.setAction(AnConst::HURT, true);
    AnimalSonudControl::play(animal.data().cid, AnimalSonudControl::HURT);
    animal.doOnce(hurtTime, [animal = &animal] {
        if (animal->Action() == AnConst::HURT) animal->setAction(AnConst::STAND);
    });
}

// Shows a blow: the number that flies up, and the movement of whoever was hit.
void showHurt(Animal& animal, int32_t kind, int64_t change, int64_t by) {
    Hurteff::play(animal, change, kind, by);
    Playhurt(animal);
}
const OfferMember isHurt("hurt", showHurt);
// Scripts call Hurteff.getHurt().play(animal, value, kind, other).
const OfferAs numbers[] = {{"Hurteff.getHurt", [] { return Script::getDef("Hurteff"); }},
                           {"Hurteff.play", [](const Animal* animal, int64_t value, int32_t kind, int64_t other) {
                                if (animal) Hurteff::play(*animal, value, kind, other);
                            }}};

// Another player or a monster has hurt the own role. If it was a player, he is selected as the target, unless another
// target is selected already. Players of the same team or guild aren't selected, because their blow was meant for
// somebody else. In public scenes a text warns the own player of the attack.
void attacked(Thing& attacker) {
    constexpr int32_t attackedBy = 215315;
    constexpr double warnPause = 3000;
    auto& config = session<FightConfig>();
    config.struckAt = CacheTimer::time;
    if (attacker.data().kind != AnKind::USER) return;
    auto& user = static_cast<User&>(attacker);
    config.hurtBy(user);
    bool hasTarget = config.selectID() || config.lastUserID;
    if (!hasTarget && !isOfHisOwn(user.usData())) config.selectID(attacker.key.id);
    if (!MapUtil::isBaseScene() || CacheTimer::time - config.warnedAt < warnPause) return;
    config.warnedAt = CacheTimer::time;
    Alert(language(attackedBy, Html(attacker.data().nickname).markup));
}

// On the mining island a blow interrupts the mining.
void stopMining(Animal& miner) {
    if (miner.anData().self) session<Gathering>().stop();
    else if (miner.Action() == AnConst::waKuang) miner.setAction(AnConst::STAND);
}

// The server has changed the life of a role because of a blow. `change` is what the role loses; below 0 the role was
// healed. Flying numbers are only shown for blows that the player or his pets give or get.
const OnFight hurt(1, [](Animal& animal, int64_t change, int64_t, int32_t kind, int64_t by) {
    bool isShownWithoutChange = kind == Hurteff::Dodged || kind == Hurteff::Weaker || kind == Hurteff::Stronger;
    if (!change && !isShownWithoutChange) return;
    bool isHurt = change > 0;
    if (isHurt && animal.data().kind == AnKind::MONSTER) flash(animal);
    if (isHurt && MapUtil::here() == MAP_BRAWL) stopMining(animal);
    Thing* attacker = ThingUtil::getThingById(by);
    bool concernsPlayer = isOwn(&animal) || isOwn(attacker);
    if (kind <= 0 || !concernsPlayer) return;
    showHurt(animal, kind, change, by);
    bool isAttackedByOther = animal.anData().self && attacker && attacker != &animal;
    if (isAttackedByOther && isHurt) attacked(*attacker);
});

// Moves a role or monster that was pushed to another cell, charges there, or jumps there by a spell. A push can begin
// later; `delay` counts units of 80 milliseconds.
const OnFight moved(3, [](Animal& animal, int32_t isCharge, int32_t, int32_t direction, int32_t x, int32_t y,
                          int32_t delay, int32_t skill) {
    constexpr int delayUnit = 80;  // milliseconds
    Cell to{x, y};
    if (delay > 1 && !isCharge) {
        animal.doOnce(delayUnit * delay, [animal = &animal, to, direction = int64_t{direction}] {
            animal->fly(to, false, static_cast<int>(direction));
        });
    } else if (SkillConst::isSecretOrPlain(skill, SkillConst::SHUNYI)) {
        if (animal.anData().self) avatar().goPosauto(to);
        else animal.goPos(to);
    } else {
        if (isCharge) session<FightPlay>().PlaySelfEffect(animal, SkillConst::ChongZhuang);
        animal.fly(to, isCharge, direction);
    }
});

// A special ring or a combined skill of player and hero has taken effect.
const OnFight worked(17, [](Animal& animal, int32_t id) {
    if (SkillConst::isHejiSkill(id)) session<FightPlay>().PlaySelfEffect(animal, id, 0);
    else animal.body->addeffect(EffectUtil::getEffect("tj_" + std::to_string(id)));
});

}  // namespace
