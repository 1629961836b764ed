#pragma once
#include "jineng_shuomingUI.h"

struct SkillVO;

// What a skill does, and how it gets better.
class SkillShuoMingPanel : public jineng_shuomingUI {
public:
    SkillShuoMingPanel();
    void setdata(std::shared_ptr<SkillVO> skill);
    void SendSkillLevel();  // makes it better

private:
    void showLevel(const Value& row);
    void showActions();

    std::shared_ptr<SkillVO> skill_;
};
