#include "velm/MassLoaderManager.h"

#include "base/amf.h"
#include "base/compress.h"
#include "base/lists.h"
#include "base/Log.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/FileStreamUrlLoader.h"
#include "velm/App.h"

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

// Files that take turns, the most urgent first.
struct Queue {
    const int& most;  // at once
    std::vector<std::shared_ptr<Load>> loads = {};

    void add(std::shared_ptr<Load> load);
    void beginNext();
};
constexpr int one = 1;
Queue single{one}, mass{MassLoaderManager::maxLoader};

// A file, and all who wait for it.
struct Load : Owner {
    Queue& queue;
    std::string url;
    LoaderManager::Type type;
    int priority;
    std::vector<Callback> waiting;
    std::shared_ptr<FileStreamUrlLoader> file;  // while it runs
    int retries = 0;
    bool rests = false;

    Load(Queue& queue, std::string url, LoaderManager::Type type, int priority, Callback complete)
        : queue(queue), url(std::move(url)), type(type), priority(priority), waiting{std::move(complete)} {}
    void start() override {
        file = make<FileStreamUrlLoader>();
        bool isFirst = !retries;  // the copy on the device may be damaged
        file->load({.location = App::getResPath(url, isFirst)}, then(&Load::come));
    }
    void come();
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
    auto free = most - std::ranges::count_if(loads, [](const auto& load) { return load->file != nullptr; });
    for (size_t i = 0; i < loads.size() && free > 0; ++i)
        if (!loads[i]->file && !loads[i]->rests) loads[i]->start(), --free;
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
    rests = true, priority = lowest;
    doOnce(pause, [this] { rests = false, queue.beginNext(); });
    queue.add(leave());
}

void Load::come() {
    const std::string& bytes = file->data.bytes;
    if (!file->data.ok) {
        Log::warn(url, "loadererror", file->data.problem);
        if (!file->data.missing && ++retries <= mostRetries) return tryLater();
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
    for (const Callback& complete : waiting) complete(content);
    queue.beginNext();
}

// Several files of which only the whole counts.
struct Batch : Owner {
    Callback complete, progress;
    int size = 0, done = 0, waiting = 0;

    void finish(int part) {
        done += part;
        progress(double(done) / size);
        if (--waiting) return;
        Callback all = complete;
        drop(batches, [this](const auto& batch) { return batch.get() == this; });
        all();
    }
    static inline std::vector<std::shared_ptr<Batch>> batches;
};

}  // namespace

void LoaderManager::load(const std::string& url, Type type, Callback complete) {
    single.add(make<Load>(single, url, type, 0, std::move(complete)));
}

void LoaderManager::loadAssets(const std::vector<Item>& items, Callback complete, Callback progress) {
    if (items.empty()) return complete();
    auto batch = make<Batch>();
    Batch::batches.push_back(batch);
    batch->complete = std::move(complete), batch->progress = std::move(progress);
    batch->waiting = static_cast<int>(items.size());
    for (const Item& item : items) batch->size += item.size;
    for (const Item& item : items)
        load(item.url, item.type,
             batch->then([batch = batch.get(), size = int64_t(item.size)] { batch->finish(int(size)); }));
}

void LoaderManager::stopAndClearLoad() { single.loads.clear(), Batch::batches.clear(); }

void MassLoaderManager::load(const std::string& url, LoaderManager::Type type, int priority, Callback complete) {
    for (const auto& known : mass.loads)
        if (known->url == url && known->type == type) return known->waiting.push_back(std::move(complete));
    mass.add(make<Load>(mass, url, type, std::min(priority, lowest), std::move(complete)));
}

void MassLoaderManager::stopAndClearLoad() { mass.loads.clear(); }
