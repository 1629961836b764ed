#pragma once
#include "engine/core/GpuState.h"

#include <memory>
#include <string>
#include <vector>

// A picture before it goes to the GPU: rows from the top, colours not multiplied by their alpha.
struct Pixels {
    enum Format : uint8_t {
        RGBA,  // 4 bytes a pixel
        Gray,  // 2 bytes a pixel: how bright, and alpha
        DXT1,  // blocks of 4 x 4 pixels
        DXT5
    };
    int width = 0, height = 0;
    std::string bytes;
    Format format = RGBA;

    // Nothing of ours asks for it: half as large, again and again, for where it is drawn small. `levelBytes` has these
    // sizes when they show something else than the picture itself.
    bool mipmap = false;
    std::vector<std::string> levelBytes = {};
    void cacheLevels(uint8_t fillColor = 0);  // makes room for them
    int levels() const;

    static size_t size(Format format, int width, int height);  // in bytes
};

class TextureSet;

// Brings back the pixels of a texture that was not drawn for a while. It answers with restore() or failed(), at once or
// later; by then the texture may have ended, so it keeps a weak pointer.
struct TexReLoader {
    virtual ~TexReLoader() = default;
    virtual void reload(TextureSet& texture) = 0;
};

// A texture that makes itself when it is drawn, and again when it is needed after the sweep took it.
class TextureSet : public std::enable_shared_from_this<TextureSet> {
public:
    enum Use : uint8_t {
        Common,
        Background,  // waits for a frame that has time for it
        Kept         // painted by ourselves: never swept
    };
    explicit TextureSet(Pixels data, std::string name = {}, Use use = Common);
    ~TextureSet() { dispose(); }
    TextureSet(const TextureSet&) = delete;
    TextureSet& operator=(const TextureSet&) = delete;

    // Before each use: makes, uploads or asks for what is missing. False as long as there is nothing to draw.
    bool update();
    bool ready() const { return texture_.get() != 0; }
    void bind(int slot) const;
    // Frees the GPU's part. The next use makes it again.
    void dispose();

    // These rows of the pixels were changed.
    void needUpload(int top, int rows);
    void restore(Pixels pixels);
    void failed();

    // Releases what wasn't drawn for so many milliseconds.
    static void clearTexture(double idle);

    static inline int frameBmdByteUploadCounter = 0;  // uploads of this frame

    Pixels data;
    std::string name;
    std::shared_ptr<TexReLoader> reloader;  // who has one drops the pixels once they are uploaded
    int textureWidth, textureHeight;
    int imageWidth, imageHeight;  // of the picture in its top left corner, where a file had to be filled up
    double usedTime = 0;

private:
    struct Rows {
        int top, bottom;
    };
    void upload();
    bool make();
    void uploadLevels() const;

    GpuObject texture_;
    std::vector<Rows> changed_;  // they wait for an upload
    Use use_;
    bool uploading_ = false;  // the reloader was asked and hasn't answered
    double retryTime_ = 0;    // not again before this time
};
