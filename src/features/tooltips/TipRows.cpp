/*
 * Builds the text of a tip row by row, each method appending one kind of row. Methods that add a
 * single title, text or attribute return it, so that the caller can still change it. Skill texts
 * come from tables, through skillText().
 */
#include "features/tooltips/TipRows.h"

#include "gamedata/Definitions.h"
#include "screens/widgets/attributes.h"
#include "taozhuangjinengUI.h"
#include "tips_equip_bqUI.h"
#include "velm/Label.h"

constexpr double columnWidth = 340;

Label& TipRows::addTitle(const std::string& title) {
    Label& label = add<tips_equip_bqUI>().titleLabel;
    label.text(title);
    return label;
}

Label& TipRows::addText(const Html& text) {
    auto& label = add<Label>();
    label.size(18);
    label.isHtml(true);
    label.wordWrap(true);
    label.leading(6);
    label.color(0xE5E1C3);
    label.width(columnWidth);
    label.text(text);
    // Width and text must be set before this, since wrapping at 340 decides how high the text
    // gets.
    label.height(label.textHeight() + 8);
    return label;
}

ProView& TipRows::addLine(const ProView::Line& line, bool owned) {
    auto& row = add<ProView>();
    row.dataSource(line);
    row.setTextType(owned);
    return row;
}

void TipRows::addProperty(const Value& property, int32_t job, bool owned) {
    for (const Attribute& attribute : getNeedProArr(property, job))
        addLine({attributeName(attribute.part) + ":", attribute.value}, owned);
}

void TipRows::addSkill(int32_t id, int32_t level) {
    auto& view = add<taozhuangjinengUI>();
    view.skillImage.skin("png.skill." + std::to_string(id));
    view.nameLabel.text(table("skill")[id].s("name"));
    view.descriptionLabel.text(skillText(id, level));
}

std::string skillText(int32_t id, int32_t level) {
    const std::string& remark = table("skill")[id].s("remark");
    // Levels count from 1 but the entries from 0, so level 3 reads entry 2. Level 0 or below gives
    // the general remark.
    return level > 0 ? table("skill_prop")[id][level - 1].s("desc", remark) : remark;
}
