#pragma once
#include "base/owner.h"
#include "engine/core/TextureIO.h"
#include "engine/io/FileStreamUrlLoader.h"

#include <map>
#include <unordered_map>

// The queue through which all files of the engine come. Few are loaded at once from the device, and as many from the
// network, the smallest index first; who asks for a key that is on its way waits with the others.
//
// `done` takes the key and what was loaded, which is empty when it can't be had: a std::string, a Value or a
// std::shared_ptr<TextureSet>. It is called between frames, or at once for what is there or is known to fail.
class IO : public TextureIO, public Owner {
public:
    static inline IO* current = nullptr;

    IO();
    ~IO() override;

    // What `isCache` keeps is there for the next who asks.
    void loadBin(const std::string& key, Callback done, int index = 0, bool isCache = false) {
        request(Bin, key, done, index, false, isCache);
    }
    void loadObj(const std::string& key, Callback done, int index = 0, bool isCache = false) {
        request(Object, key, done, index, false, isCache);
    }
    void loadTexture(const Request& request, Callback done) override;
    // By the names that say which kind its file has.
    void loadAtfTexture(const std::string& key, Callback done, int index = 0) {
        loadTexture({key, index, false}, done);
    }
    void loadBmdTexture(const std::string& key, Callback done, int index = 0) {
        loadTexture({key, index, false}, done);
    }

    // Textures that come from elsewhere. They stay until they are disposed of.
    void pushTexture(const std::string& key, std::shared_ptr<TextureSet> texture) override;
    std::shared_ptr<TextureSet> texture(const std::string& key) const override;

    // Whole files by their keys, which aren't read then. Nothing of ours has any here.
    struct {
        std::unordered_map<std::string, std::string> root;
    } cache;
    void pushByte(const std::string& key, std::string bytes);

    void forgetError(const std::string& key) { errors_.erase(key); }  // a file may be there by now
    // Forgets the key: its texture, that it failed, and that it is on its way.
    void disposeAsset(const std::string& key);
    void sweep(double idle) override;

    // Once a frame.
    void update();

    static constexpr int maxLoading = 4;

private:
    enum Kind : uint8_t { Bin, Object, Atf, Bmd };
    struct AssetLoader;
    struct URLTexReLoader;
    struct Pooled {
        std::shared_ptr<TextureSet> texture;
        bool pushed;
    };

    void request(Kind kind, const std::string& key, const Callback& done, int index, bool saveAppDir = false,
                 bool isCache = false);
    AssetLoader& enqueue(Kind kind, const std::string& key, int index, bool saveAppDir);
    void start(AssetLoader& loader);
    void finish(AssetLoader* loader);
    std::shared_ptr<TextureSet> makeTexture(AssetLoader& loader, Pixels pixels);

    std::vector<std::shared_ptr<AssetLoader>> loads_;  // waiting or running, in their order
    std::unordered_map<std::string, Pooled> pool_;
    std::map<std::pair<Kind, std::string>, FileData> kept_;
    std::unordered_map<std::string, double> errors_;  // until when a key that failed isn't tried again
};
