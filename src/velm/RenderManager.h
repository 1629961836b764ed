#pragma once
#include "base/callback.h"

// What has to be done once before the next picture, however many changes ask for it: a new layout, a list's cells.
// Components reach it through callLater and exeCallLater.
struct RenderManager {
    // Asking again while it waits changes nothing.
    static void callLater(Callback callback);
    // Runs it now, if it waits.
    static void exeCallLater(const Callback& callback);
    // Once a frame, before drawing.
    static void renderAll();
    static void dispose();
};
