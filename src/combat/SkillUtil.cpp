/*
 * Applies the rules of the skill tables and holds no state of its own. Starting a cooldown and
 * drawing the special blow depend on the present class's entries in SkillStore, and without an
 * entry nothing starts and the draw fails. The other functions work from the tables and their
 * arguments.
 */
#include "combat/SkillUtil.h"

#include "base/lists.h"
#include "base/random.h"
#include "combat/events.h"
#include "combat/SkillStore.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Definitions.h"
#include "gamedata/SkillConst.h"

void SkillUtil::startCool(int32_t id, int margin) {
    // Skills for which isHeJi() holds share one cooldown, so the lookup, the timer and the event
    // all use the shared id.
    if (SkillConst::isHeJi(id)) id = SkillConst::ZhenBaoSkill;
    auto skill = session<SkillStore>().getSkillvo(id);
    if (!skill) return;
    session<CoolManager>().StartCool(id, skill->cool + margin);
    SendEvent(Events::Start3DCool, id, margin);
}

bool SkillUtil::isCisha() {
    auto skill = session<SkillStore>().getSkillvo(SkillConst::GONGSHA);
    if (!skill || skill->lvl <= 0) return false;
    // Levels count from 1 but rows from 0: level 3 reads row 2. Level 0 must return earlier, or
    // the index would be -1.
    double percentage = table("skill_prop")[skill->cid][skill->lvl - 1]["per_attack"][0].d();
    return chance() * 100 < percentage;
}

int SkillUtil::getYingZhi(int32_t id, int32_t faction) {
    constexpr int shortest = 50, defaults[] = {500, 800, 600, 500};  // milliseconds, by class
    int rest = table("skill")[id].i("yingzhi");
    // For class 2, 49 gives the default 600, while 50 is kept. Clamping keeps other class numbers
    // inside the array.
    return rest >= shortest ? rest : defaults[std::clamp(faction, 0, 3)];
}

// Makes an entry for each skill that a class can learn, sorted by the level that the skill needs.
std::vector<std::shared_ptr<SkillVO>> SkillUtil::getSkillList(int32_t faction) {
    constexpr int32_t firstOfHeroes = 432000000;
    std::vector<std::shared_ptr<SkillVO>> skills;
    for (const Value::Field& row : table("skill").fields()) {
        int32_t id = row.key.i(), rowFaction = row.value.i("type");  // 0 is for all classes
        bool isOfClass = id < firstOfHeroes && (!rowFaction || rowFaction == faction);
        // Skills for which isHeJi() holds are listed for each class, whatever their id or type.
        if (!isOfClass && !SkillConst::isHeJi(id)) continue;
        auto skill = std::make_shared<SkillVO>(id);
        skill->lvl = id == SkillConst::BASIC_SKILL ? 1 : 0;
        skills.push_back(skill);
    }
    sortBy(skills, [](const auto& skill) { return skill->use_lvl; });
    return skills;
}

bool SkillUtil::isAtuoSkill(int32_t id, int32_t faction) {
    return any(table("init")[faction]["hook_skill"].items(), [id](const Value& skill) { return skill.i() == id; });
}
