#pragma once
#include "mobileSkillitemUI.h"

class Arc;
struct DragVO;

// A place of the skill bar with a skill or an item. A tap on the place uses the skill or item. The place also shows the
// cooldown.
class MSkillItem3D : public mobileSkillitemUI {
public:
    MSkillItem3D();

    // Shows a skill or an item. Null empties the place.
    void changeSkillvo(std::shared_ptr<DragVO> content);
    // The id of the skill or item, -1 when the place is empty.
    int32_t getSkillid() const;
    // Marks a skill that waits until the player taps a place on the ground.
    void showLock(bool on);
    virtual void use();

private:
    void press(const UIMouseEvent& event);
    void aimed(int32_t direction);
    void useOnce();
    void startCool(int32_t skill, std::optional<int32_t> more);
    void showCool(double part);
    bool isSkill() const;

    std::shared_ptr<DragVO> propsVo_;  // the skill or item, null when the place is empty
    std::shared_ptr<Arc> arc_;         // darkens the part of the cooldown that is left
    std::shared_ptr<Image> mark_;
    bool isCool_ = false;
    bool isAiming_ = false;
    bool ignoresTaps_ = false;  // the tap was carried out already, or the player is still aiming
};
