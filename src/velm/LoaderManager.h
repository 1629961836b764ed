#pragma once
#include "base/listeners.h"

#include <string>
#include <vector>

class Value;

// Whole files for the interface, decoded. When the link is lost meanwhile, they are asked for again.
struct LoaderManager {
    enum Type {   // as scripts number them
        BMD = 1,  // a picture: std::shared_ptr<Pixels>
        AMF,      // a value behind its mark: Value
        TXT,      // std::string
        DB        // a deflated value: Value
    };
    struct Item {
        std::string url;
        Type type = TXT;
        int size = 1;      // its part of the whole
        int priority = 0;  // for MassLoaderManager
    };

    // `complete` takes what came, which is empty when it can't be had; then `error` has taken the address before.
    // `progress` takes the share that has come.
    static void load(const std::string& url, Type type, Callback complete, Callback progress = {}, Callback error = {});
    // `complete` is called once, when all have come or failed; `progress` takes the share that is done.
    static void loadAssets(const std::vector<Item>& items, Callback complete, Callback progress = {});
    // The bytes that AMF reads.
    static std::string writeAMF(const Value& value);
    // Who waits hears nothing any more.
    static void stopAndClearLoad();
    // The same for the load that runs, if it has this address.
    static void tryToCloseLoad(const std::string& url);
    static inline Listeners complete;  // nothing is left to load
};
