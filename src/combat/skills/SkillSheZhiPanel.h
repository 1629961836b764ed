#pragma once
#include "jineng_shezhiUI.h"

struct DragVO;

// The places of the bar, to put skills and items there.
class SkillSheZhiPanel : public jineng_shezhiUI {
public:
    SkillSheZhiPanel();
    void shezhis();
    // What the next tap puts on a place; nothing puts nothing.
    void choose(std::shared_ptr<const DragVO> chosen) { chosen_ = std::move(chosen); }

private:
    void show(Box& place, int32_t id);
    void putSkill(int32_t place);
    void putItem(int32_t index);

    const std::vector<Box*> skills_{&view1, &view2, &view3, &view4}, items_{&view6, &view7};
    std::shared_ptr<const DragVO> chosen_;
};
