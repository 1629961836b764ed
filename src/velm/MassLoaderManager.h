#pragma once
#include "velm/LoaderManager.h"

// The loads of LoaderManager for whoever has many: some at once, the most urgent first, and each file only once however
// many wait for it.
struct MassLoaderManager {
    static inline int maxLoader = 5;  // at once

    // 0 is the most urgent. The rest is as with LoaderManager.
    static void load(const std::string& url, LoaderManager::Type type, int priority, Callback complete,
                     Callback progress = {}, Callback error = {});
    static void loadAssets(const std::vector<LoaderManager::Item>& items, Callback complete, Callback progress = {});
    // Who waits hears nothing any more.
    static void stopAndClearLoad();
    static inline Listeners complete;  // nothing is left to load
};
