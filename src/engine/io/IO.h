#pragma once
#include "base/owner.h"
#include "engine/core/TextureIO.h"
#include "engine/io/FileStreamUrlLoader.h"

#include <map>
#include <unordered_map>

// The queue that loads all files of the engine. At most `maxLoading` files are loaded from the device at the same time,
// and as many from the network. Files with a smaller index come first. A file that several callers ask for is loaded
// once.
//
// `done` gets the key and the loaded file: a std::string, a Value or a std::shared_ptr<TextureSet>. These are empty if
// the file can't be loaded. `done` is called between two frames. It is called at once if the file is loaded already, or
// if it couldn't be loaded a short time ago.
class IO : public TextureIO, public Owner {
public:
    static inline IO* current = nullptr;

    IO();
    ~IO() override;

    // With `isCache` the loaded file stays in memory for the next call with this key.
    void loadBin(const std::string& key, Callback done, int index = 0, bool isCache = false) {
        request(Bin, key, done, index, false, isCache);
    }
    void loadObj(const std::string& key, Callback done, int index = 0, bool isCache = false) {
        request(Object, key, done, index, false, isCache);
    }
    void loadTexture(const Request& request, Callback done) override;
    // loadAtfTexture() and loadBmdTexture() do exactly the same. The key decides whether the file is a texture file or
    // a picture.
    void loadAtfTexture(const std::string& key, Callback done, int index = 0) {
        loadTexture({key, index, false}, done);
    }
    void loadBmdTexture(const std::string& key, Callback done, int index = 0) {
        loadTexture({key, index, false}, done);
    }

    // Stores a texture that wasn't loaded from a file. It stays until disposeAsset() is called for its key.
    void pushTexture(const std::string& key, std::shared_ptr<TextureSet> texture) override;
    std::shared_ptr<TextureSet> texture(const std::string& key) const override;

    // The contents of files by their keys. If a key is in this map, its file isn't read. The game itself doesn't use
    // this.
    struct {
        std::unordered_map<std::string, std::string> root;
    } cache;
    void pushByte(const std::string& key, std::string bytes);

    // Allows a file to be loaded again at once, although it couldn't be loaded a short time ago.
    void forgetError(const std::string& key) { errors_.erase(key); }
    // Forgets everything about the key: its texture, a failure, and requests that are under way.
    void disposeAsset(const std::string& key);
    void sweep(double idle) override;

    // Has to be called once a frame: starts loading the next files.
    void update();

    static constexpr int maxLoading = 4;

private:
    enum Kind : uint8_t { Bin, Object, Atf, Bmd };
    static bool isTexture(Kind kind) { return kind == Atf || kind == Bmd; }
    struct AssetLoader;
    struct URLTexReLoader;
    struct Pooled {
        std::shared_ptr<TextureSet> texture;
        bool pushed;  // whether it came from pushTexture()
    };

    void request(Kind kind, const std::string& key, const Callback& done, int index, bool saveAppDir = false,
                 bool isCache = false);
    AssetLoader& enqueue(Kind kind, const std::string& key, int index, bool saveAppDir);
    void start(AssetLoader& loader);
    void finish(AssetLoader* loader);
    std::shared_ptr<TextureSet> makeTexture(AssetLoader& loader, Pixels pixels);

    std::vector<std::shared_ptr<AssetLoader>> loads_;        // all requests that aren't finished, in loading order
    std::unordered_map<std::string, Pooled> pool_;           // the loaded textures
    std::map<std::pair<Kind, std::string>, FileData> kept_;  // files that were loaded with `isCache`
    std::unordered_map<std::string, double> errors_;  // keys that couldn't be loaded, with the time of the next attempt
};
