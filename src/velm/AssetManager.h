#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

struct Pixels;

// Keeps the frames of animations as pictures, by the animation's name. Only scripts use it.
struct AssetManager {
    using Clip = std::vector<std::shared_ptr<Pixels>>;
    static void cacheClips(const std::string& name, Clip frames) { clips[name] = std::move(frames); }
    static void destroyClips(const std::string& name) { clips.erase(name); }
    static void clearAllBmd() { clips.clear(); }
    static inline std::map<std::string, Clip> clips;
};
