#include "world/entities/FightPlay.h"

#include "animations/AnConst.h"
#include "base/lists.h"
#include "base/random.h"
#include "engine/core/Engine3D.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/SkillConst.h"
#include "gamedata/ThingAttackVO.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "screens/GMControl.h"
#include "screens/NewSoundControl.h"
#include "velm/App.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"
#include "velm/UILoader.h"
#include "world/entities/AnimalSonudControl.h"
#include "world/entities/messages.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapSprite.h"
#include "world/replication/messages.h"

namespace {

// The elements of the list in a skill's column "effectinfo". Cast, HitOnSelf, Area and Hit are the names of the effects
// that are shown. The other elements are switches that say how these effects are placed.
enum Info { Cast, IsTurned, HitOnSelf, Area, Hit, HitOnGround, CastOnGround, CastInFront, HitBelow };

// The name of an effect, or an empty text if the skill has none of this kind.
std::string nameOf(const Value& info, Info element) {
    const Value& name = info[element];
    return name.kind() == Value::Text ? name.s() : "";
}

const GMWord eff2d("eff2d", [](const Value&) { session<FightPlay>().isDatEff ^= true; });

// Whether the direction leads to the right or down, and not up, to the left or to the upper left.
bool isRightOrDown(int direction) { return direction >= AnConst::RIGHT_UP && direction <= AnConst::LEFT_DOWN; }

// Whether the attacks of the character have the sounds of their skills. Monsters have sounds of their own instead.
bool hasSkillSounds(const Animal& attacker) {
    constexpr AnKind::Kind kinds[] = {AnKind::PLAYER, AnKind::USER, AnKind::PET};
    return has(kinds, attacker.data().kind) || AnKind::isBoss3(attacker.data().cid);
}

void playSound(const std::string& name) { NewSoundControl::getInstance().playAudio(name); }

// The name of the sound with which a character begins to use a skill.
std::string castSound(int32_t skill, const Animal& attacker) {
    if (skill == SkillConst::BASIC_SKILL) return chance() < .5f ? "akt1" : "akt2";
    std::string name = std::to_string(skill);
    if (skill == SkillConst::GONGSHA) name += "_" + std::to_string(attacker.data().gender);
    return name;
}

// The skill whose effects are shown. An attack that uses up the buff of LIEHUO or ZHURI looks like that skill, except
// for attacks that always have their own effects.
int32_t shownSkillOf(int32_t skill, int32_t mark) {
    bool hasOwnEffects = SkillConst::isHeJi(skill) || SkillConst::isSecretOrPlain(skill, SkillConst::KAITIAN) ||
                         SkillConst::isSecretOrPlain(skill, SkillConst::ChongZhuang);
    if (hasOwnEffects) return skill;
    if (mark == SkillConst::OfZHURI) return SkillConst::ZHURI;
    return mark == SkillConst::OfLIEHUO ? int32_t{SkillConst::LIEHUO} : skill;
}

// Shows an effect at a place of the scene. Characters that stand further down on the map are drawn over it. With
// `inFront` the effect is drawn over the character that stands at the same place. A direction of -1 doesn't turn it.
void onGround(const std::string& name, MapPoint place, bool inFront, int direction = -1) {
    if (session<FightPlay>().isDatEff) {
        session<ThingSprite>().addEffdat(name, place, true, false, direction);
        return;
    }
    auto effect = EffectUtil::getEffect(name);
    if (!effect) return;
    if (inFront) place.y += 5;  // things further down on the map are drawn later
    effect->setPosition(place.x, -2 * place.y);
    if (direction > 0) effect->rotationZ(-AnConst::getYrot(direction));
    BasicEngine3D::current->root3d.add(std::move(effect));
}

// Shows the picture of a combined skill of the player and his heroes. It rises at the right of the screen, stays there
// for a second, and fades out.
void announce(int32_t skill) {
    constexpr double fromRight = 520, startY = 340, endY = 100, size = .5;
    static constexpr double riseSeconds = .3, fadeSeconds = .5, endAlpha = .1;
    constexpr int stayTime = 1000;  // milliseconds
    auto picture = make<UILoader>();
    UILoader& shown = *picture;
    shown.mouseEnabled = false;
    shown.load(UrlManager::getZhenbaoSkill(std::to_string(skill)));
    shown.scale(size);
    shown.setPosition(StageObj::startWidth - fromRight, startY);
    App::getBottom().addChild(picture);  // windows cover it
    Tween::to(shown, riseSeconds, {.y = endY});
    shown.doOnce(static_cast<int>(riseSeconds * 1000) + stayTime, [shown = &shown] {
        Tween::to(*shown, fadeSeconds, {.alpha = endAlpha}, shown->then([shown] { shown->removeSelf(); }));
    });
}

}  // namespace

FightPlay::FightPlay() { reply(somebodyStruck, *this, &FightPlay::thingAttackHandler); }

// Shows an attack that the server reports. The player's own attacks are left out: the client has shown them already
// when the player attacked, and would report the hit a second time.
void FightPlay::thingAttackHandler(const ThingAttacks& attack) {
    if (attack.attackId == myself().id) return;
    auto blow = std::make_shared<ThingAttackVO>();
    blow->attackId = attack.attackId;
    blow->skillId = attack.skillId;
    blow->skillLvl = attack.skillLvl;
    blow->targetPoint = {attack.targetPoint.x, attack.targetPoint.y};
    blow->dir = attack.dir;
    blow->gongsha = attack.gongsha;
    blow->targets.assign(attack.targets.begin(), attack.targets.end());
    playAttack(blow);
}

// Completes the attack with the values of its skill, and lets the attacker begin it. Attackers out of view are ignored.
void FightPlay::playAttack(const std::shared_ptr<ThingAttackVO>& blow) {
    const Value& row = table("skill")[blow->skillId];
    Animal* attacker = ThingUtil::getAnimalById(blow->attackId);
    bool canAttack = attacker && attacker->inView && !attacker->isDied();
    if (row.isNull() || !canAttack) return;
    bool isOwn = attacker->anData().self;
    if (isOwn && attacker->attack.isAttack()) return;
    const Value& limit = row["limit"];
    blow->isMulit = limit.i("object") > 1;
    blow->isFire = limit.i("move_speed");
    blow->skillName = row.s("name");
    blow->atimer = SkillConst::atiemr(limit);
    // An attacker who is still walking stops at once: another player on his current cell, a monster at the end of its
    // path.
    if (attacker->data().kind == AnKind::USER) attacker->goPos(attacker->pathPosition);
    else if (!isOwn) attacker->clearWalkSteps();
    attacker->attack.start(blow);
    if (!hasSkillSounds(*attacker)) AnimalSonudControl::play(attacker->data().cid, AnimalSonudControl::Attack);
}

// Shows the effect at the attacker with which a skill begins, and plays its sound.
void FightPlay::PlaySelfEffect(Animal& attacker, int32_t skill, int32_t mark) {
    if (!isShowSkill) return;
    skill = shownSkillOf(skill, mark);
    if (attacker.anData().self && SkillConst::isHejiSkill(skill)) announce(skill);
    if (hasSkillSounds(attacker)) playSound(castSound(skill, attacker));

    const Value& info = table("skill")[skill]["effectinfo"];
    std::string effect = nameOf(info, Cast);
    if (effect.empty()) return;
    constexpr int notTurned = -1;
    int direction = info[IsTurned].truthy() ? attacker.Dir() : notTurned;
    MapPoint place{attacker.x(), attacker.y()};
    if (skill == SkillConst::ZHURI) {  // its effect lies on the ground, and is turned all the same
        bool isInFront = direction != notTurned && !isRightOrDown(direction);
        onGround(effect, place, isInFront, direction);
    } else if (info[CastOnGround].truthy()) onGround(effect, place, info[CastInFront].truthy());
    else Addanimaleff(attacker, effect, direction);
}

// Shows the effect with which a skill hits. It is the first one that the skill has: an effect on the attacker himself,
// one for the whole area, or one on each target.
void FightPlay::PlayEffect(Animal& attacker, const std::vector<int64_t>& targets, int32_t skill,
                           std::optional<MapPoint> place) {
    if (!isShowSkill) return;
    const Value& row = table("skill")[skill];
    const Value& info = row["effectinfo"];
    bool isCombinedSkill = SkillConst::isHejiSkill(skill), hasProjectile = row["limit"].i("move_speed");
    if (attacker.anData().self && isCombinedSkill) session<MapSprite>().mapMove.MapDou();  // the map shakes
    std::string ownEffect = nameOf(info, HitOnSelf), area = nameOf(info, Area), hit = nameOf(info, Hit);
    if (!ownEffect.empty()) return Addanimaleff(attacker, ownEffect);
    if (hasSkillSounds(attacker) && hasProjectile) playSound(std::to_string(skill) + "_1");

    bool inFront = !info[HitBelow].truthy();
    if (!area.empty() && place) return onGround(area, *place, inFront);
    if (hit.empty()) return;
    if (targets.empty() && place) return onGround(hit, *place, inFront);
    for (int64_t id : targets) {
        Animal* target = ThingUtil::getAnimalById(id);
        if (!target) continue;
        if (info[HitOnGround].truthy()) onGround(hit, {target->x(), target->y()}, inFront);
        else Addanimaleff(*target, hit, -1, !inFront);
    }
}

// Shows an effect on a character's body, in front of it or with `lower` behind it.
void FightPlay::Addanimaleff(Animal& animal, const std::string& name, int direction, bool lower) {
    if (session<FightPlay>().isDatEff) {  // developers can replace the particles by animated pictures
        animal.body->addEffdat(name, true, lower, direction);
        return;
    }
    auto effect = EffectUtil::getEffect(name);
    if (!effect) return;
    if (direction > 0) {
        effect->rotationZ(-AnConst::getYrot(direction));
        lower = !isRightOrDown(direction);
    }
    animal.body->addeffect(effect, lower);
}

static const Controller<FightPlay> fightPlay;
