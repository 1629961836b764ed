#pragma once
#include "velm/LoaderManager.h"

// Like LoaderManager, but for many files: it downloads several at once, by their priority. A file that is requested
// again while it is loaded is loaded only once.
struct MassLoaderManager {
    static inline int maxLoader = 5;  // the number of downloads at once

    // Files with the lowest `priority` come first. The other parameters are those of LoaderManager::load().
    static void load(const std::string& url, LoaderManager::Type type, int priority, Callback complete,
                     Callback progress = {}, Callback error = {});
    static void loadAssets(const std::vector<LoaderManager::Item>& items, Callback complete, Callback progress = {});
    // Cancels all downloads. Their callbacks aren't called.
    static void stopAndClearLoad();
    static inline Listeners complete;  // called when no download is left
};
