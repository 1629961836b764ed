/*
 * Fills two labels with the skill of a kind of wings, or hides both when the skill table has no
 * row for it.
 */
#include "features/companions/tiers/wingSkill.h"

#include "gamedata/Definitions.h"
#include "velm/UILabel.h"

void showWingSkill(int32_t wings, UILabel& name, UILabel& description, bool isOwned) {
    const Value& row = table("wing_level")[wings];
    std::string id = row.s("kill_id");
    const Value& skill = table("skill")[id];
    name.visible(!skill.isNull());
    description.visible(!skill.isNull());
    if (skill.isNull()) return;
    int32_t level = isOwned ? row.i("kill_level") : 0;
    if (level) {
        name.fillIn(skill.s("name"), level);
        // Levels count from 1 but rows from 0, so level 3 reads row 2.
        description.text(table("skill_prop")[id][level - 1].s("desc"));
    } else {
        name.text(skill.s("name"));
        description.text(skill.s("remark"));
    }
}
