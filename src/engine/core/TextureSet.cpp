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

constexpr double retryDelay = 30000;
constexpr int uploadsPerFrame = 2;

struct Form {
    GLenum internal, format;  // blocks have no format, they are uploaded as they are
    int bytes, block;
};
constexpr Form forms[] = {
    {GL_RGBA8, GL_RGBA, 4, 1}, {GL_RG8, GL_RG, 2, 1}, {0x83F0, 0, 8, 4}, {0x83F3, 0, 16, 4},  // DXT1, DXT5
};

}  // namespace

size_t Pixels::size(Format format, int width, int height) {
    const Form& form = forms[format];
    auto blocks = [&](int length) { return static_cast<size_t>((length + form.block - 1) / form.block); };
    return blocks(width) * blocks(height) * form.bytes;
}

int Pixels::levels() const {
    bool isPlain = forms[format].format;
    return mipmap && isPlain ? static_cast<int>(std::bit_width(static_cast<unsigned>(std::max(width, height)))) : 1;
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
    uploading_ = false;
    retryTime_ = 0;
}

void TextureSet::failed() {
    uploading_ = false;
    retryTime_ = CacheTimer::time + retryDelay;
}

void TextureSet::needUpload(int top, int rows) {
    int bottom = top + rows;
    for (Rows& known : changed_)
        if (top <= known.bottom && bottom >= known.top) {
            known = {std::min(known.top, top), std::max(known.bottom, bottom)};
            return;
        }
    changed_.push_back({top, bottom});
}

bool TextureSet::update() {
    usedTime = CacheTimer::time;
    if (ready() && changed_.empty()) return true;
    if (!uploading_ && usedTime >= retryTime_) upload();
    return ready();
}

void TextureSet::upload() {
    if (data.bytes.empty() && reloader) {
        uploading_ = true;
        reloader->reload(*this);
    }
    if (data.bytes.empty() || (use_ == Background && frameBmdByteUploadCounter >= uploadsPerFrame)) return;
    ++frameBmdByteUploadCounter;
    if (!ready() && !make()) return;
    bind(0);
    const Form& form = forms[data.format];
    if (form.format) {
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        for (const Rows& rows : changed_)
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.top, textureWidth, rows.bottom - rows.top, form.format,
                            GL_UNSIGNED_BYTE, data.bytes.data() + Pixels::size(data.format, textureWidth, rows.top));
        if (data.mipmap) uploadLevels();
    } else {
        glCompressedTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, textureWidth, textureHeight, form.internal,
                                  static_cast<GLsizei>(data.bytes.size()), data.bytes.data());
    }
    changed_.clear();
    // To give that much memory back would hold up the frame.
    if (reloader)
        runBeside([bytes = std::exchange(data.bytes, {})]() mutable { return std::exchange(bytes, {}).size(); }, {});
}

// Each pixel is that in the upper left corner of those whose place it takes.
static std::string shrunk(const Pixels& from, int width, int height) {
    size_t bytes = Pixels::size(from.format, 1, 1);
    std::string to;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            to.append(from.bytes, bytes * (size_t(y * from.height / height) * from.width + x * from.width / width),
                      bytes);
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

bool TextureSet::make() {
    GLint largest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    if (!largest) return false;  // the device has just gone, and the next one makes it
    bool fits = textureWidth > 0 && textureHeight > 0 && textureWidth <= largest && textureHeight <= largest;
    if (!fits || data.bytes.size() != Pixels::size(data.format, textureWidth, textureHeight)) {
        Log::warn("TextureSet: " + name + " can't be a texture of " + std::to_string(textureWidth) + " x " +
                  std::to_string(textureHeight) + " with " + std::to_string(data.bytes.size()) + " bytes");
        retryTime_ = std::numeric_limits<double>::infinity();
        return false;
    }
    Instance3D::current->makeTexture(texture_, forms[data.format].internal, textureWidth, textureHeight, data.levels());
    if (data.format == Pixels::Gray) {
        for (GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_GREEN);
    }
    changed_.assign(1, {0, textureHeight});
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
