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

// Names and switches of a skill's "effectinfo".
enum Info { Cast, IsTurned, HitOnSelf, Area, Hit, HitOnGround, CastOnGround, CastInFront, HitBelow };

std::string nameOf(const Value& info, Info place) {
    const Value& name = info[place];
    return name.kind() == Value::Text ? name.s() : "";
}

const GMWord eff2d("eff2d", [](const Value&) { session<FightPlay>().isDatEff ^= true; });

bool isUpper(int direction) { return direction >= AnConst::RIGHT_UP && direction <= AnConst::LEFT_DOWN; }

// Monsters have sounds of their own.
bool hasSkillSounds(const Animal& attacker) {
    constexpr AnKind::Kind kinds[] = {AnKind::PLAYER, AnKind::USER, AnKind::PET};
    return has(kinds, attacker.data().kind) || AnKind::isBoss3(attacker.data().cid);
}

void playSound(const std::string& name) { NewSoundControl::getInstance().playAudio(name); }

// Among those who stand there: who is nearer to the player's eye covers it.
void onGround(const std::string& name, MapPoint place, bool inFront, int direction = -1) {
    if (session<FightPlay>().isDatEff)
        return void(session<ThingSprite>().addEffdat(name, place, true, false, direction));
    auto effect = EffectUtil::getEffect(name);
    if (!effect) return;
    effect->setPosition(place.x, -2 * (place.y + (inFront ? 5 : 0)));
    if (direction > 0) effect->rotationZ(-AnConst::getYrot(direction));
    BasicEngine3D::current->root3d.add(std::move(effect));
}

// The picture of a skill that the player uses together with his heroes rises at the right, and fades.
void announce(int32_t skill) {
    constexpr double fromRight = 520, from = 340, to = 100, size = .5;
    static constexpr double rises = .3, fades = .5, faint = .1;
    constexpr int stays = 1000;  // milliseconds
    auto picture = make<UILoader>();
    UILoader& shown = *picture;
    shown.mouseEnabled = false;
    shown.load(UrlManager::getZhenbaoSkill(std::to_string(skill)));
    shown.scale(size);
    shown.setPosition(StageObj::startWidth - fromRight, from);
    App::getBottom().addChild(picture);  // windows cover it
    Tween::to(shown, rises, {.y = to});
    shown.doOnce(static_cast<int>(rises * 1000) + stays, [shown = &shown] {
        Tween::to(*shown, fades, {.alpha = faint}, shown->then([shown] { shown->removeSelf(); }));
    });
}

}  // namespace

FightPlay::FightPlay() { reply(somebodyStruck, *this, &FightPlay::thingAttackHandler); }

// His own he has seen when he struck: once more it would hit once more.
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

void FightPlay::playAttack(const std::shared_ptr<ThingAttackVO>& blow) {
    const Value& row = table("skill")[blow->skillId];
    Animal* attacker = ThingUtil::getAnimalById(blow->attackId);
    if (row.isNull() || !attacker || !attacker->inView || attacker->isDied()) return;
    bool isOwn = attacker->anData().self;
    if (isOwn && attacker->attack.isAttack()) return;
    const Value& limit = row["limit"];
    blow->isMulit = limit.i("object") > 1;
    blow->isFire = limit.i("move_speed");
    blow->skillName = row.s("name");
    blow->atimer = SkillConst::atiemr(limit);
    // Others strike from where they are seen, monsters from where they were going.
    if (attacker->data().kind == AnKind::USER) attacker->goPos(attacker->pathPosition);
    else if (!isOwn) attacker->clearWalkSteps();
    attacker->attack.start(blow);
    if (!hasSkillSounds(*attacker)) AnimalSonudControl::play(attacker->data().cid, AnimalSonudControl::Attack);
}

void FightPlay::PlaySelfEffect(Animal& attacker, int32_t skill, int32_t mark) {
    if (!isShowSkill) return;
    bool isOwnKind = SkillConst::isHeJi(skill) || SkillConst::isSecretOrPlain(skill, SkillConst::KAITIAN) ||
                     SkillConst::isSecretOrPlain(skill, SkillConst::ChongZhuang);
    if (!isOwnKind && mark == SkillConst::OfZHURI) skill = SkillConst::ZHURI;
    if (!isOwnKind && mark == SkillConst::OfLIEHUO) skill = SkillConst::LIEHUO;

    const Value& info = table("skill")[skill]["effectinfo"];
    int direction = info[IsTurned].truthy() ? attacker.Dir() : -1;
    if (attacker.anData().self && SkillConst::isHejiSkill(skill)) announce(skill);
    if (hasSkillSounds(attacker))
        playSound(skill == SkillConst::BASIC_SKILL ? (chance() < .5f ? "akt1" : "akt2")
                  : skill == SkillConst::GONGSHA ? std::to_string(skill) + "_" + std::to_string(attacker.data().gender)
                                                 : std::to_string(skill));
    std::string cast = nameOf(info, Cast);
    MapPoint place{attacker.x(), attacker.y()};
    if (cast.empty()) return;
    if (skill == SkillConst::ZHURI) onGround(cast, place, direction > 0 && !isUpper(direction), direction);
    else if (info[CastOnGround].truthy()) onGround(cast, place, info[CastInFront].truthy());
    else Addanimaleff(attacker, cast, direction);
}

void FightPlay::PlayEffect(Animal& attacker, const std::vector<int64_t>& targets, int32_t skill,
                           std::optional<MapPoint> place) {
    if (!isShowSkill) return;
    const Value& row = table("skill")[skill];
    const Value& info = row["effectinfo"];
    if (attacker.anData().self && SkillConst::isHejiSkill(skill)) session<MapSprite>().mapMove.MapDou();
    if (std::string own = nameOf(info, HitOnSelf); !own.empty()) return Addanimaleff(attacker, own);
    if (hasSkillSounds(attacker) && row["limit"].i("move_speed")) playSound(std::to_string(skill) + "_1");
    bool inFront = !info[HitBelow].truthy();
    std::string area = nameOf(info, Area), hit = nameOf(info, Hit);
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

void FightPlay::Addanimaleff(Animal& animal, const std::string& name, int direction, bool lower) {
    if (session<FightPlay>().isDatEff) return void(animal.body->addEffdat(name, true, lower, direction));
    auto effect = EffectUtil::getEffect(name);
    if (!effect) return;
    if (direction > 0) {
        effect->rotationZ(-AnConst::getYrot(direction));
        lower = !isUpper(direction);
    }
    animal.body->addeffect(effect, lower);
}

static const Controller<FightPlay> fightPlay;
