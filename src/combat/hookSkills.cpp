// Which skill it takes for whom.
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/SkillStore.h"
#include "combat/StateMap.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/Player.h"

namespace {

constexpr int readyState = 1;

bool canUse(int32_t id) { return session<FightControl>().canuseSkill(id) == readyState; }
int32_t best(int32_t id) { return session<SkillStore>().haveSkillMax(id); }

// Monsters on a cell and beside it.
int crowd(Cell centre) {
    int count = 0;
    for (Thing* thing : ThingUtil::getThingsByKind(AnKind::MONSTER))
        count += !static_cast<Animal*>(thing)->isDied() && MapUtil::canReach(centre, thing->pathPosition, 1);
    return count;
}

}  // namespace

bool HookDataControl::isChosen(int32_t skill) const { return FuzhuDatacontrol::autoSkillIndex(skill) >= 0; }

void HookDataControl::setMuitskill(const Animal& goal) {
    auto& fight = session<FightControl>();
    fight.restBaseSkill();
    AnKind::Kind kind = goal.data().kind;
    bool isWorthIt = goal.anData().boss > 0 || kind == AnKind::USER;
    if (isWorthIt && FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZhenBaoSkill])
        if (int32_t combo = comboFor(goal)) return setHookSkill(combo);
    if (kind != AnKind::MONSTER && kind != AnKind::USER) return;
    if (fight.hasNextSkill()) return setHookSkill(fight.takeNextSkill());
    switch (myself().faction) {
        case 2: return chooseMage(goal);
        case 3: return chooseTaoist(goal);
        default: return chooseWarrior();
    }
}

void HookDataControl::setHookSkill(int32_t skill) {
    if (canUse(skill)) session<FightControl>().setCurrSkill(skill);
    else setNextSkill();
}

void HookDataControl::setNextSkill() {
    auto& fight = session<FightControl>();
    static const std::vector<int32_t> plain[] = {
        {SkillConst::BANYUE, SkillConst::CISHA, SkillConst::BASIC_SKILL}, {SkillConst::LEIDIAN}, {SkillConst::HUOFU}};
    int32_t faction = std::clamp(myself().faction, 1, 3);
    if (faction == 1) {
        if (int32_t thrust = best(SkillConst::CISHA); canUse(thrust)) return fight.setCurrSkill(thrust);
        if (canUse(fight.BaseID)) return;
    }
    for (int32_t id : plain[faction - 1])
        if (canUse(best(id))) return fight.setCurrSkill(best(id));
    fight.restBaseSkill();
}

void HookDataControl::chooseMage(const Animal& goal) {
    constexpr double wallPause = 10000;
    int32_t wall = best(SkillConst::HUOQIANG);
    if (CacheTimer::time - lastHuoqiangtime_ > wallPause && session<SkillStore>().isLearned(wall) && isChosen(wall)) {
        lastHuoqiangtime_ = CacheTimer::time;
        return setHookSkill(wall);
    }
    if (crowd(goal.pathPosition) >= 2)
        for (int32_t skill : {int32_t{SkillConst::LIUXING}, best(SkillConst::BINGPAOXIAO)})
            if (isChosen(skill) && canUse(skill)) return setHookSkill(skill);
    if (int32_t ball = best(SkillConst::HUOQIU); isChosen(ball) && canUse(ball)) return setHookSkill(ball);
    setNextSkill();
}

void HookDataControl::chooseWarrior() {
    int32_t heavy = best(SkillConst::KAITIAN), wide = best(SkillConst::BANYUE);
    if (isChosen(heavy) && canUse(heavy)) return setHookSkill(heavy);
    if (crowd(avatar().pathPosition) >= 2 && isChosen(wide)) return setHookSkill(wide);
    setNextSkill();
}

void HookDataControl::chooseTaoist(const Animal& goal) {
    constexpr int32_t poisoned = 14;
    if (!session<StateMap>().hasState(goal.key.id, poisoned))
        for (int32_t skill : {best(SkillConst::QUNTISHIDU), best(SkillConst::SHIDU)})
            if (isChosen(skill) && canUse(skill)) return session<FightControl>().setCurrSkill(skill);
    setNextSkill();
}
