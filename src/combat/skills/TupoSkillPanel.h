#pragma once
#include "combat/skills/SkillLookView.h"
#include "jineng_tupoUI.h"

// The part of the skill window that shows a secret book (秘籍): a preview of the skill, and the conditions for it.
class TupoSkillPanel : public jineng_tupoUI {
public:
    TupoSkillPanel();
    void show(int32_t book);
    void dataSource(const Value& book) override { show(book.i()); }  // for windows of scripts

private:
    void showConditions();
    int32_t book_ = 0;
    SkillLookView& look_ = add<SkillLookView>();
};
