#pragma once
#include "base/maps.h"
#include "base/value.h"

#include <map>
#include <variant>

struct Pixels;

// What the loaders of whole files look for before they load anything, by its address. Nothing of ours keeps any here.
struct ResLoader {
    using Content = std::variant<std::string, Value, std::shared_ptr<Pixels>>;

    static const Content* getResLoaded(const std::string& url) { return findIn(contents, url); }
    static void setResLoaded(const std::string& url, Content content) { contents[url] = std::move(content); }
    static void clearResLoaded(const std::string& url) { contents.erase(url); }
    // The bytes of pictures, as files have them.
    static const std::string* getbytesLoaded(const std::string& url) { return findIn(bytes, url); }
    static void setbytesLoaded(const std::string& url, std::string file) { bytes[url] = std::move(file); }
    static void clearbytesLoaded(const std::string& url) { bytes.erase(url); }

    // A load that brings less in five seconds has failed.
    static inline int minBytePre5Second = 0;

private:
    static inline std::map<std::string, Content> contents;
    static inline std::map<std::string, std::string> bytes;
};
