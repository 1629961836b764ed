#pragma once
#include "mobileSkillitemUI.h"

class Arc;
struct DragVO;

// A place on the bar for a skill, or for an item.
class MSkillItem3D : public mobileSkillitemUI {
public:
    MSkillItem3D();

    // Nothing empties it.
    void changeSkillvo(std::shared_ptr<DragVO> content);
    int32_t getSkillid() const;
    void showLock(bool on);  // it waits for a place on the ground
    virtual void use();

private:
    void press(const UIMouseEvent& event);
    void aimed(int32_t direction);
    void useOnce();
    void startCool(int32_t skill, std::optional<int32_t> more);
    void showCool(double part);
    bool isSkill() const;

    std::shared_ptr<DragVO> propsVo_;
    std::shared_ptr<Arc> arc_;
    std::shared_ptr<Image> mark_;
    bool isCool_ = false, aims_ = false;
    bool isHeld_ = false;  // by a finger, which the pad hears as well
};
