// What one sees when somebody is hurt.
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

bool isOwn(const Thing* thing) {
    auto* pet = dynamic_cast<const Pet*>(thing);
    return thing && (thing->key.id == myself().id || (pet && pet->isOwn()));
}

void flash(Animal& animal) {
    animal.body->setRGB(5, 5, 5);
    animal.doOnce(flashTime, [animal = &animal] { showStates(*animal); });
}

void Playhurt(Animal& animal) {
    bool isPerson = !animal.anData().personCidArr.empty();
    if (animal.data().kind != AnKind::MONSTER || isPerson || animal.Action() != AnConst::STAND) return;
    animal.setAction(AnConst::HURT, true);
    AnimalSonudControl::play(animal.data().cid, AnimalSonudControl::HURT);
    animal.doOnce(hurtTime, [animal = &animal] {
        if (animal->Action() == AnConst::HURT) animal->setAction(AnConst::STAND);
    });
}

void showHurt(Animal& animal, int32_t kind, int64_t change, int64_t by) {
    Hurteff::play(animal, change, kind, by);
    Playhurt(animal);
}
const OfferMember isHurt("hurt", showHurt);
// Hurteff.getHurt().play(animal, value, kind, other)
const OfferAs numbers[] = {{"Hurteff.getHurt", [] { return Script::getDef("Hurteff"); }},
                           {"Hurteff.play", [](const Animal* animal, int64_t value, int32_t kind, int64_t other) {
                                if (animal) Hurteff::play(*animal, value, kind, other);
                            }}};

// Whoever hurts the player becomes his target, if he has none and isn't locked to somebody. A friend's blow was meant
// for somebody else.
void attacked(Thing& attacker) {
    constexpr int32_t attackedBy = 215315;
    constexpr double warnPause = 3000;
    auto& config = session<FightConfig>();
    config.struckAt = CacheTimer::time;
    if (attacker.data().kind != AnKind::USER) return;
    auto& user = static_cast<User&>(attacker);
    config.hurtBy(user);
    if (!config.selectID() && !config.lastUserID && !isOfHisOwn(user.usData())) config.selectID(attacker.key.id);
    if (!MapUtil::isBaseScene() || CacheTimer::time - config.warnedAt < warnPause) return;
    config.warnedAt = CacheTimer::time;
    Alert(language(attackedBy, Html(attacker.data().nickname).markup));
}

// On the island whoever is hit drops his pick.
void stopMining(Animal& who) {
    if (who.anData().self) session<Gathering>().stop();
    else if (who.Action() == AnConst::waKuang) who.setAction(AnConst::STAND);
}

const OnFight hurt(1, [](Animal& animal, int64_t change, int64_t, int32_t kind, int64_t by) {
    bool isSeen = change || kind == Hurteff::Dodged || kind == Hurteff::Weaker || kind == Hurteff::Stronger;
    if (!isSeen) return;
    if (animal.data().kind == AnKind::MONSTER && change > 0) flash(animal);
    if (change > 0 && MapUtil::here() == MAP_BRAWL) stopMining(animal);
    Thing* attacker = ThingUtil::getThingById(by);
    if (kind <= 0 || (!isOwn(&animal) && !isOwn(attacker))) return;
    showHurt(animal, kind, change, by);
    if (animal.anData().self && attacker && attacker != &animal && change > 0) attacked(*attacker);
});

// Pushed away, charging, or blinking to another place.
const OnFight moved(3, [](Animal& who, int32_t isCharge, int32_t, int32_t direction, int32_t x, int32_t y,
                          int32_t delay, int32_t skill) {
    constexpr int pause = 80;
    Cell to{x, y};
    if (delay > 1 && !isCharge) {
        who.doOnce(pause * delay, [who = &who, to, direction = int64_t{direction}] {
            who->fly(to, false, static_cast<int>(direction));
        });
    } else if (SkillConst::isSecretOrPlain(skill, SkillConst::SHUNYI)) {
        if (who.anData().self) avatar().goPosauto(to);
        else who.goPos(to);
    } else {
        if (isCharge) session<FightPlay>().PlaySelfEffect(who, SkillConst::ChongZhuang);
        who.fly(to, isCharge, direction);
    }
});

// A ring has worked, or a skill of heroes.
const OnFight worked(17, [](Animal& who, int32_t id) {
    if (SkillConst::isHejiSkill(id)) session<FightPlay>().PlaySelfEffect(who, id, 0);
    else who.body->addeffect(EffectUtil::getEffect("tj_" + std::to_string(id)));
});

}  // namespace
