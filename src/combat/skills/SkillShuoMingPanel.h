#pragma once
#include "jineng_shuomingUI.h"

struct SkillVO;

// The part of the skill window that describes a skill. If the skill can be upgraded, it has a button for that.
class SkillShuoMingPanel : public jineng_shuomingUI {
public:
    SkillShuoMingPanel();
    void setdata(std::shared_ptr<SkillVO> skill);
    void SendSkillLevel();  // upgrades the skill

private:
    void showLevel(const Value& row);
    void showActions();

    std::shared_ptr<SkillVO> skill_;
};
