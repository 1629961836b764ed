#include "velm/MassLoaderManager.h"

#include "base/amf.h"
#include "base/compress.h"
#include "base/lists.h"
#include "base/Log.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/FileStreamUrlLoader.h"
#include "velm/App.h"
#include "velm/ResLoader.h"

namespace {

constexpr char amfMark = 0x11;
constexpr int mostRetries = 5, pause = 1000;  // milliseconds: a link that was lost may be back
constexpr int lowest = 4;                     // of the priorities

std::shared_ptr<Pixels> readPicture(const std::string& bytes) {
    std::string problem;
    auto pixels = decodePicture(bytes, problem);
    return pixels ? std::make_shared<Pixels>(*std::move(pixels)) : nullptr;
}

Value readDB(const std::string& bytes) {
    auto plain = inflate(bytes, Deflate::Zlib);
    return plain ? readAmf(*plain).value_or(Value()) : Value();
}

Value readMarked(std::string_view bytes) {
    return bytes.starts_with(amfMark) ? readAmf(bytes.substr(1)).value_or(Value()) : Value();
}

struct Load;
struct Batch;

// Files that take turns, the most urgent first.
struct Queue {
    const int& most;  // at once
    Listeners& complete;
    std::vector<std::shared_ptr<Load>> loads = {};
    std::vector<std::shared_ptr<Batch>> batches = {};

    void add(std::shared_ptr<Load> load);
    void beginNext();
    void clear() {
        loads.clear();
        batches.clear();
    }
};
constexpr int one = 1;
Queue single{one, LoaderManager::complete}, mass{MassLoaderManager::maxLoader, MassLoaderManager::complete};

struct Waiting {
    Callback complete, progress, error;
};

// A file, and all who wait for it.
struct Load : Owner {
    Queue& queue;
    std::string url;
    LoaderManager::Type type;
    int priority;
    std::vector<Waiting> waiting;
    std::shared_ptr<FileStreamUrlLoader> file;  // while it runs
    int retries = 0;
    bool rests = false;
    int64_t came = 0, watched = 0;  // bytes: now, and when it was looked at last

    Load(Queue& queue, std::string url, LoaderManager::Type type, int priority, Waiting first)
        : queue(queue), url(std::move(url)), type(type), priority(priority), waiting{std::move(first)} {}
    void start() override {
        constexpr int often = 5000;
        file = make<FileStreamUrlLoader>();
        came = watched = 0;
        if (ResLoader::minBytePre5Second > 0) doLoop(often, &Load::watch);
        bool isFirst = !retries;  // the copy on the device may be damaged
        file->load({.location = App::getResPath(url, isFirst)}, then(&Load::come), then(&Load::proceed));
    }
    void come();
    void proceed(int64_t bytes, int64_t all);
    void watch();
    void tryLater();
    std::shared_ptr<Load> leave();
    template <class T> void give(const T& content);
};

void Queue::add(std::shared_ptr<Load> load) {
    auto behind =
        std::ranges::upper_bound(loads, load->priority, {}, [](const auto& other) { return other->priority; });
    loads.insert(behind, std::move(load));
    beginNext();
}

void Queue::beginNext() {
    if (loads.empty()) return complete.send("loader");
    auto free = most - std::ranges::count_if(loads, [](const auto& load) { return load->file != nullptr; });
    for (size_t i = 0; i < loads.size() && free > 0; ++i)
        if (!loads[i]->file && !loads[i]->rests) {
            loads[i]->start();
            --free;
        }
}

// It lives until the frame ends.
std::shared_ptr<Load> Load::leave() {
    auto self = std::ranges::find(queue.loads, this, &std::shared_ptr<Load>::get);
    std::shared_ptr<Load> kept = *self;
    queue.loads.erase(self);
    return kept;
}

// Behind all others, which one bad file mustn't hold up.
void Load::tryLater() {
    file.reset();
    rests = true;
    priority = lowest;
    doOnce(pause, [this] {
        rests = false;
        queue.beginNext();
    });
    queue.add(leave());
}

void Load::proceed(int64_t bytes, int64_t all) {
    came = bytes;
    if (all > 0)
        for (const Waiting& one : std::vector(waiting)) one.progress(double(bytes) / double(all));
}

void Load::watch() {
    bool isQuick = came - watched >= ResLoader::minBytePre5Second;
    watched = came;
    if (isQuick) return;
    file->data.problem = "it is too slow";
    come();
}

void Load::come() {
    clearTimer(&Load::watch);
    const std::string& bytes = file->data.bytes;
    if (!file->data.ok) {
        Log::warn(url, "loadererror", file->data.problem);
        if (!file->data.missing && ++retries <= mostRetries) return tryLater();
        for (const Waiting& one : std::vector(waiting)) one.error(url);
    }
    switch (type) {
        case LoaderManager::BMD: return give(readPicture(bytes));
        case LoaderManager::AMF: return give(readMarked(bytes));
        case LoaderManager::DB: return give(readDB(bytes));
        case LoaderManager::TXT: return give(bytes);
    }
}

template <class T> void Load::give(const T& content) {
    leave();
    for (const Waiting& one : waiting) one.complete(content);
    queue.beginNext();
}

// True when there was no need to load it.
bool isThere(const std::string& url, LoaderManager::Type type, const Waiting& waiting) {
    if (auto* known = ResLoader::getResLoaded(url)) {
        std::visit([&](const auto& content) { waiting.complete(content); }, *known);
        return true;
    }
    auto* bytes = type == LoaderManager::BMD ? ResLoader::getbytesLoaded(url) : nullptr;
    if (bytes) waiting.complete(readPicture(*bytes));
    return bytes;
}

// Several files of which only the whole counts.
struct Batch : Owner {
    Queue& queue;
    Callback complete, progress;
    int size = 0, done = 0, waiting = 0;

    Batch(Queue& queue, Callback complete, Callback progress)
        : queue(queue), complete(std::move(complete)), progress(std::move(progress)) {}
    void finish(int part) {
        done += part;
        progress(double(done) / size);
        if (--waiting) return;
        Callback all = complete;
        drop(queue.batches, [this](const auto& batch) { return batch.get() == this; });
        all();
    }
};

template <class F> void loadAll(Queue& queue, const std::vector<LoaderManager::Item>& items, Callback complete,
                                Callback progress, F load) {
    if (items.empty()) return complete();
    auto batch = make<Batch>(queue, std::move(complete), std::move(progress));
    queue.batches.push_back(batch);
    batch->waiting = static_cast<int>(items.size());
    for (const auto& item : items) batch->size += item.size;
    for (const auto& item : items)
        load(item, batch->then([batch = batch.get(), size = int64_t(item.size)] { batch->finish(int(size)); }));
}

}  // namespace

void LoaderManager::load(const std::string& url, Type type, Callback complete, Callback progress, Callback error) {
    Waiting waiting{std::move(complete), std::move(progress), std::move(error)};
    if (!isThere(url, type, waiting)) single.add(make<Load>(single, url, type, 0, std::move(waiting)));
}

void LoaderManager::loadAssets(const std::vector<Item>& items, Callback complete, Callback progress) {
    loadAll(single, items, std::move(complete), std::move(progress),
            [](const Item& item, Callback done) { load(item.url, item.type, std::move(done)); });
}

std::string LoaderManager::writeAMF(const Value& value) { return amfMark + writeAmf(value); }

void LoaderManager::stopAndClearLoad() { single.clear(); }

void LoaderManager::tryToCloseLoad(const std::string& url) {
    auto running = std::ranges::find_if(single.loads, [&](const auto& load) { return load->file && load->url == url; });
    if (running == single.loads.end()) return;
    Log::warn("Try to close load:", url);
    single.loads.erase(running);
    single.beginNext();
}

void MassLoaderManager::load(const std::string& url, LoaderManager::Type type, int priority, Callback complete,
                             Callback progress, Callback error) {
    Waiting waiting{std::move(complete), std::move(progress), std::move(error)};
    if (isThere(url, type, waiting)) return;
    for (const auto& known : mass.loads)
        if (known->url == url && known->type == type) return known->waiting.push_back(std::move(waiting));
    mass.add(make<Load>(mass, url, type, std::min(priority, lowest), std::move(waiting)));
}

void MassLoaderManager::loadAssets(const std::vector<LoaderManager::Item>& items, Callback complete,
                                   Callback progress) {
    loadAll(mass, items, std::move(complete), std::move(progress), [](const LoaderManager::Item& item, Callback done) {
        load(item.url, item.type, item.priority, std::move(done));
    });
}

void MassLoaderManager::stopAndClearLoad() { mass.clear(); }
