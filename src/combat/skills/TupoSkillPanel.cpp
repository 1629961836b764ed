#include "combat/skills/TupoSkillPanel.h"

#include "combat/skills/events.h"
#include "combat/skills/SkillDataMain.h"
#include "combat/SkillStore.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "gamedata/SkillConst.h"
#include "screens/widgets/Color.h"
#include "tupolistUI.h"

namespace {

// A condition of a secret book. `row` is the one of the table "skill_up".
struct Condition {
    Value row;
    int64_t progress;  // -1 when the condition is fulfilled
};

// A row of the list of conditions.
struct TupoSkillLists : tupolistUI {
    // Scripts fill the row with a row of the table.
    void dataSource(const Value& row) override {
        Value condition = SkillDataMain::ofPresentClass(row);
        dataSource(Condition{condition, session<SkillDataMain>().progress(row.i("cid"), condition.i("child"))});
    }
    void dataSource(const Condition& condition) {
        bool isDone = condition.progress < 0;
        std::string progress = std::to_string(condition.progress) + "/" + condition.row.s("amount");
        conditionLabel.text(condition.row.s("desc"));
        progressLabel.text(isDone ? "已完成" : progress);
        progressLabel.color(isDone ? Color::GREEN : Color::RED);
        showIf(!isDone, goThereLabel);
    }
};

}  // namespace

TupoSkillPanel::TupoSkillPanel() {
    look_.setPosition(20, 56);
    // Effects of the preview that are larger than its frame are cut off.
    look_.scrollRect({0, 0, look_.backgroundImage.width(), look_.backgroundImage.height()});
    conditionList.clickRest = true;
    conditionList.selectHandler(then([this](int32_t index) {
        const Condition* condition = conditionList.getItem<Condition>(index);
        bool isOpen = condition && condition->progress >= 0;
        if (isOpen) Prompts::exeStr(condition->row["qianwang"][0].s());  // leads the player there
    }));
    addEvent(Events::skill_tupo_showgan, &TupoSkillPanel::showConditions);
}

void TupoSkillPanel::show(int32_t book) {
    bool isOther = book_ != book;
    book_ = book;
    if (isOther || !look_.isPlaying()) look_.setData(book);
    const Value& row = table("skill")[book];
    nameLabel.text(row.s("name"));
    descriptionLabel.text(row.s("remark"));
    showConditions();
}

// A learned book has no conditions any more.
void TupoSkillPanel::showConditions() {
    std::vector<Condition> conditions;
    int32_t skill = book_ - SkillConst::secret;
    if (book_ && !session<SkillStore>().isLearned(book_)) {
        for (const Value& row : SkillDataMain::conditions(skill))
            conditions.push_back({row, session<SkillDataMain>().progress(skill, row.i("child"))});
    }
    showIf(!conditions.empty(), conditionsCaption);
    conditionList.array<TupoSkillLists>(conditions);
}
