#pragma once
#include "base/callback.h"

#include <string>

class TextureSet;

// The part of the load queue that sprites use; the class IO implements it. It keeps one texture for each key, and all
// sprites with that key share it.
class TextureIO {
public:
    struct Request {
        std::string key;
        int loadIndex;    // textures with a smaller index are loaded first
        bool saveAppDir;  // whether the file is kept in the app's storage on the device
    };
    virtual ~TextureIO() = default;

    // A key that ends in ".atf" names a compressed texture file, any other key a picture. `done` is called with the key
    // and a std::shared_ptr<TextureSet>, which is null if the texture can't be loaded. If the texture is loaded
    // already, `done` is called before this function returns.
    virtual void loadTexture(const Request& request, Callback done) = 0;
    // The texture of the key, or null if it isn't loaded.
    virtual std::shared_ptr<TextureSet> texture(const std::string& key) const = 0;
    // Stores a texture that the program has made itself. From now on it is used for this key.
    virtual void pushTexture(const std::string& key, std::shared_ptr<TextureSet> texture) = 0;
    // Forgets textures that weren't drawn for `idle` milliseconds. Their GPU memory has been freed before.
    virtual void sweep(double /*idle*/) {}
};
