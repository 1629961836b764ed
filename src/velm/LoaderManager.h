#pragma once
#include "base/callback.h"

#include <string>
#include <vector>

// Whole files for the interface, decoded. When the link is lost meanwhile, they are asked for again.
struct LoaderManager {
    enum Type {
        BMD,  // a picture: std::shared_ptr<Pixels>
        AMF,  // a value behind its mark: Value
        DB,   // a deflated value: Value
        TXT   // std::string
    };
    struct Item {
        std::string url;
        Type type = TXT;
        int size = 1;  // its part of the whole
    };

    // `complete` takes what came, which is empty when it can't be had.
    static void load(const std::string& url, Type type, Callback complete);
    // `complete` is called once, when all have come or failed; `progress` takes the share that is done.
    static void loadAssets(const std::vector<Item>& items, Callback complete, Callback progress = {});
    // Who waits hears nothing any more.
    static void stopAndClearLoad();
};
