#pragma once
#include "zidongxunluUI.h"

#include <map>

class GameClip2D;

// Says over the lower middle of the screen that the player walks or fights by himself. One mode shows at a time.
class ZiDongZhanDou3DView : public zidongxunluUI {
public:
    enum Mode { xunlu, zhandou };

    ZiDongZhanDou3DView();
    void alertRoot(Mode mode);
    void hideRoot(Mode mode);

private:
    void startCountdown();

    const std::shared_ptr<struct ShiMiaoChuanSong> countdown_;
    std::shared_ptr<GameClip2D> dic_[2];
};
