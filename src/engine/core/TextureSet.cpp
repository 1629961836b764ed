#include "engine/core/TextureSet.h"

#include "base/clock.h"
#include "base/lists.h"
#include "base/Log.h"
#include "base/tasks.h"
#include "engine/core/Instance3D.h"

#include <GLES3/gl3.h>

#include <bit>
#include <limits>

namespace {

constexpr double retryDelay = 30000;  // milliseconds
constexpr int uploadsPerFrame = 2;    // a Background texture waits for a frame with fewer uploads

constexpr GLenum compressedDXT1 = 0x83F0, compressedDXT5 = 0x83F3;  // the OpenGL headers don't declare these

// How OpenGL calls each Pixels::Format, and how large it is.
struct Form {
    GLenum internal, format;  // compressed textures have no `format`
    int bytes, block;         // a block of `block` x `block` pixels takes so many bytes
};
constexpr Form forms[] = {
    {GL_RGBA8, GL_RGBA, 4, 1}, {GL_RG8, GL_RG, 2, 1}, {compressedDXT1, 0, 8, 4}, {compressedDXT5, 0, 16, 4}};

}  // namespace

size_t Pixels::size(Format format, int width, int height) {
    const Form& form = forms[format];
    auto blocks = [&](int length) { return static_cast<size_t>((length + form.block - 1) / form.block); };
    return blocks(width) * blocks(height) * form.bytes;
}

int Pixels::levels() const {
    bool isCompressed = !forms[format].format;
    if (!mipmap || isCompressed) return 1;
    return static_cast<int>(std::bit_width(static_cast<unsigned>(std::max(width, height))));
}

void Pixels::cacheLevels(uint8_t fillColor) {
    mipmap = true;
    levelBytes.clear();
    for (int level = 1; level < levels(); ++level)
        levelBytes.emplace_back(size(format, std::max(width >> level, 1), std::max(height >> level, 1)),
                                static_cast<char>(fillColor));
}

TextureSet::TextureSet(Pixels pixels, std::string name, Use use) : name(std::move(name)), use_(use) {
    restore(std::move(pixels));
    imageWidth = textureWidth;
    imageHeight = textureHeight;
}

void TextureSet::restore(Pixels pixels) {
    dispose();
    data = std::move(pixels);
    textureWidth = data.width;
    textureHeight = data.height;
    reloading_ = false;
    retryTime_ = 0;
}

void TextureSet::failed() {
    reloading_ = false;
    retryTime_ = CacheTimer::time + retryDelay;
}

// Rows that touch or overlap changed rows are added to those, so that they are uploaded with one call.
void TextureSet::needUpload(int top, int rows) {
    int bottom = top + rows;
    for (Rows& changed : changed_) {
        bool touches = top <= changed.bottom && bottom >= changed.top;
        if (!touches) continue;
        changed = {std::min(changed.top, top), std::max(changed.bottom, bottom)};
        return;
    }
    changed_.push_back({top, bottom});
}

bool TextureSet::update() {
    usedTime = CacheTimer::time;
    if (ready() && changed_.empty()) return true;
    if (!reloading_ && usedTime >= retryTime_) upload();
    return ready();
}

// Uploads the rows that have changed. If the pixels were freed, the reloader has to load them first, which can take
// longer than this frame.
void TextureSet::upload() {
    if (data.bytes.empty() && reloader) {
        reloading_ = true;
        reloader->reload(*this);  // fills `data` at once or in a later frame
    }
    bool hasToWait = use_ == Background && frameBmdByteUploadCounter >= uploadsPerFrame;
    if (data.bytes.empty() || hasToWait) return;
    ++frameBmdByteUploadCounter;
    if (!ready() && !make()) return;
    bind(0);
    uploadChangedRows();
    changed_.clear();
    bool canBeLoadedAgain = reloader != nullptr;
    if (canBeLoadedAgain) freePixels();
}

// Freeing so much memory would hold up the frame, so another thread does it.
void TextureSet::freePixels() {
    auto freeBytes = [bytes = std::exchange(data.bytes, {})]() mutable {
        std::string().swap(bytes);
        return true;  // runBeside() needs a result
    };
    runBeside(std::move(freeBytes), {});
}

// Compressed textures are always uploaded as a whole.
void TextureSet::uploadChangedRows() const {
    const Form& form = forms[data.format];
    bool isCompressed = !form.format;
    if (isCompressed) {
        glCompressedTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, textureWidth, textureHeight, form.internal,
                                  static_cast<GLsizei>(data.bytes.size()), data.bytes.data());
        return;
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    for (const Rows& rows : changed_) {
        const char* firstPixel = data.bytes.data() + Pixels::size(data.format, textureWidth, rows.top);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.top, textureWidth, rows.bottom - rows.top, form.format,
                        GL_UNSIGNED_BYTE, firstPixel);
    }
    if (data.mipmap) uploadLevels();
}

// Scales a picture down. Of the pixels that become one, the upper left one is taken.
static std::string shrunk(const Pixels& from, int width, int height) {
    size_t pixelSize = Pixels::size(from.format, 1, 1);
    std::string to;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            int fromX = x * from.width / width, fromY = y * from.height / height;
            to.append(from.bytes, pixelSize * (size_t(fromY) * from.width + fromX), pixelSize);
        }
    return to;
}

void TextureSet::uploadLevels() const {
    for (int level = 1; level < data.levels(); ++level) {
        int width = std::max(textureWidth >> level, 1), height = std::max(textureHeight >> level, 1);
        std::string bytes = data.levelBytes.empty() ? shrunk(data, width, height) : data.levelBytes.at(level - 1);
        bytes.resize(Pixels::size(data.format, width, height));
        glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, width, height, forms[data.format].format, GL_UNSIGNED_BYTE,
                        bytes.data());
    }
}

// Makes the texture on the GPU. Returns false if the pixels don't fit its size, or if the GPU can't have such a
// texture.
bool TextureSet::make() {
    GLint largest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    if (!largest) return false;  // the drawing context has just been lost
    bool hasValidSize = textureWidth > 0 && textureHeight > 0 && textureWidth <= largest && textureHeight <= largest;
    bool hasAllPixels = data.bytes.size() == Pixels::size(data.format, textureWidth, textureHeight);
    if (!hasValidSize || !hasAllPixels) {
        Log::warn("TextureSet: " + name + " can't be a texture of " + std::to_string(textureWidth) + " x " +
                  std::to_string(textureHeight) + " with " + std::to_string(data.bytes.size()) + " bytes");
        retryTime_ = std::numeric_limits<double>::infinity();  // never
        return false;
    }
    Instance3D::current->makeTexture(texture_, forms[data.format].internal, textureWidth, textureHeight, data.levels());
    if (data.format == Pixels::Gray) {  // red holds the brightness, green the alpha
        for (GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_GREEN);
    }
    changed_.assign(1, {0, textureHeight});  // all rows
    Instance3D::current->textures.push_back(this);
    return true;
}

void TextureSet::bind(int slot) const { Instance3D::current->setTextureAt(slot, texture_.get()); }

void TextureSet::dispose() {
    uint32_t texture = texture_.take();
    if (!texture) return;
    Instance3D::current->deleteTexture(texture);
    drop(Instance3D::current->textures, [this](const TextureSet* other) { return other == this; });
}

void TextureSet::clearTexture(double idle) {
    std::vector<TextureSet*>& all = Instance3D::current->textures;
    for (size_t i = all.size(); i-- > 0;)
        if (all[i]->use_ != Kept && CacheTimer::time - all[i]->usedTime > idle) all[i]->dispose();
}
