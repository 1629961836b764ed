#pragma once
#include "zidongxunluUI.h"

#include <map>

class GameClip2D;

// The banner in the lower middle of the screen that tells the player that his character walks automatically (自动寻路)
// or fights automatically (自动战斗).
class ZiDongZhanDou3DView : public zidongxunluUI {
public:
    enum Mode { xunlu, zhandou };  // walking and fighting. Only one of them is shown at a time

    ZiDongZhanDou3DView();
    void alertRoot(Mode mode);
    void hideRoot(Mode mode);

private:
    void startCountdown();

    const std::shared_ptr<struct ShiMiaoChuanSong> countdown_;
    std::shared_ptr<GameClip2D> clips_[2];  // the moving words of each mode; null until they are shown the first time
};
