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

// Milliseconds until a file is tried again after a failure. Files that don't exist are never tried again.
constexpr double retryDelay = 10000;

// Ends each parser: frees the bytes, and says whether they could be parsed.
void finishParsing(FileData& data, bool ok, const char* problem) {
    std::string().swap(data.bytes);
    data.ok = ok;
    if (!ok && data.problem.empty()) data.problem = problem;
}

void parseObject(FileData& data) {
    data.object = readOBJ(data.bytes);
    finishParsing(data, !data.object.isNull(), "not an object file");
}

void parseAtf(FileData& data) {
    auto pixels = readATF(data.bytes);
    if (pixels) data.pixels = *std::move(pixels);
    finishParsing(data, pixels.has_value(), "not a texture that we draw");
}

void parsePicture(FileData& data) {
    auto pixels = decodePicture(data.bytes, data.problem);
    if (pixels) data.pixels = *std::move(pixels);
    finishParsing(data, pixels.has_value(), "not a picture");
}

// How the files of each IO::Kind are converted and parsed.
struct FileForm {
    OnCompFuns::Step onCompFun;
    void (*parser)(FileData&);
};
constexpr FileForm fileForms[] = {{nullptr, nullptr},
                                  {OnCompFuns::inflateNotOBJ, parseObject},
                                  {OnCompFuns::doAtf, parseAtf},
                                  {nullptr, parsePicture}};

}  // namespace

// A file that is being loaded or waits for that, with everything that waits for it.
struct IO::AssetLoader {
    // Calls the callbacks of all requests. `data` and `texture` are empty if the file couldn't be loaded.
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
    // Tells the textures that wait for their pixels that these can't be loaded.
    void failReloads() const {
        for (const auto& waiting : reloads)
            if (auto texture = waiting.lock()) texture->failed();
    }

    Kind kind;
    std::string key;
    std::string location;  // the file on the device or its address; looked up only when loading begins
    int index;
    bool saveAppDir;
    bool isCache = false;
    std::vector<Callback> calbaks = {};
    std::vector<std::weak_ptr<TextureSet>> reloads = {};  // textures whose pixels were freed and are needed again
    std::shared_ptr<FileStreamUrlLoader> file = {};       // null as long as loading hasn't begun
};

// Loads the pixels of a texture from its file again.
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
    const FileData* kept = findIn(kept_, {kind, key});
    if (kept) return AssetLoader::answer(kind, key, done, *kept, nullptr);
    std::shared_ptr<TextureSet> loaded = isTexture(kind) ? texture(key) : nullptr;
    if (loaded) return AssetLoader::answer(kind, key, done, {}, loaded);
    auto error = errors_.find(key);
    bool hasJustFailed = error != errors_.end() && CacheTimer::time < error->second;
    if (key.empty() || hasJustFailed) return AssetLoader::answer(kind, key, done, {}, nullptr);
    AssetLoader& loader = enqueue(kind, key, index, saveAppDir);
    loader.isCache |= isCache;
    loader.calbaks.push_back(done);
}

void IO::pushByte(const std::string& key, std::string bytes) {
    disposeAsset(key);
    cache.root[key] = std::move(bytes);
}

// Returns the loader of this file, and adds it to the queue if the file isn't being loaded yet.
IO::AssetLoader& IO::enqueue(Kind kind, const std::string& key, int index, bool saveAppDir) {
    for (const auto& loader : loads_)
        if (loader->kind == kind && loader->key == key) return *loader;
    auto place = std::ranges::upper_bound(loads_, index, {}, [](const auto& loader) { return loader->index; });
    auto added = loads_.insert(place, std::make_shared<AssetLoader>(kind, key, std::string(), index, saveAppDir));
    return **added;
}

// Files on the device and files on the network are counted separately, so that a slow network doesn't hold up files
// that are on the device.
void IO::update() {
    int fromDevice = 0, fromNetwork = 0;  // how many files are being loaded
    // Returns the one of these two counts to which the loader belongs.
    auto countOf = [&](const AssetLoader& loader) -> int& {
        return loader.location.starts_with("http") ? fromNetwork : fromDevice;
    };
    for (const auto& loader : loads_)
        if (loader->file) ++countOf(*loader);
    for (size_t i = 0; i < loads_.size() && fromDevice < maxLoading; ++i) {
        AssetLoader& next = *loads_[i];
        bool hasBegun = next.file != nullptr;
        if (hasBegun) continue;
        if (next.location.empty()) next.location = Version::add(next.key);
        int& count = countOf(next);
        if (count >= maxLoading) continue;
        ++count;
        start(next);
    }
}

// Begins to load a file. It is finished at once if its content is in `cache`.
void IO::start(AssetLoader& loader) {
    const FileForm& form = fileForms[loader.kind];
    loader.file = make<FileStreamUrlLoader>();
    const std::string* bytes = findIn(cache.root, loader.key);
    if (bytes) {
        FileData& data = loader.file->data;
        data.bytes = form.onCompFun ? form.onCompFun(*bytes) : *bytes;
        data.ok = true;
        if (form.parser) form.parser(data);
        return finish(&loader);
    }
    FileRequest request{.location = loader.location,
                        .onCompFun = form.onCompFun,
                        .parser = form.parser,
                        .saveAppDir = loader.saveAppDir};
    loader.file->load(std::move(request), then([this, loader = &loader] { finish(loader); }));
}

// Removes the loader from the queue, and passes the loaded file to everything that waits for it.
void IO::finish(AssetLoader* finished) {
    auto position = std::ranges::find(loads_, finished, &std::shared_ptr<AssetLoader>::get);
    std::shared_ptr<AssetLoader> loader = *position;
    loads_.erase(position);
    FileData data = std::move(loader->file->data);
    if (!data.problem.empty()) Log::warn(loader->key, "loadererror", data.problem);
    std::shared_ptr<TextureSet> texture;
    if (data.ok) {
        errors_.erase(loader->key);
        if (isTexture(loader->kind)) texture = makeTexture(*loader, std::move(data.pixels));
        if (loader->isCache) kept_[{loader->kind, loader->key}] = data;
    } else {
        constexpr double never = std::numeric_limits<double>::infinity();
        errors_[loader->key] = data.missing ? never : CacheTimer::time + retryDelay;
        loader->failReloads();
    }
    loader->calbak(data, texture);
}

// Returns the texture for the loaded pixels. A texture is made only if none exists for this key. Existing textures that
// wait for their pixels get them.
std::shared_ptr<TextureSet> IO::makeTexture(AssetLoader& loader, Pixels pixels) {
    std::shared_ptr<TextureSet> shared = texture(loader.key);
    for (const auto& weak : loader.reloads) {
        auto waiting = weak.lock();
        if (!waiting) continue;
        waiting->restore(pixels);
        if (!shared) shared = waiting;
    }
    if (!shared) {
        auto use = loader.kind == Atf ? TextureSet::Background : TextureSet::Common;
        shared = std::make_shared<TextureSet>(std::move(pixels), loader.key, use);
        shared->reloader = std::make_shared<URLTexReLoader>(loader.kind, loader.key, loader.index);
    }
    shared->usedTime = CacheTimer::time;
    pool_.try_emplace(loader.key, shared, false);
    return shared;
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
        bool isUsed = texture.use_count() > 1;  // 1 is the pool itself
        return !pushed && !isUsed && CacheTimer::time - texture->usedTime > idle;
    });
}
