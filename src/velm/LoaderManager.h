#pragma once
#include "base/listeners.h"

#include <string>
#include <vector>

class Value;

// Downloads files for the interface and decodes them, one after the other. A download that fails is repeated.
struct LoaderManager {
    // The kind of a file, and the type that `complete` gets for it. Scripts use the same numbers.
    enum Type {
        BMD = 1,  // a picture: std::shared_ptr<Pixels>
        AMF,      // a value that was written by writeAMF(): Value
        TXT,      // any file: std::string
        DB        // a value that is compressed by zlib: Value
    };
    struct Item {
        std::string url;
        Type type = TXT;
        int size = 1;      // how much it counts in the progress of loadAssets()
        int priority = 0;  // only for MassLoaderManager
    };

    // `complete` gets the decoded file. If the file can't be loaded, `error` gets its address, and then `complete` an
    // empty value. `progress` gets the loaded fraction.
    static void load(const std::string& url, Type type, Callback complete, Callback progress = {}, Callback error = {});
    // Loads several files. `complete` is called once, when all of them are loaded or have failed. `progress` gets the
    // finished fraction.
    static void loadAssets(const std::vector<Item>& items, Callback complete, Callback progress = {});
    // Encodes a value for files of the type AMF.
    static std::string writeAMF(const Value& value);
    // Cancels all downloads. Their callbacks aren't called.
    static void stopAndClearLoad();
    // Cancels the current download if it has this address. Its callbacks aren't called.
    static void tryToCloseLoad(const std::string& url);
    static inline Listeners complete;  // called when no download is left
};
