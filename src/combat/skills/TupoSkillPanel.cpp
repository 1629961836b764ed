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

struct Condition {
    Value row;
    int64_t progress;
};

struct TupoSkillLists : tupolistUI {
    void dataSource(const Value& told) override {
        Value condition = SkillDataMain::ofPresentClass(told);
        dataSource(Condition{condition, session<SkillDataMain>().progress(told.i("cid"), condition.i("child"))});
    }
    void dataSource(const Condition& condition) {
        bool isDone = condition.progress < 0;
        shuliang.text(condition.row.s("desc"));
        dachengcishu.text(isDone ? "已完成" : std::to_string(condition.progress) + "/" + condition.row.s("amount"));
        dachengcishu.color(isDone ? Color::GREEN : Color::RED);
        showIf(!isDone, qianwang);
    }
};

}  // namespace

TupoSkillPanel::TupoSkillPanel() {
    look_.setPosition(20, 56);
    look_.scrollRect({0, 0, look_.diwen.width(), look_.diwen.height()});  // glows end at the frame
    list_tiaojian.clickRest = true;
    list_tiaojian.selectHandler(then([this](int32_t index) {
        const Condition* condition = list_tiaojian.getItem<Condition>(index);
        if (condition && condition->progress >= 0) Prompts::exeStr(condition->row["qianwang"][0].s());
    }));
    addEvent(Events::skill_tupo_showgan, &TupoSkillPanel::showConditions);
}

void TupoSkillPanel::show(int32_t book) {
    bool isOther = book_ != book;
    book_ = book;
    if (isOther || !look_.isPlaying()) look_.setData(book);
    const Value& row = table("skill")[book];
    skill_name.text(row.s("name"));
    lab_fujia.text(row.s("remark"));
    showConditions();
}

void TupoSkillPanel::showConditions() {
    std::vector<Condition> shown;
    int32_t skill = book_ - SkillConst::secret;
    if (book_ && !session<SkillStore>().isLearned(book_))
        for (const Value& row : SkillDataMain::conditions(skill))
            shown.push_back({row, session<SkillDataMain>().progress(skill, row.i("child"))});
    showIf(!shown.empty(), wenzi5);
    list_tiaojian.array<TupoSkillLists>(shown);
}
