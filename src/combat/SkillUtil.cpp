#include "combat/SkillUtil.h"

#include "base/lists.h"
#include "base/random.h"
#include "combat/events.h"
#include "combat/SkillStore.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Definitions.h"
#include "gamedata/SkillConst.h"

void SkillUtil::startCool(int32_t id, int margin) {
    if (SkillConst::isHeJi(id)) id = SkillConst::ZhenBaoSkill;
    auto skill = session<SkillStore>().getSkillvo(id);
    if (!skill) return;
    session<CoolManager>().StartCool(id, skill->cool + margin);
    SendEvent(Events::Start3DCool, id, margin);
}

bool SkillUtil::isCisha() {
    auto skill = session<SkillStore>().getSkillvo(SkillConst::GONGSHA);
    if (!skill || skill->lvl <= 0) return false;
    return chance() * 100 < table("skill_prop")[skill->cid][skill->lvl - 1]["per_attack"][0].d();
}

int SkillUtil::getYingZhi(int32_t id, int32_t faction) {
    constexpr int shortest = 50, usual[] = {500, 800, 600, 500};
    int rest = table("skill")[id].i("yingzhi");
    return rest >= shortest ? rest : usual[std::clamp(faction, 0, 3)];
}

std::vector<std::shared_ptr<SkillVO>> SkillUtil::getSkillList(int32_t faction) {
    constexpr int32_t firstOfHeroes = 432000000;
    std::vector<std::shared_ptr<SkillVO>> skills;
    for (const Value::Field& row : table("skill").fields()) {
        int32_t id = row.key.i(), type = row.value.i("type");
        if (!SkillConst::isHeJi(id) && (id >= firstOfHeroes || (type && type != faction))) continue;
        skills.push_back(std::make_shared<SkillVO>(id));
        skills.back()->lvl = id == SkillConst::BASIC_SKILL;
    }
    sortBy(skills, [](const auto& skill) { return skill->use_lvl; });
    return skills;
}

bool SkillUtil::isAtuoSkill(int32_t id, int32_t faction) {
    return any(table("init")[faction]["hook_skill"].items(), [id](const Value& skill) { return skill.i() == id; });
}
