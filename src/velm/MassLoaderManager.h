#pragma once
#include "velm/LoaderManager.h"

// The loads of LoaderManager for whoever has many: some at once, the most urgent first, and each file only once however
// many wait for it.
struct MassLoaderManager {
    static inline int maxLoader = 5;  // at once

    // 0 is the most urgent. `complete` takes what came, which is empty when it can't be had.
    static void load(const std::string& url, LoaderManager::Type type, int priority, Callback complete);
    // Who waits hears nothing any more.
    static void stopAndClearLoad();
};
