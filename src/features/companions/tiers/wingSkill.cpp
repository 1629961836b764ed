#include "features/companions/tiers/wingSkill.h"

#include "gamedata/Definitions.h"
#include "velm/UILabel.h"

void showWingSkill(int32_t wings, UILabel& name, UILabel& text, bool isOwned) {
    const Value& row = table("wing_level")[wings];
    const Value& skill = table("skill")[row.s("kill_id")];
    int32_t level = isOwned ? row.i("kill_level") : 0;
    name.visible(!skill.isNull());
    text.visible(!skill.isNull());
    if (skill.isNull()) return;
    level ? name.fillIn(skill.s("name"), level) : name.text(skill.s("name"));
    text.text(level ? table("skill_prop")[row.s("kill_id")][level - 1].s("desc") : skill.s("remark"));
}
