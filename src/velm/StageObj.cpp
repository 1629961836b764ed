#include "velm/StageObj.h"

#include <algorithm>

// Sets the size of the display in its three units: pixels (screenResolution), units of the canvas on which the
// interface is laid out (start), and units of the engine's camera (mobile).
void StageObj::changeStage(int pixelsWide, int pixelsHigh) {
    // A minimized window may report a size of 0, by which the code below would divide.
    screenResolutionX = std::max(pixelsWide, 1);
    screenResolutionY = std::max(pixelsHigh, 1);

    double pixelsPerUnit = std::min(screenResolutionX / initWidth, screenResolutionY / initHeight);
    if (largestScale > 0) pixelsPerUnit = std::min(pixelsPerUnit, largestScale);
    scaleX = scaleY = pixelsPerUnit;
    startWidth = screenResolutionX / pixelsPerUnit;
    startHeight = screenResolutionY / pixelsPerUnit;

    constexpr double engineWidth = 1024, engineHeight = 576;
    double pixelsPerEngineUnit = std::min(screenResolutionX / engineWidth, screenResolutionY / engineHeight);
    if (largestScale > 0) pixelsPerEngineUnit = 1;
    mobileWidth = screenResolutionX / pixelsPerEngineUnit;
    mobileHeight = screenResolutionY / pixelsPerEngineUnit;
    ++SCALEV;
}
