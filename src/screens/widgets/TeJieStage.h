#pragma once
#include "base/Hook.h"
#include "tejie_jieduanUI.h"

// Shows the stages of the special rings. Each stage has a ring and a skill. The player turns from one stage to the next
// with two buttons.
class TeJieStage : public tejie_jieduanUI {
public:
    struct Stage {
        int32_t skill, level;
        bool isDone;
    };
    static inline Hook<std::vector<Stage>()> stages{"TeJieStage::stages"};

    TeJieStage();
    // Called when the player turns to another stage.
    void changeHandler(Callback handler) { changed_ = std::move(handler); }

    void select(int32_t stage);
    int32_t most = INT32_MAX;  // the number of stages that are shown
    int32_t selectIndex() const { return selectIndex_; }
    bool isDone() const { return stage_.isDone; }

private:
    void turn(int32_t step);
    void showSkill();

    Callback changed_;
    int32_t selectIndex_ = 0;
    Stage stage_{};
};
