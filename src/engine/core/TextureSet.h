#pragma once
#include "engine/core/GpuState.h"

#include <memory>
#include <string>
#include <vector>

// The pixels of a picture in main memory. The first row is the top one. Colours aren't multiplied by their alpha.
struct Pixels {
    enum Format : uint8_t {
        RGBA,  // 4 bytes for each pixel
        Gray,  // 2 bytes for each pixel: brightness and alpha
        DXT1,  // compressed in blocks of 4 x 4 pixels, without alpha
        DXT5   // the same with alpha
    };
    int width = 0, height = 0;
    std::string bytes;
    Format format = RGBA;

    // Whether the texture gets mipmaps: smaller versions of the picture, each half as large as the one before. They are
    // computed from the picture, unless `levelBytes` has their pixels. The game itself uses no mipmaps.
    bool mipmap = false;
    std::vector<std::string> levelBytes = {};
    void cacheLevels(uint8_t fillColor = 0);  // fills `levelBytes` with versions of the right sizes, in one colour
    int levels() const;                       // the number of versions, with the picture itself; 1 without mipmaps

    static size_t size(Format format, int width, int height);  // in bytes
};

class TextureSet;

// Loads the pixels of a texture again after its GPU memory was freed. reload() has to call the texture's restore() or
// failed(), at once or later. Until then it may keep only a weak pointer to the texture.
struct TexReLoader {
    virtual ~TexReLoader() = default;
    virtual void reload(TextureSet& texture) = 0;
};

// A texture. It is uploaded to the GPU when it is drawn for the first time. If it isn't drawn for a while its GPU
// memory is freed, and it is uploaded again when it is needed.
class TextureSet : public std::enable_shared_from_this<TextureSet> {
public:
    enum Use : uint8_t {
        Common,      // uploaded as soon as it is drawn
        Background,  // uploaded only in a frame with few other uploads; until then it isn't seen
        Kept         // never freed, because the program has painted it and no file has its pixels
    };
    explicit TextureSet(Pixels data, std::string name = {}, Use use = Common);
    ~TextureSet() { dispose(); }
    TextureSet(const TextureSet&) = delete;
    TextureSet& operator=(const TextureSet&) = delete;

    // Has to be called before each use: uploads the pixels, or loads them again. Returns false as long as the texture
    // can't be drawn.
    bool update();
    bool ready() const { return texture_.get() != 0; }
    void bind(int slot) const;
    // Frees the GPU memory. The next update() uploads the texture again.
    void dispose();

    // Has to be called when these rows of `data` were changed.
    void needUpload(int top, int rows);
    // Replaces the pixels. A TexReLoader calls it when it has loaded them.
    void restore(Pixels pixels);
    // A TexReLoader calls it when the pixels couldn't be loaded. After a while the texture asks for its pixels again.
    void failed();

    // Frees the GPU memory of all textures that weren't drawn for `idle` milliseconds.
    static void clearTexture(double idle);

    static inline int frameBmdByteUploadCounter = 0;  // how many textures were uploaded in this frame

    Pixels data;
    std::string name;
    std::shared_ptr<TexReLoader> reloader;  // if set, `data` is emptied after the upload, and loaded again when needed
    int textureWidth, textureHeight;
    // The size of the picture in the texture's top left corner. It is smaller than the texture if the file had to be
    // filled up to a power of two.
    int imageWidth, imageHeight;
    double usedTime = 0;  // when the texture was drawn last, see CacheTimer::time

private:
    struct Rows {
        int top, bottom;
    };
    void upload();
    bool make();
    void uploadChangedRows() const;
    void uploadLevels() const;
    void freePixels();

    GpuObject texture_;
    std::vector<Rows> changed_;  // rows that have to be uploaded
    Use use_;
    bool reloading_ = false;  // whether the reloader is loading the pixels
    double retryTime_ = 0;    // after a failure nothing is tried before this time
};
