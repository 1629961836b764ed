#include "world/entities/AnimalAttack.h"

#include "animations/AnConst.h"
#include "base/clock.h"
#include "base/lists.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/SkillConst.h"
#include "gamedata/ThingAttackVO.h"
#include "script/session.h"
#include "world/entities/events.h"
#include "world/entities/FightPlay.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"

#include <cmath>

namespace {

using Blow = std::shared_ptr<ThingAttackVO>;

// A projectile that flies from the attacker to the target. It keeps its attack, because the attacker may have begun
// another one before the projectile arrives.
class ArrowEffect : public Owner {
public:
    // Shoots a projectile. `reached` is called with the attack when it arrives. If the target is near, that is at once.
    static void play(const Blow& blow, MapPoint from, MapPoint to, Callback reached) {
        constexpr double longest = 600, nearby = 60;  // pixels; a longer flight takes no more time than the longest
        double distance = std::min(std::hypot(to.x - from.x, to.y - from.y), longest);
        double speed = table("skill")[blow->skillId].d("speed") / 1500;
        if (distance <= nearby || speed <= 0) return reached(blow);
        auto arrow = make<ArrowEffect>(blow, from, to, std::floor(distance / speed), reached);
        arrow->self_ = arrow;
    }

    ArrowEffect(Blow blow, MapPoint from, MapPoint to, double time, Callback reached)
        : blow_(std::move(blow)),
          effect_(EffectUtil::getEffect(table("skill")[blow_->skillId].s("jid"))),
          from_(from),
          to_(to),
          start_(CacheTimer::time),
          time_(time),
          reached_(std::move(reached)) {
        if (effect_) {
            effect_->rotationZ(MapUtil::getArrowRotation(from, to));
            session<ThingSprite>().addeff(effect_, true);
        }
        fly();
        doFrameLoop(1, &ArrowEffect::fly);
    }

private:
    void fly() {
        double progress = (CacheTimer::time - start_) / time_;  // 1 at the target
        if (effect_) {
            constexpr double handHeight = 50;
            double x = from_.x + (to_.x - from_.x) * progress, y = from_.y + (to_.y - from_.y) * progress;
            effect_->setPosition(x, -2 * y + handHeight);
        }
        if (progress < 1) return;
        if (effect_) effect_->removeFromLayer();
        reached_(blow_);
        self_.reset();
    }

    Blow blow_;
    std::shared_ptr<Effect> effect_;
    std::shared_ptr<ArrowEffect> self_;  // keeps the projectile alive until it has arrived
    MapPoint from_, to_;
    double start_, time_;
    Callback reached_;
};

// How long attacks take, in milliseconds: the attack of another character with the pause after it, the player's own
// attack while its projectile flies, and the time for which a character stands ready after an attack.
constexpr double usualDuration = 1000, longestFlight = 1500, readyTime = 1500;
constexpr int32_t aroundItself = 473000005;  // a skill of pets that hits around the pet
// Skills that shoot one projectile at each target. The others shoot only at the first target.
constexpr int32_t volleys[] = {SkillConst::HUOFU, SkillConst::HUOFU + SkillConst::secret, 431000110,
                               SkillConst::HERO_SOUL_FIRE_SPELL};

bool isCharge(const ThingAttackVO& blow) { return SkillConst::isSecretOrPlain(blow.skillId, SkillConst::ChongZhuang); }
int32_t shownSkill(const ThingAttackVO& blow) { return blow.gongsha ? int32_t{SkillConst::GONGSHA} : blow.skillId; }

}  // namespace

bool AnimalAttack::isAttack() const { return isPlaying_ && CacheTimer::time - startedAt < SkillConst::AttackoverTimer; }

// Begins an attack: plays its effect and the swing of the weapon. The hit follows in `release`.
void AnimalAttack::start(std::shared_ptr<ThingAttackVO> blow) {
    animal_.CurrDir(blow->dir);
    // The effect of a charge is shown later, when the server lets the character move.
    bool isEffectShownLater = isCharge(*blow) && !blow->isFire;
    if (!isEffectShownLater) session<FightPlay>().PlaySelfEffect(animal_, shownSkill(*blow), blow->skillLvl);
    startedAt = CacheTimer::time;
    isPlaying_ = true;
    hasSwung_ = isStanding_ = false;
    flying_ = nullptr;
    int action = actionFor(*blow);
    bool once = action != AnConst::RUN;  // a charge runs until it arrives
    animal_.anData().attacking = std::move(blow);
    animal_.setAction(action, once, animal_.then([this] { hasSwung_ = true; }));
}

void AnimalAttack::clear() {
    animal_.anData().attacking = nullptr;
    if (flying_) flying_->isOver = true;
    flying_ = nullptr;
    isPlaying_ = isStanding_ = false;
}

// The animation of an attack: running for a charge, a swing of the weapon for warriors and monsters, a spell for the
// others.
int AnimalAttack::actionFor(const ThingAttackVO& blow) const {
    constexpr int32_t monsterSkills = 491, warrior = 1;
    if (isCharge(blow)) return AnConst::RUN;
    bool isOfWarrior = table("skill")[blow.skillId].i("type") == warrior || animal_.anData().faction == warrior;
    bool isOfMonster = blow.skillId / 1000000 == monsterSkills;
    bool isSwing = blow.skillId == SkillConst::BASIC_SKILL || isOfWarrior || isOfMonster;
    return isSwing ? AnConst::ATTACK : AnConst::Magic;
}

// Called once a frame. An attack goes through three phases: the swing until it hits, the pause after it, and standing
// ready for the next attack.
void AnimalAttack::frameScript() {
    if (const auto& blow = animal_.anData().attacking) {
        constexpr int monsterShotDelay = 50;
        bool isMonsterShot = blow->isFire && animal_.data().kind == AnKind::MONSTER;
        int delay = isMonsterShot ? monsterShotDelay : blow->atimer;
        if (CacheTimer::time - startedAt >= delay) release();
    } else if (isPlaying_) {
        finishInTime();
    } else if (isStanding_ && CacheTimer::time >= standsUntil_) {
        isStanding_ = false;
        if (animal_.Action() == AnConst::TOFIGHT) animal_.setAction(AnConst::STAND);
    }
}

// Called in the middle of the swing, when the attack hits or shoots its projectile.
void AnimalAttack::release() {
    auto blow = std::exchange(animal_.anData().attacking, nullptr);
    if (blow->isFire) {
        flying_ = std::move(blow);
        return shoot();
    }
    // A skill for a single target hits where the target is now, all others hit the cell that was aimed at.
    bool hasSingleTarget = !blow->isMulit && !blow->targets.empty();
    Thing* target = hasSingleTarget ? ThingUtil::getThingById(blow->targets[0]) : nullptr;
    MapPoint place = target ? MapPoint{target->x(), target->y()} : MapUtil::getRealPosition(blow->targetPoint);
    session<FightPlay>().PlayEffect(animal_, blow->targets, shownSkill(*blow), place);

    bool isOwnAttack = animal_.anData().self;
    if (!isOwnAttack) return;
    constexpr int32_t usedUp = 0;
    bool usesUpBuff = blow->skillLvl > SkillConst::Special;  // then `skillLvl` is the id of the buff
    if (usesUpBuff) SendEvent(Events::player1attackbuf, usedUp, blow->skillLvl);
    fight().onAttacking(*blow);
}

// Shoots the projectiles of the attack. Only some skills shoot one at each target.
void AnimalAttack::shoot() {
    constexpr int longestShot = 8;  // cells
    Blow shot = flying_;            // `flying_` changes if a projectile hits at once and another attack follows
    ThingAttackVO& blow = *shot;
    std::vector<Cell> goals;
    if (has(volleys, blow.skillId)) {
        auto isOutOfReach = [&](int64_t id) {
            Thing* target = ThingUtil::getThingById(id);
            return !target || !MapUtil::canReach(animal_.pathPosition, target->pathPosition, longestShot);
        };
        drop(blow.targets, isOutOfReach);
        for (int64_t id : blow.targets) goals.push_back(ThingUtil::getThingById(id)->pathPosition);
    } else if (Thing* first = blow.targets.empty() ? nullptr : ThingUtil::getThingById(blow.targets[0])) {
        goals.push_back(first->pathPosition);
    }
    if (goals.empty()) goals.push_back(blow.targetPoint);
    for (Cell goal : goals)
        ArrowEffect::play(shot, {animal_.x(), animal_.y()}, MapUtil::getRealPosition(goal),
                          animal_.then([this](const Blow& arrived) { arrowHit(*arrived); }));
}

// Shows the hit of a projectile. If an attack shoots several projectiles, each one shows its hit, but only the first
// one is reported to the fight.
void AnimalAttack::arrowHit(ThingAttackVO& blow) {
    MapPoint place =
        blow.skillId == aroundItself ? MapPoint{animal_.x(), animal_.y()} : MapUtil::getRealPosition(blow.targetPoint);
    session<FightPlay>().PlayEffect(animal_, blow.targets, blow.skillId, place);
    bool isFirst = !blow.isOver;
    blow.isOver = true;
    if (isFirst && animal_.anData().self) fight().onAttacking(blow);
}

// Called in each frame of the pause after the hit. Ends the attack when its time is over. The player's own attack lasts
// longer while its projectile flies.
void AnimalAttack::finishInTime() {
    if (hasSwung_ && !isStanding_) stand();
    bool isOwn = animal_.anData().self;
    bool isOwnArrowFlying = isOwn && flying_ && !flying_->isOver;
    double duration = isOwn ? fight().restAfterBlow() : usualDuration;
    if (isOwnArrowFlying) duration = longestFlight;
    if (CacheTimer::time - startedAt >= duration) finish();
}

// After the swing the character stands ready for the next attack. Only players have an animation for that.
void AnimalAttack::stand() {
    bool isPlayer = animal_.data().kind == AnKind::USER || animal_.data().kind == AnKind::PLAYER;
    isStanding_ = true;
    standsUntil_ = CacheTimer::time + readyTime;
    if (AnConst::isAttack(animal_.Action())) animal_.setAction(isPlayer ? AnConst::TOFIGHT : AnConst::STAND);
}

void AnimalAttack::finish() {
    if (!isStanding_) stand();
    isPlaying_ = false;
    if (animal_.anData().self) fight().attover();
}
