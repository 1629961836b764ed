#include "engine/io/IO.h"

#include "base/clock.h"
#include "base/lists.h"
#include "base/Log.h"
#include "base/maps.h"
#include "base/report.h"
#include "engine/core/Engine3D.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/ATF.h"
#include "engine/io/ReadObj.h"
#include "engine/io/Version.h"

#include <limits>

namespace {

constexpr double afterLostLine = 10000;  // after a lost connection; a file that doesn't exist isn't asked for again

void keepResult(FileData& data, bool ok, const char* problem) {
    std::string().swap(data.bytes);
    data.ok = ok;
    if (!ok && data.problem.empty()) data.problem = problem;
}

void parseObject(FileData& data) {
    data.object = readOBJ(data.bytes);
    keepResult(data, !data.object.isNull(), "not an object file");
}

void parseAtf(FileData& data) {
    auto pixels = readATF(data.bytes);
    if (pixels) data.pixels = *std::move(pixels);
    keepResult(data, pixels.has_value(), "not a texture that we draw");
}

void parsePicture(FileData& data) {
    auto pixels = decodePicture(data.bytes, data.problem);
    if (pixels) data.pixels = *std::move(pixels);
    keepResult(data, pixels.has_value(), "not a picture");
}

struct FileForm {
    OnCompFuns::Step onCompFun;
    void (*parser)(FileData&);
};
constexpr FileForm fileForms[] = {{nullptr, nullptr},
                                  {OnCompFuns::inflateNotOBJ, parseObject},
                                  {OnCompFuns::doAtf, parseAtf},
                                  {nullptr, parsePicture}};

}  // namespace

struct IO::AssetLoader {
    // Gives each who waits what came, or the empty value of its kind.
    void calbak(const FileData& data, const std::shared_ptr<TextureSet>& texture) const {
        for (const Callback& done : calbaks) answer(kind, key, done, data, texture);
    }
    static void answer(Kind kind, const std::string& key, const Callback& done, const FileData& data,
                       const std::shared_ptr<TextureSet>& texture) {
        guarded(key, [&] {
            if (kind == Bin) done(key, data.bytes);
            else if (kind == Object) done(key, data.object);
            else done(key, texture);
        });
    }
    void failReloads() const {
        for (const auto& waiting : reloads)
            if (auto texture = waiting.lock()) texture->failed();
    }

    Kind kind;
    std::string key, location;  // as it was asked for, and where it is: looked up when its turn comes
    int index;
    bool saveAppDir;
    bool isCache = false;
    std::vector<Callback> calbaks = {};
    std::vector<std::weak_ptr<TextureSet>> reloads = {};  // textures that were swept, and are drawn again
    std::shared_ptr<FileStreamUrlLoader> file = {};       // while it runs
};

struct IO::URLTexReLoader : TexReLoader {
    URLTexReLoader(Kind kind, std::string key, int index) : kind(kind), key(std::move(key)), index(index) {}
    void reload(TextureSet& texture) override {
        current->enqueue(kind, key, index, false).reloads.push_back(texture.weak_from_this());
    }

    Kind kind;
    std::string key;
    int index;
};

IO::IO() { Engine3D::io = current = this; }

IO::~IO() { Engine3D::io = current = nullptr; }

void IO::loadTexture(const Request& request, Callback done) {
    this->request(request.key.ends_with(".atf") ? Atf : Bmd, request.key, done, request.loadIndex, request.saveAppDir);
}

void IO::request(Kind kind, const std::string& key, const Callback& done, int index, bool saveAppDir, bool isCache) {
    if (auto* kept = findIn(kept_, {kind, key})) return AssetLoader::answer(kind, key, done, *kept, nullptr);
    auto error = errors_.find(key);
    bool refused = key.empty() || (error != errors_.end() && CacheTimer::time < error->second);
    std::shared_ptr<TextureSet> known = kind >= Atf ? texture(key) : nullptr;
    if (known || refused) AssetLoader::answer(kind, key, done, {}, known);
    else {
        AssetLoader& loader = enqueue(kind, key, index, saveAppDir);
        loader.isCache |= isCache;
        loader.calbaks.push_back(done);
    }
}

void IO::pushByte(const std::string& key, std::string bytes) {
    disposeAsset(key);
    cache.root[key] = std::move(bytes);
}

IO::AssetLoader& IO::enqueue(Kind kind, const std::string& key, int index, bool saveAppDir) {
    for (const auto& loader : loads_)
        if (loader->kind == kind && loader->key == key) return *loader;
    auto behind = std::ranges::upper_bound(loads_, index, {}, [](const auto& loader) { return loader->index; });
    return **loads_.insert(behind, std::make_shared<AssetLoader>(kind, key, std::string(), index, saveAppDir));
}

// A slow line holds up nothing that is on the device.
void IO::update() {
    int running[2] = {};
    auto count = [&](const AssetLoader& loader) -> int& { return running[loader.location.starts_with("http")]; };
    for (const auto& loader : loads_) count(*loader) += loader->file != nullptr;
    for (size_t i = 0; i < loads_.size() && running[0] < maxLoading; ++i) {
        AssetLoader& next = *loads_[i];
        if (next.file) continue;
        if (next.location.empty()) next.location = Version::add(next.key);
        if (count(next) < maxLoading) {
            ++count(next);
            start(next);
        }
    }
}

void IO::start(AssetLoader& loader) {
    const FileForm& form = fileForms[loader.kind];
    loader.file = make<FileStreamUrlLoader>();
    if (auto* known = findIn(cache.root, loader.key)) {
        FileData& data = loader.file->data;
        data.bytes = form.onCompFun ? form.onCompFun(*known) : *known;
        data.ok = true;
        if (form.parser) form.parser(data);
        return finish(&loader);
    }
    loader.file->load({loader.location, form.onCompFun, form.parser, loader.saveAppDir},
                      then([this, loader = &loader] { finish(loader); }));
}

void IO::finish(AssetLoader* finished) {
    auto at = std::ranges::find(loads_, finished, &std::shared_ptr<AssetLoader>::get);
    std::shared_ptr<AssetLoader> loader = *at;
    loads_.erase(at);
    FileData data = std::move(loader->file->data);
    if (!data.problem.empty()) Log::warn(loader->key, "loadererror", data.problem);
    if (data.ok) errors_.erase(loader->key);
    else
        errors_[loader->key] =
            data.missing ? std::numeric_limits<double>::infinity() : CacheTimer::time + afterLostLine;
    std::shared_ptr<TextureSet> texture;
    if (data.ok && loader->kind >= Atf) texture = makeTexture(*loader, std::move(data.pixels));
    else loader->failReloads();
    if (data.ok && loader->isCache) kept_[{loader->kind, loader->key}] = data;
    loader->calbak(data, texture);
}

// One texture serves all who ask for the key, also when it was swept and comes back.
std::shared_ptr<TextureSet> IO::makeTexture(AssetLoader& loader, Pixels pixels) {
    std::shared_ptr<TextureSet> made = texture(loader.key);
    for (const auto& waiting : loader.reloads) {
        auto texture = waiting.lock();
        if (!texture) continue;
        texture->restore(pixels);
        if (!made) made = texture;
    }
    if (!made) {
        auto use = loader.kind == Atf ? TextureSet::Background : TextureSet::Common;
        made = std::make_shared<TextureSet>(std::move(pixels), loader.key, use);
        made->reloader = std::make_shared<URLTexReLoader>(loader.kind, loader.key, loader.index);
    }
    made->usedTime = CacheTimer::time;
    pool_.try_emplace(loader.key, made, false);
    return made;
}

void IO::pushTexture(const std::string& key, std::shared_ptr<TextureSet> texture) {
    pool_[key] = {std::move(texture), true};
}

std::shared_ptr<TextureSet> IO::texture(const std::string& key) const { return valueIn(pool_, key).texture; }

void IO::disposeAsset(const std::string& key) {
    pool_.erase(key);
    errors_.erase(key);
    std::erase_if(kept_, [&](const auto& entry) { return entry.first.second == key; });
    for (const auto& loader : loads_)
        if (loader->key == key) loader->failReloads();
    drop(loads_, [&](const auto& loader) { return loader->key == key; });
}

void IO::sweep(double idle) {
    std::erase_if(pool_, [&](const auto& entry) {
        const auto& [texture, pushed] = entry.second;
        return !pushed && texture.use_count() == 1 && CacheTimer::time - texture->usedTime > idle;
    });
}
