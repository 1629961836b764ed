#include "screens/widgets/TeJieStage.h"

#include "gamedata/Definitions.h"

TeJieStage::TeJieStage() {
    lab_texiao1.frameSpeed = 120;
    lab_texiao1.mouseEnabled = false;
    click(btn_zuo, [this] { turn(-1); });
    click(btn_you, [this] { turn(1); });
}

void TeJieStage::turn(int32_t step) {
    select(selectIndex_ + step);
    changed_();
}

void TeJieStage::select(int32_t stage) {
    auto all = stages();
    auto last = std::min(most, static_cast<int32_t>(all.size())) - 1;
    selectIndex_ = std::clamp(stage, 0, std::max(last, 0));
    stage_ = last >= 0 ? all[selectIndex_] : Stage{};
    btn_zuo.visible(selectIndex_ > 0);
    btn_you.visible(selectIndex_ < last);
    lab_texiao1.setSourcedata("neiguan", "tj_" + std::to_string(selectIndex_ + 2), true);
    lab_texiao1.gray(!isDone());
    tejie_name.index(selectIndex_);
    if (last >= 0) showSkill();
}

void TeJieStage::showSkill() {
    auto [skill, level, isDone] = stage_;
    lab_texiao2.skin("png.skill." + std::to_string(skill));
    lab_texiao2.gray(!isDone);
    const Value& row = table("skill")[skill];
    if (row.isNull()) return;
    lab_skill.text(level ? colored("#00ff00", row.s("name") + " Lv." + std::to_string(level)) : Html(row.s("name")));
    lab_skill2.text(table("skill_prop")[skill][std::max(level, 1) - 1].s("desc"));
}
