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

std::string textOf(const Value& row, const char* field) { return row.s(field) == "None" ? "" : row.s(field); }

// The book in the bag that teaches it.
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
    click(btn_peiyan, &SkillShuoMingPanel::SendSkillLevel);
    click(btn_jinengshu, [this] {
        if (auto book = skill_ ? bookOf(*skill_) : nullptr) ItemDataManager::use(book);
    });
    addEvent(Events::updateproconts, [this](int32_t) {
        if (skill_) showActions();
    });
}

void SkillShuoMingPanel::setdata(std::shared_ptr<SkillVO> skill) {
    skill_ = std::move(skill);
    showIf(false, lab_tujing, lab_jinengshu);
    for (Label* label : {&lab_1, &lab_2, &lab_3, &lab_fujia}) label->text("");
    const Value& levels = table("skill_prop")[skill_->id];
    skill_name1.text(skill_->name);
    bool isLearned = skill_->lvl > 0;
    lab_dengji1.text(isLearned ? std::to_string(skill_->lvl) : language(notLearned));
    showIf(isLearned, wenzi5, labmp1);
    if (isLearned) {
        lab_1.text(numberText(skill_->cool / 1000.) + "秒");
        lab_2.text(std::to_string(skill_->needmp));
    }
    showLevel(levels[std::max(skill_->lvl, 1) - 1]);
    showActions();
    if (!isLearned) lab_3.text(table("skill")[skill_->id].s("remark"));
}

void SkillShuoMingPanel::showLevel(const Value& row) {
    lab_3.text(textOf(row, "desc"));
    std::string more = textOf(row, "desc2");
    lab_fujia.text(textOf(row, "desc1") + (more.empty() ? "" : "。" + more));
}

// Who has practised enough can raise it; a book helps him who hasn't, and isn't used up by a second tap.
void SkillShuoMingPanel::showActions() {
    bool isRaised = skill_->lvl > 0 && !SkillConst::isHeJi(skill_->id) && skill_->lvl < SkillConst::SkillMaxlvl &&
                    skill_->maxexp() > 0;
    bool isFull = isRaised && skill_->exp >= skill_->maxexp();
    if (btn_peiyan.visible() && !isFull) Taps::appeared(btn_jinengshu, momentToRead);
    showIf(isFull, btn_peiyan);
    showIf(isRaised && !isFull && bookOf(*skill_), btn_jinengshu);
    showTishi(btn_peiyan, isFull, btn_peiyan.width() - 24);
}

void SkillShuoMingPanel::SendSkillLevel() {
    constexpr int32_t ofRings = 461;
    if (!skill_) return;
    if (skill_->id / 1000000 == ofRings) return UIopenManager::Open({"tejie", 0, MenuParams::OPEN});
    SendEvent(Events::upgrade_skilllevel, skill_->id);
}
