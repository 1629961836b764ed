#pragma once
#include "yuyinUI.h"

class CheckBox;

// The menu in which the player chooses the channels whose voice messages are played as soon as they arrive
// (自动播放语音).
class AutoPlayRecordView : public yuyinUI {
public:
    AutoPlayRecordView();
    void addedToStage() override;
    void removedFromStage() override;
    void reset();                // ticks the boxes as the settings say
    Callback clickCheckHandler;  // for scripts: is called with the number of the setting that the player has changed

    static bool autoPlays(int32_t channel);

private:
    void closeOnTapBeside(const UIMouseEvent& event);

    const std::array<CheckBox*, 4> boxes_{&worldCheck, &guildCheck, &teamCheck, &nearCheck};
};
