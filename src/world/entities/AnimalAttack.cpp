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

// What flies from one who strikes to his target. He may have struck again by then, so it carries the blow along.
class ArrowEffect : public Owner {
public:
    // Calls with the blow when it arrives: at once when the target is near.
    static void play(const Blow& blow, MapPoint from, MapPoint to, Callback reached) {
        constexpr double longest = 600, nearby = 60;  // pixels; what is farther away takes no longer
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
        double way = (CacheTimer::time - start_) / time_;
        if (effect_) {
            constexpr double height = 50;  // it leaves from the hands
            effect_->setPosition(from_.x + (to_.x - from_.x) * way, -2 * (from_.y + (to_.y - from_.y) * way) + height);
        }
        if (way < 1) return;
        if (effect_) effect_->removeFromLayer();
        reached_(blow_);
        self_.reset();
    }

    Blow blow_;
    std::shared_ptr<Effect> effect_;
    std::shared_ptr<ArrowEffect> self_;  // until it has arrived
    MapPoint from_, to_;
    double start_, time_;
    Callback reached_;
};

constexpr double usualRest = 1000, longestFlight = 1500, stance = 1500;  // milliseconds
constexpr int32_t aroundItself = 473000005;                              // a skill of pets
constexpr int32_t volleys[] = {SkillConst::HUOFU, SkillConst::HUOFU + SkillConst::secret, 431000110,
                               SkillConst::HERO_SOUL_FIRE_SPELL};

bool isCharge(const ThingAttackVO& blow) { return SkillConst::isSecretOrPlain(blow.skillId, SkillConst::ChongZhuang); }
int32_t shownSkill(const ThingAttackVO& blow) { return blow.gongsha ? int32_t{SkillConst::GONGSHA} : blow.skillId; }

}  // namespace

bool AnimalAttack::isAttack() const { return attacks_ && CacheTimer::time - startedAt < SkillConst::AttackoverTimer; }

void AnimalAttack::start(std::shared_ptr<ThingAttackVO> blow) {
    animal_.CurrDir(blow->dir);
    if (!isCharge(*blow) || blow->isFire)
        session<FightPlay>().PlaySelfEffect(animal_, shownSkill(*blow), blow->skillLvl);
    startedAt = CacheTimer::time;
    playing_ = attacks_ = true;
    swung_ = stands_ = false;
    flying_ = nullptr;
    int swing = action(*blow);
    animal_.anData().attacking = std::move(blow);
    animal_.setAction(swing, swing != AnConst::RUN, animal_.then([this] { swung_ = true; }));
}

void AnimalAttack::clear() {
    animal_.anData().attacking = nullptr;
    if (flying_) flying_->isOver = true;
    flying_ = nullptr;
    playing_ = attacks_ = stands_ = false;
}

int AnimalAttack::action(const ThingAttackVO& blow) const {
    constexpr int32_t ofMonsters = 491;
    if (isCharge(blow)) return AnConst::RUN;
    bool swings = blow.skillId == SkillConst::BASIC_SKILL || table("skill")[blow.skillId].i("type") == 1 ||
                  animal_.anData().faction == 1 || blow.skillId / 1000000 == ofMonsters;
    return swings ? AnConst::ATTACK : AnConst::Magic;
}

void AnimalAttack::frameScript() {
    if (const auto& blow = animal_.anData().attacking) {
        constexpr int monstersShot = 50;
        bool isShot = blow->isFire && animal_.data().kind == AnKind::MONSTER;
        if (CacheTimer::time - startedAt >= (isShot ? monstersShot : blow->atimer)) release();
    } else if (playing_) {
        cheekover();
    } else if (stands_ && CacheTimer::time >= standsUntil_) {
        stands_ = false;
        if (animal_.Action() == AnConst::TOFIGHT) animal_.setAction(AnConst::STAND);
    }
}

void AnimalAttack::release() {
    auto blow = std::exchange(animal_.anData().attacking, nullptr);
    if (blow->isFire) {
        flying_ = std::move(blow);
        return shoot();
    }
    Thing* first = blow->isMulit || blow->targets.empty() ? nullptr : ThingUtil::getThingById(blow->targets[0]);
    MapPoint place = first ? MapPoint{first->x(), first->y()} : MapUtil::getRealPosition(blow->targetPoint);
    session<FightPlay>().PlayEffect(animal_, blow->targets, shownSkill(*blow), place);
    if (!animal_.anData().self) return;
    if (blow->skillLvl > SkillConst::Special) SendEvent(Events::player1attackbuf, 0, blow->skillLvl);
    fight().onAttacking(*blow);
}

void AnimalAttack::shoot() {
    constexpr int farthest = 8;
    Blow shot = flying_;
    ThingAttackVO& blow = *shot;
    std::vector<Cell> goals;
    if (has(volleys, blow.skillId)) {
        drop(blow.targets, [&](int64_t id) {
            Thing* target = ThingUtil::getThingById(id);
            return !target || !MapUtil::canReach(animal_.pathPosition, target->pathPosition, farthest);
        });
        for (int64_t id : blow.targets) goals.push_back(ThingUtil::getThingById(id)->pathPosition);
    } else if (Thing* first = blow.targets.empty() ? nullptr : ThingUtil::getThingById(blow.targets[0])) {
        goals.push_back(first->pathPosition);
    }
    if (goals.empty()) goals.push_back(blow.targetPoint);
    for (Cell goal : goals)
        ArrowEffect::play(shot, {animal_.x(), animal_.y()}, MapUtil::getRealPosition(goal),
                          animal_.then([this](const Blow& arrived) { fireReach(*arrived); }));
}

// Of several arrows each one is seen to hit, and the first one counts.
void AnimalAttack::fireReach(ThingAttackVO& blow) {
    MapPoint place =
        blow.skillId == aroundItself ? MapPoint{animal_.x(), animal_.y()} : MapUtil::getRealPosition(blow.targetPoint);
    session<FightPlay>().PlayEffect(animal_, blow.targets, blow.skillId, place);
    if (!std::exchange(blow.isOver, true) && animal_.anData().self) fight().onAttacking(blow);
}

void AnimalAttack::cheekover() {
    if (swung_ && !stands_) stand();
    double passed = CacheTimer::time - startedAt;
    bool isOwn = animal_.anData().self;
    double rest = isOwn ? fight().restAfterBlow() : usualRest;
    if (passed >= (isOwn && flying_ && !flying_->isOver ? longestFlight : rest)) attover();
}

void AnimalAttack::stand() {
    bool isPlayer = animal_.data().kind == AnKind::USER || animal_.data().kind == AnKind::PLAYER;
    stands_ = true;
    standsUntil_ = CacheTimer::time + stance;
    if (AnConst::isAttack(animal_.Action())) animal_.setAction(isPlayer ? AnConst::TOFIGHT : AnConst::STAND);
}

void AnimalAttack::attover() {
    if (!stands_) stand();
    playing_ = attacks_ = false;
    if (animal_.anData().self) fight().attover();
}
