#pragma once
#include "combat/skills/SkillLookView.h"
#include "jineng_tupoUI.h"

// What has to be done for a secret book.
class TupoSkillPanel : public jineng_tupoUI {
public:
    TupoSkillPanel();
    void show(int32_t book);
    void dataSource(const Value& book) override { show(book.i()); }  // in a window of a script

private:
    void showConditions();
    int32_t book_ = 0;
    SkillLookView& look_ = add<SkillLookView>();
};
