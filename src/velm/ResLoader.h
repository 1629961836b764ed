#pragma once
#include "base/maps.h"
#include "base/value.h"

#include <map>
#include <variant>

struct Pixels;

// Files that are kept in memory, by their addresses. LoaderManager and MassLoaderManager use them instead of a
// download. Only scripts store files here.
struct ResLoader {
    using Content = std::variant<std::string, Value, std::shared_ptr<Pixels>>;

    static const Content* getResLoaded(const std::string& url) { return findIn(contents, url); }
    static void setResLoaded(const std::string& url, Content content) { contents[url] = std::move(content); }
    static void clearResLoaded(const std::string& url) { contents.erase(url); }
    // Pictures as undecoded files.
    static const std::string* getbytesLoaded(const std::string& url) { return findIn(bytes, url); }
    static void setbytesLoaded(const std::string& url, std::string file) { bytes[url] = std::move(file); }
    static void clearbytesLoaded(const std::string& url) { bytes.erase(url); }

    // A download that gets fewer bytes than this within five seconds counts as failed. 0: the speed isn't checked.
    static inline int minBytePre5Second = 0;

private:
    static inline std::map<std::string, Content> contents;
    static inline std::map<std::string, std::string> bytes;
};
