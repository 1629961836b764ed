#include "combat/skills/SkillShuoMingPanel.h"

#include "base/number.h"
#include "combat/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/SkillConst.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "velm/Taps.h"

namespace {

constexpr int32_t notLearned = 21479;

// The tables have the text "None" in empty fields.
std::string textOf(const Value& row, const char* field) { return row.s(field) == "None" ? "" : row.s(field); }

// A book in the bag that gives experience in this skill; null when there is none.
ItemDataManager::Item bookOf(const SkillVO& skill) {
    for (const auto& item : session<ItemDataManager>().itemarr()) {
        if (!item) continue;
        const Value& effect = table("prop")[item->cid]["effect"];
        if (effect["name"].view() == "skillbook" && effect["value"][0].i() == skill.id) return item;
    }
    return nullptr;
}

}  // namespace

SkillShuoMingPanel::SkillShuoMingPanel() {
    click(upgradeButton, &SkillShuoMingPanel::SendSkillLevel);
    click(bookButton, [this] {
        if (auto book = skill_ ? bookOf(*skill_) : nullptr) ItemDataManager::use(book);
    });
    addEvent(Events::updateproconts, [this](int32_t) {  // the content of the bag has changed
        if (skill_) showActions();
    });
}

// Shows the description of a skill. For a skill that isn't learned yet the values of level 1 are shown.
void SkillShuoMingPanel::setdata(std::shared_ptr<SkillVO> skill) {
    skill_ = std::move(skill);
    showIf(false, sourceLabel, bookLabel);
    for (Label* label : {&cooldownLabel, &manaLabel, &descriptionLabel, &extraEffectLabel}) label->text("");
    const Value& levels = table("skill_prop")[skill_->id];
    nameLabel.text(skill_->name);
    bool isLearned = skill_->lvl > 0;
    levelLabel.text(isLearned ? std::to_string(skill_->lvl) : language(notLearned));
    showIf(isLearned, cooldownCaption, manaCaption);
    if (isLearned) {
        cooldownLabel.text(numberText(skill_->cool / 1000.) + "秒");
        manaLabel.text(std::to_string(skill_->needmp));
    }
    showLevel(levels[std::max(skill_->lvl, 1) - 1]);
    showActions();
    if (!isLearned) descriptionLabel.text(table("skill")[skill_->id].s("remark"));
}

// Shows the effect of one level. `row` is the one of the table "skill_prop".
void SkillShuoMingPanel::showLevel(const Value& row) {
    descriptionLabel.text(textOf(row, "desc"));
    std::string secondEffect = textOf(row, "desc2");
    extraEffectLabel.text(textOf(row, "desc1") + (secondEffect.empty() ? "" : "。" + secondEffect));
}

// With full experience the player can upgrade the skill. Before that, a skill book gives him experience, if he has one.
void SkillShuoMingPanel::showActions() {
    bool isClassSkill = skill_->lvl > 0 && !SkillConst::isHeJi(skill_->id);
    bool canImprove = isClassSkill && skill_->lvl < SkillConst::SkillMaxlvl && skill_->maxexp() > 0;
    bool canUpgrade = canImprove && skill_->exp >= skill_->maxexp();
    // The button for the book appears in the same place. A quick second tap on the first button mustn't use up a book.
    if (upgradeButton.visible() && !canUpgrade) Taps::appeared(bookButton, momentToRead);
    showIf(canUpgrade, upgradeButton);
    showIf(canImprove && !canUpgrade && bookOf(*skill_), bookButton);
    showTishi(upgradeButton, canUpgrade, upgradeButton.width() - 24);
}

void SkillShuoMingPanel::SendSkillLevel() {
    constexpr int32_t idsPerGroup = 1000000, ringSkills = 461;
    if (!skill_) return;
    bool isRingSkill = skill_->id / idsPerGroup == ringSkills;  // it is upgraded in the window of the special rings
    if (isRingSkill) return UIopenManager::Open({"tejie", 0, MenuParams::OPEN});
    SendEvent(Events::upgrade_skilllevel, skill_->id);
}
