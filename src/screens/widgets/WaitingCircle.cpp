#include "screens/widgets/WaitingCircle.h"

#include "base/clock.h"

WaitingCircle::WaitingCircle() : Clip("png.denglu.clip_dengdai", 6, 2) {
    offsetX(.5);
    offsetY(.5);
    mouseEnabled = false;
    autoPlay(true);
}

// By the clock, so that it doesn't jump when it is shown again and again.
void WaitingCircle::addedToStage() {
    Clip::addedToStage();
    gotoAndPlay(static_cast<int>(CacheTimer::time / interval()));
}
