#include "velm/StageObj.h"

#include <algorithm>

// A window that is being made smaller than anything is no reason to divide by zero.
void StageObj::changeStage(int pixelsWide, int pixelsHigh) {
    double width = screenResolutionX = std::max(pixelsWide, 1);
    double height = screenResolutionY = std::max(pixelsHigh, 1);
    double scale = std::min(width / initWidth, height / initHeight);
    double engineScale = std::min(height / 576, width / 1024);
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
