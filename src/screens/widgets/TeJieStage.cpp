/*
 * Fetches the stage list anew on each selection, keeps a copy of the chosen stage and draws its
 * ring and skill from it; the buttons also notify the handler, a direct select() doesn't.
 */
#include "screens/widgets/TeJieStage.h"

#include "gamedata/Definitions.h"

TeJieStage::TeJieStage() {
    ringClip.frameSpeed = 120;
    ringClip.mouseEnabled = false;
    click(previousButton, [this] { turn(-1); });
    click(nextButton, [this] { turn(1); });
}

void TeJieStage::turn(int32_t step) {
    select(selectIndex_ + step);
    changed_();
}

void TeJieStage::select(int32_t stage) {
    auto all = stages();
    // With 5 stages and `most` 3, `last` is 2, so select(7) shows stage 2. An empty list gives -1,
    // and the inner max keeps the bounds of clamp valid.
    auto last = std::min(most, static_cast<int32_t>(all.size())) - 1;
    selectIndex_ = std::clamp(stage, 0, std::max(last, 0));
    stage_ = last >= 0 ? all[selectIndex_] : Stage{};
    previousButton.visible(selectIndex_ > 0);
    nextButton.visible(selectIndex_ < last);
    ringClip.setSourcedata("neiguan", "tj_" + std::to_string(selectIndex_ + 2), true);
    ringClip.gray(!isDone());
    nameClip.index(selectIndex_);
    if (last >= 0) showSkill();
}

void TeJieStage::showSkill() {
    auto [skill, level, isDone] = stage_;
    skillImage.skin("png.skill." + std::to_string(skill));
    skillImage.gray(!isDone);
    const Value& row = table("skill")[skill];
    if (row.isNull()) return;
    skillLabel.text(level ? colored("#00ff00", row.s("name") + " Lv." + std::to_string(level)) : Html(row.s("name")));
    // The list starts with level 1 at index 0, so level 0 shows the text of level 1.
    skillAboutLabel.text(table("skill_prop")[skill][std::max(level, 1) - 1].s("desc"));
}
