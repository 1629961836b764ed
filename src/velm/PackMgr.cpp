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
    Pixels pixels{size, size, {}};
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
    addBMD("1", {4, 4, std::string(4 * 4 * 4, '\xff')});
}

void PackMgr::addBMD(const std::string& key, Pixels picture) {
    wh[key] = {picture.width, picture.height};
    packs[key] = {key, 0, 0, double(picture.width), double(picture.height)};
    Engine3D::io->pushTexture(key, std::make_shared<TextureSet>(std::move(picture), key));
}

void PackMgr::addTexture(const std::string& key, const TextureSet& texture) {
    wh[key] = {texture.textureWidth, texture.textureHeight};
    packs[key] = {key, 0, 0, double(texture.imageWidth), double(texture.imageHeight)};
}

// An atlas is stored in the pack itself, or is a file of its own.
void PackMgr::addPack(UiPack pack, const std::string& packName) {
    auto keyOf = [&](const std::string& name) {
        auto atlas = pack.atlases.find(name);
        bool isOwnFile = atlas != pack.atlases.end() && atlas->second.texture.isNull();
        return isOwnFile ? "assets/pc/" + name + ".atf" : packName + name;
    };
    for (const auto& [key, image] : pack.images)
        packs[key] = {keyOf(image.u),  double(image.x),  double(image.y), double(image.w),
                      double(image.h), double(image.vw), double(image.vh)};
    for (auto& [name, atlas] : pack.atlases) {
        std::string key = keyOf(name);
        wh[key] = {atlas.width, atlas.height};
        auto emptyPixels = readATFHead(atlas.texture.view());  // knows the size, and gets its content from the reloader
        if (!emptyPixels) continue;
        wh[key] = {emptyPixels->width, emptyPixels->height};
        auto texture = std::make_shared<TextureSet>(std::move(*emptyPixels), key, TextureSet::Background);
        texture->reloader = std::make_shared<BinTexReLoader>(std::move(atlas.texture));
        texture->update();  // starts to unpack the atlas now, because the first view needs it soon
        Engine3D::io->pushTexture(key, std::move(texture));
    }
}

void PackMgr::addUnPack(const std::map<std::string, UnpackedImage>& images, const std::string& folder) {
    for (const auto& [key, image] : images) {
        std::string name = key.substr(0, key.find(".png"));
        std::string path = "assets/unpack/" + folder + "/" + name + ".atf";
        wh[path] = {image.textureWidth, image.textureHeight};
        packs[key] = {path, 0, 0, double(image.w), double(image.h), 0, 0, true};
    }
}

const PackMgr::Entry* PackMgr::getAsset(const std::string& key) { return findIn(packs, key); }

const PackMgr::Entry* PackMgr::findSkin(std::string_view skin) {
    size_t dot = skin.find('.');
    bool hasFolder = dot != skin.npos && skin.find('.', dot + 1) != skin.npos;
    if (hasFolder) {
        std::string path = replaceAll(std::string(skin.substr(dot + 1)), ".", "/") + ".png";
        if (const Entry* entry = getAsset(path)) return entry;
    }
    return getAsset(std::string(skin));
}

PackMgr::Size PackMgr::textureSize(const Entry& entry) { return valueIn(wh, entry.k); }

std::string PackMgr::address(const Entry& entry) { return entry.b ? ServerConfig::res + entry.k : entry.k; }
