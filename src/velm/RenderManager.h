#pragma once
#include "base/callback.h"

// Postpones work until right before the next frame is drawn. A component that changes several times within a frame then
// arranges its children only once. Components use it through their own callLater() and exeCallLater().
struct RenderManager {
    // Adds a callback for the next frame. A callback that is waiting already isn't added again.
    static void callLater(Callback callback);
    // Runs a waiting callback now instead of before the next frame. Does nothing if it isn't waiting.
    static void exeCallLater(const Callback& callback);
    // Runs all waiting callbacks. It is called once per frame, before drawing.
    static void renderAll();
    static void dispose();
};
