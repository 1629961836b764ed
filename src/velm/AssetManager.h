#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

struct Pixels;

// Pictures of clips, frame by frame, for whoever draws them himself. Nothing of ours does.
struct AssetManager {
    using Clip = std::vector<std::shared_ptr<Pixels>>;
    static void cacheClips(const std::string& name, Clip frames) { clips[name] = std::move(frames); }
    static void destroyClips(const std::string& name) { clips.erase(name); }
    static void clearAllBmd() { clips.clear(); }
    static inline std::map<std::string, Clip> clips;
};
