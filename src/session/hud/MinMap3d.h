#pragma once
#include "xiaodituUI.h"

// The small map in the upper right corner: the name of the scene, the player's cell, the quality of his connection, and
// the time. It also has the button that folds and unfolds the activity bar.
class MinMap3d : public xiaodituUI {
public:
    MinMap3d();

    // Unfolds or folds the activity bar. With `remember` autoThis() restores this state later.
    void showRightView(bool expand, bool remember = true);
    void autoThis() { showRightView(wasUnfolded_, wasUnfolded_); }

private:
    void showName();
    void upDateInfo();
    void returnGamePing(int32_t milliseconds);
    void showTime();

    bool wasUnfolded_ = true;  // as the player has chosen
};
