#pragma once
#include "features/character/reincarnation/messages.h"
#include "lunhui_fenpeiUI.h"
#include "screens/widgets/TapAway.h"

// Spends the points of reincarnations, or takes all of them back for a price.
class LunHuiFenPeiView : public TapAway<lunhui_fenpeiUI> {
public:
    LunHuiFenPeiView();
    void opened() override;

private:
    static constexpr size_t values = 6;  // three classes, each with what one strikes and what one takes

    void begin();
    void UpFenData();  // what he adds stays
    void draw();
    void add(size_t value, int32_t change);
    void confirm();
    void askReset();
    int32_t left() const;

    std::array<int32_t, values> spent_{}, added_{};
    BaseControl server_;
};
