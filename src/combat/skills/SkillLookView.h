#pragma once
#include "jineng_mijinengUI.h"
#include "velm/StageObj.h"

class animalUI;

// A small stage on which a skill is shown again and again: the player's figure casts it, alone or with three heroes.
class SkillLookView : public jineng_mijinengUI {
public:
    SkillLookView();
    void showHero();
    void setData(int32_t skill);
    void showSkill();  // once more
    bool isPlaying() const { return skill_ != 0; }
    void clear();

    void removedFromStage() override;

private:
    animalUI& addFigure(const UIBase3D& place);
    void dress();
    void replay();
    void showHit();
    void play(const std::string& name, UIPoint place, bool isTurned = false);
    void playClip(const char* category, const char* name, UIPoint place);
    void animate();

    std::vector<animalUI*> figures_;  // the player's own in front
    std::vector<std::shared_ptr<Node3D>> effects_;
    UIPoint self_, target_;
    int32_t skill_ = 0;
};
