#pragma once
#include "jineng_shezhiUI.h"

struct DragVO;

// The part of the skill window where the player puts skills and items on the skill bar. He selects one in the list
// beside it, and then taps its place here.
class SkillSheZhiPanel : public jineng_shezhiUI {
public:
    SkillSheZhiPanel();
    void shezhis();  // shows the present content of the bar
    // The skill or item that the next tap puts on the bar; null for none.
    void choose(std::shared_ptr<const DragVO> chosen) { chosen_ = std::move(chosen); }

private:
    void show(Box& place, int32_t id);
    void putSkill(int32_t place);
    void putItem(int32_t index);

    const std::vector<Box*> skills_{&firstSkillBox, &secondSkillBox, &thirdSkillBox, &fourthSkillBox};
    const std::vector<Box*> items_{&firstItemBox, &secondItemBox};
    std::shared_ptr<const DragVO> chosen_;
};
