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

// Atlases stay in memory as the files that they came as, and are unpacked whenever the GPU lacks one that is drawn.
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
    // Some have 16 MB, which are more than a frame's work.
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

// Nobody takes this for a picture of the game.
Pixels noise() {
    Pixels pixels{128, 128, {}};
    uint32_t state = 1;
    for (int i = 0; i < 128 * 128; ++i) {
        state = state * 1664525 + 1013904223;
        pixels.bytes += {char(state >> 24), char(state >> 16), char(state >> 8), '\xff'};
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

void PackMgr::addPack(UiPack pack, const std::string& packName) {
    auto keyOf = [&](const std::string& name) {
        auto atlas = pack.atlases.find(name);
        bool ownFile = atlas != pack.atlases.end() && atlas->second.texture.isNull();
        return ownFile ? "assets/pc/" + name + ".atf" : packName + name;
    };
    for (const auto& [key, image] : pack.images)
        packs[key] = {keyOf(image.u),  double(image.x),  double(image.y), double(image.w),
                      double(image.h), double(image.vw), double(image.vh)};
    for (auto& [name, atlas] : pack.atlases) {
        std::string key = keyOf(name);
        wh[key] = {atlas.width, atlas.height};
        auto empty = readATFHead(atlas.texture.view());
        if (!empty) continue;
        wh[key] = {empty->width, empty->height};
        auto texture = std::make_shared<TextureSet>(std::move(*empty), key, TextureSet::Background);
        texture->reloader = std::make_shared<BinTexReLoader>(std::move(atlas.texture));
        texture->update();  // begins to unpack it: the first screen needs it at once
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
    if (dot != skin.npos && skin.find('.', dot + 1) != skin.npos)
        if (const Entry* entry = getAsset(replaceAll(std::string(skin.substr(dot + 1)), ".", "/") + ".png"))
            return entry;
    return getAsset(std::string(skin));
}

PackMgr::Size PackMgr::textureSize(const Entry& entry) { return valueIn(wh, entry.k); }

std::string PackMgr::address(const Entry& entry) { return entry.b ? ServerConfig::res + entry.k : entry.k; }
