#include "screens/widgets/WaitingCircle.h"

#include "base/clock.h"

WaitingCircle::WaitingCircle() : Clip("png.denglu.clip_dengdai", 6, 2) {
    offsetX(.5);
    offsetY(.5);
    mouseEnabled = false;
    autoPlay(true);
}

// Starts with the frame that belongs to the present time. So the circle turns smoothly even if it is removed and added
// again in quick succession.
void WaitingCircle::addedToStage() {
    Clip::addedToStage();
    gotoAndPlay(static_cast<int>(CacheTimer::time / interval()));
}
