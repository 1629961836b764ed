#include "velm/StageObj.h"

#include <algorithm>

void StageObj::changeStage(int pixelsWide, int pixelsHigh) {
    constexpr double engineWidth = 1024, engineHeight = 576;
    // A minimized window may report a size of 0, by which the code below would divide.
    screenResolutionX = std::max(pixelsWide, 1);
    screenResolutionY = std::max(pixelsHigh, 1);
    double width = screenResolutionX, height = screenResolutionY;
    double scale = std::min(width / initWidth, height / initHeight);
    double engineScale = std::min(width / engineWidth, height / engineHeight);
    if (largestScale > 0) {
        scale = std::min(scale, largestScale);
        engineScale = 1;
    }
    scaleX = scaleY = scale;
    startWidth = width / scale;
    startHeight = height / scale;
    mobileWidth = width / engineScale;
    mobileHeight = height / engineScale;
    ++SCALEV;
}
