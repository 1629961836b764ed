#pragma once
#include "xiaodituUI.h"

// Where the player is, how good his connection is, and the time. It folds what stands beside it, which the frames of
// targets need as well.
class MinMap3d : public xiaodituUI {
public:
    MinMap3d();

    // `remember` makes it the player's own choice.
    void showRightView(bool expand, bool remember = true);
    void autoThis() { showRightView(isdakai_, isdakai_); }

private:
    void showName();
    void upDateInfo();
    void returnGamePing(int32_t milliseconds);
    void showTime();

    bool isdakai_ = true;
};
