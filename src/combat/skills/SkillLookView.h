#pragma once
#include "jineng_mijinengUI.h"
#include "velm/StageObj.h"

class animalUI;

// A small stage on which a skill is shown again and again. The player's role casts it, alone or together with three
// heroes.
class SkillLookView : public jineng_mijinengUI {
public:
    SkillLookView();
    void showHero();  // adds the three heroes
    void setData(int32_t skill);
    void showSkill();  // casts the skill once
    bool isPlaying() const { return skill_ != 0; }
    void clear();  // removes the effects of the skill

    void removedFromStage() override;

private:
    animalUI& addFigure(const UIBase3D& place);
    void dress();
    void replay();
    void showHit();
    void play(const std::string& name, UIPoint place, bool isTurned = false);
    void playClip(const char* category, const char* name, UIPoint place);
    void animate();

    std::vector<animalUI*> figures_;  // the player's role is the first one
    std::vector<std::shared_ptr<Node3D>> effects_;
    UIPoint self_, target_;  // where the role and its invisible target stand
    int32_t skill_ = 0;      // 0 while nothing is shown
};
