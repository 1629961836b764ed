// How the automatic fight chooses the skill for each target.
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/SkillStore.h"
#include "combat/SkillUtil.h"
#include "combat/StateMap.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/Player.h"

namespace {

bool canUse(int32_t id) { return session<FightControl>().canuseSkill(id) == FightControl::usable; }
int32_t learnedForm(int32_t id) { return session<SkillStore>().haveSkillMax(id); }

// The number of living monsters on a cell and beside it.
int monstersAround(Cell centre) {
    int count = 0;
    for (const Thing* thing : ThingUtil::getThingsByKind(AnKind::MONSTER)) {
        bool isLiving = !static_cast<const Animal*>(thing)->isDied();
        if (isLiving && MapUtil::canReach(centre, thing->pathPosition, 1)) ++count;
    }
    return count;
}
constexpr int manyMonsters = 2;  // from this number on, skills that hit several targets are used

}  // namespace

bool HookDataControl::isChosen(int32_t skill) const { return FuzhuDatacontrol::autoSkillIndex(skill) >= 0; }

// Selects the best skill against a target: a combined skill against bosses and players, then a skill that the player
// has ordered, then the best one of his class.
void HookDataControl::setMuitskill(const Animal& goal) {
    auto& fight = session<FightControl>();
    fight.restBaseSkill();
    AnKind::Kind kind = goal.data().kind;
    bool isStrong = goal.anData().boss > 0 || kind == AnKind::USER;
    bool allowsCombined = FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZhenBaoSkill];
    if (isStrong && allowsCombined)
        if (int32_t combinedSkill = comboFor(goal)) return setHookSkill(combinedSkill);
    if (kind != AnKind::MONSTER && kind != AnKind::USER) return;
    if (fight.hasNextSkill()) return setHookSkill(fight.takeNextSkill());
    switch (myself().faction) {
        case SkillUtil::Mage: return chooseMage(goal);
        case SkillUtil::Taoist: return chooseTaoist(goal);
        default: return chooseWarrior();
    }
}

// Selects the skill, or the best basic attack if the skill can't be used now.
void HookDataControl::setHookSkill(int32_t skill) {
    if (canUse(skill)) session<FightControl>().setCurrSkill(skill);
    else setNextSkill();
}

// Selects the best basic attack of the player's class that can be used now.
void HookDataControl::setNextSkill() {
    auto& fight = session<FightControl>();
    static const std::vector<int32_t> basicAttacks[] = {
        {SkillConst::BANYUE, SkillConst::CISHA, SkillConst::BASIC_SKILL}, {SkillConst::LEIDIAN}, {SkillConst::HUOFU}};
    int32_t faction = std::clamp(myself().faction, 1, 3);
    if (faction == SkillUtil::Warrior) {
        int32_t thrust = learnedForm(SkillConst::CISHA);
        if (canUse(thrust)) return fight.setCurrSkill(thrust);
        if (canUse(fight.BaseID)) return;  // it is selected already
    }
    for (int32_t skill : basicAttacks[faction - 1]) {
        int32_t id = learnedForm(skill);
        if (canUse(id)) return fight.setCurrSkill(id);
    }
    fight.restBaseSkill();
}

// A mage casts a wall of fire every ten seconds, skills for many targets against groups, and otherwise a ball of fire.
void HookDataControl::chooseMage(const Animal& goal) {
    constexpr double fireWallPause = 10000;
    int32_t fireWall = learnedForm(SkillConst::HUOQIANG);
    bool hasFireWall = session<SkillStore>().isLearned(fireWall) && isChosen(fireWall);
    if (hasFireWall && CacheTimer::time - lastFireWall_ > fireWallPause) {
        lastFireWall_ = CacheTimer::time;
        return setHookSkill(fireWall);
    }
    if (monstersAround(goal.pathPosition) >= manyMonsters)
        for (int32_t skill : {int32_t{SkillConst::LIUXING}, learnedForm(SkillConst::BINGPAOXIAO)})
            if (isChosen(skill) && canUse(skill)) return setHookSkill(skill);
    int32_t fireBall = learnedForm(SkillConst::HUOQIU);
    if (isChosen(fireBall) && canUse(fireBall)) return setHookSkill(fireBall);
    setNextSkill();
}

// A warrior uses his heaviest blow (开天) whenever he can, and the half-moon blow (半月) against groups.
void HookDataControl::chooseWarrior() {
    int32_t heavyBlow = learnedForm(SkillConst::KAITIAN), halfMoon = learnedForm(SkillConst::BANYUE);
    if (isChosen(heavyBlow) && canUse(heavyBlow)) return setHookSkill(heavyBlow);
    if (monstersAround(avatar().pathPosition) >= manyMonsters && isChosen(halfMoon)) return setHookSkill(halfMoon);
    setNextSkill();
}

// A Taoist poisons his target first, if it isn't poisoned yet.
void HookDataControl::chooseTaoist(const Animal& goal) {
    constexpr int32_t poisoned = 14;  // a state
    if (!session<StateMap>().hasState(goal.key.id, poisoned))
        for (int32_t poison : {learnedForm(SkillConst::QUNTISHIDU), learnedForm(SkillConst::SHIDU)})
            if (isChosen(poison) && canUse(poison)) return session<FightControl>().setCurrSkill(poison);
    setNextSkill();
}
