#include "velm/PackMgr.h"

#include "base/maps.h"
#include "base/tasks.h"
#include "base/text.h"
#include "config/ServerConfig.h"
#include "engine/core/Engine3D.h"
#include "engine/core/TextureIO.h"
#include "engine/core/TextureSet.h"
#include "engine/io/ATF.h"
#include "engine/io/UiPack.h"

namespace {

// Keeps the compressed file of an atlas in memory, and unpacks it whenever the atlas is drawn and isn't on the GPU.
struct BinTexReLoader : TexReLoader {
    explicit BinTexReLoader(Value file) : file(std::move(file)) {}
    void reload(TextureSet& texture) override {
        auto unpack = std::make_unique<Unpack>();
        unpack->file = file;
        unpack->texture = texture.weak_from_this();
        Task::start(std::move(unpack));
    }
    Value file;

private:
    // Unpacks in another thread, because a large atlas has 16 MB and would delay the next frame.
    struct Unpack : Task {
        Value file;
        std::weak_ptr<TextureSet> texture;
        std::optional<Pixels> pixels;
        void run() override { pixels = readATF(file.view()); }
        void finish() override {
            auto to = texture.lock();
            if (to && pixels) to->restore(std::move(*pixels));
            else if (to) to->failed();
        }
    };
};

// Random colours, which nobody mistakes for a picture of the game.
Pixels noise() {
    constexpr int size = 128;
    Pixels pixels{.width = size, .height = size, .bytes = {}};
    uint32_t random = 1;
    for (int i = 0; i < size * size; ++i) {
        random = random * 1664525 + 1013904223;  // a linear congruential generator
        pixels.bytes += {char(random >> 24), char(random >> 16), char(random >> 8), '\xff'};
    }
    return pixels;
}

}  // namespace

void PackMgr::init() {
    addBMD("testui", noise());
    constexpr int size = 4, bytesPerPixel = 4;
    std::string white(size * size * bytesPerPixel, '\xff');
    addBMD("1", {.width = size, .height = size, .bytes = white});
}

void PackMgr::addBMD(const std::string& key, Pixels picture) {
    wh[key] = {.width = picture.width, .height = picture.height};
    packs[key] = {.k = key, .w = double(picture.width), .h = double(picture.height)};
    Engine3D::io->pushTexture(key, std::make_shared<TextureSet>(std::move(picture), key));
}

void PackMgr::addTexture(const std::string& key, const TextureSet& texture) {
    wh[key] = {.width = texture.textureWidth, .height = texture.textureHeight};
    packs[key] = {.k = key, .w = double(texture.imageWidth), .h = double(texture.imageHeight)};
}

// An atlas is stored in the pack itself, or is a file of its own. Returns the key of its texture.
static std::string keyOfAtlas(const std::string& atlasName, const UiPack& pack, const std::string& packName) {
    auto atlas = pack.atlases.find(atlasName);
    bool isOwnFile = atlas != pack.atlases.end() && atlas->second.texture.isNull();
    return isOwnFile ? "assets/pc/" + atlasName + ".atf" : packName + atlasName;
}

// Enters the pictures into `packs`, and the sizes of their atlases into `wh`. Atlases in the pack itself are unpacked.
void PackMgr::addPack(UiPack pack, const std::string& packName) {
    for (const auto& [key, image] : pack.images) {
        packs[key] = {
            .k = keyOfAtlas(image.u, pack, packName),
            .x = double(image.x),
            .y = double(image.y),
            .w = double(image.w),
            .h = double(image.h),
            .vw = double(image.vw),
            .vh = double(image.vh),
        };
    }
    for (auto& [name, atlas] : pack.atlases) {
        std::string key = keyOfAtlas(name, pack, packName);
        wh[key] = {.width = atlas.width, .height = atlas.height};
        auto emptyPixels = readATFHead(atlas.texture.view());
        if (!emptyPixels) continue;  // the atlas is a file of its own, which is loaded when a picture of it is drawn
        wh[key] = {.width = emptyPixels->width, .height = emptyPixels->height};
        auto texture = std::make_shared<TextureSet>(std::move(*emptyPixels), key, TextureSet::Background);
        texture->reloader = std::make_shared<BinTexReLoader>(std::move(atlas.texture));  // fills in the pixels
        texture->update();  // starts to unpack the atlas now, because the first view needs it soon
        Engine3D::io->pushTexture(key, std::move(texture));
    }
}

void PackMgr::addUnPack(const std::map<std::string, UnpackedImage>& images, const std::string& folder) {
    for (const auto& [key, image] : images) {
        std::string name = key.substr(0, key.find(".png"));
        std::string path = "assets/unpack/" + folder + "/" + name + ".atf";
        wh[path] = {.width = image.textureWidth, .height = image.textureHeight};
        packs[key] = {.k = path, .w = double(image.w), .h = double(image.h), .b = true};
    }
}

const PackMgr::Entry* PackMgr::getAsset(const std::string& key) { return findIn(packs, key); }

const PackMgr::Entry* PackMgr::findSkin(std::string_view skin) {
    size_t firstDot = skin.find('.');
    bool hasFolder = firstDot != skin.npos && skin.find('.', firstDot + 1) != skin.npos;
    if (hasFolder) {
        std::string path = replaceAll(std::string(skin.substr(firstDot + 1)), ".", "/") + ".png";
        if (const Entry* entry = getAsset(path)) return entry;
    }
    return getAsset(std::string(skin));
}

PackMgr::Size PackMgr::textureSize(const Entry& entry) { return valueIn(wh, entry.k); }

std::string PackMgr::address(const Entry& entry) { return entry.b ? ServerConfig::res + entry.k : entry.k; }
