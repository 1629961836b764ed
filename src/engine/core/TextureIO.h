#pragma once
#include "base/callback.h"

#include <string>

class TextureSet;

// The load queue, as far as sprites need it. It keeps one texture for each key, which all who ask for it share.
class TextureIO {
public:
    struct Request {
        std::string key;
        int loadIndex;    // the smallest is loaded first
        bool saveAppDir;  // the file is kept in the storage of the app
    };
    virtual ~TextureIO() = default;

    // A key that ends in ".atf" is a compressed texture file, any other a picture.
    // Calls `done` with the key and a std::shared_ptr<TextureSet>, before it returns if the texture is there already.
    // The pointer is null when it can't be loaded.
    virtual void loadTexture(const Request& request, Callback done) = 0;
    // The texture of a key, if it is there.
    virtual std::shared_ptr<TextureSet> texture(const std::string& key) const = 0;
    // Takes over a texture that was made in memory, for all who ask for its key from now on.
    virtual void pushTexture(const std::string& key, std::shared_ptr<TextureSet> texture) = 0;
    // Textures that nobody drew for so many milliseconds have left the GPU: what else is kept for them may go, too.
    virtual void sweep(double /*idle*/) {}
};
