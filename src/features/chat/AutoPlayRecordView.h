#pragma once
#include "yuyinUI.h"

class CheckBox;

// Chooses the channels whose voices are heard as they arrive.
class AutoPlayRecordView : public yuyinUI {
public:
    AutoPlayRecordView();
    void addedToStage() override;
    void removedFromStage() override;
    void reset();                // to what is set
    Callback clickCheckHandler;  // for scripts: hears which setting he has changed

    static bool autoPlays(int32_t channel);

private:
    void tapped(const UIMouseEvent& event);

    const std::array<CheckBox*, 4> boxes_{&check_sj, &check_hh, &check_zd, &check_fj};
};
