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

constexpr char amfMark = 0x11;  // the first byte of files of the type AMF
constexpr int mostRetries = 5;
constexpr int retryPause = 1000;  // milliseconds, after which a lost connection may be back
constexpr int lowestPriority = 4;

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

// The downloads of LoaderManager or of MassLoaderManager, sorted by their priority.
struct Queue {
    const int& most;  // the number of downloads at once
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

// The callbacks of one request.
struct Request {
    Callback complete, progress, error;
};

// The download of a file, with all requests for it.
struct Load : Owner {
    Queue& queue;
    std::string url;
    LoaderManager::Type type;
    int priority;
    std::vector<Request> requests;
    std::shared_ptr<FileStreamUrlLoader> file;  // null while the download hasn't started
    int retries = 0;
    bool isPaused = false;                      // it has failed, and is repeated after a pause
    int64_t loadedBytes = 0, checkedBytes = 0;  // those loaded by now, and those at the last checkSpeed()

    Load(Queue& queue, std::string url, LoaderManager::Type type, int priority, Request first)
        : queue(queue), url(std::move(url)), type(type), priority(priority), requests{std::move(first)} {}
    void start() override {
        constexpr int checkInterval = 5000;
        file = make<FileStreamUrlLoader>();
        loadedBytes = checkedBytes = 0;
        if (ResLoader::minBytePre5Second > 0) doLoop(checkInterval, &Load::checkSpeed);
        // The first attempt may load the copy of the file on the device. Later attempts don't use this copy, because it
        // may be damaged.
        bool usesCopy = retries == 0;
        file->load({.location = App::getResPath(url, usesCopy)}, then(&Load::finished), then(&Load::progressed));
    }
    bool isRunning() const { return file != nullptr; }
    void finished();
    void reportError();
    void progressed(int64_t bytes, int64_t all);
    void checkSpeed();
    void tryLater();
    std::shared_ptr<Load> leaveQueue();
    template <class T> void complete(const T& content);
};

void Queue::add(std::shared_ptr<Load> load) {
    auto behind =
        std::ranges::upper_bound(loads, load->priority, {}, [](const auto& other) { return other->priority; });
    loads.insert(behind, std::move(load));
    beginNext();
}

// Starts as many downloads as are allowed at once.
void Queue::beginNext() {
    if (loads.empty()) return complete.send("loader");
    auto running = std::ranges::count_if(loads, [](const auto& load) { return load->isRunning(); });
    auto allowed = most - running;
    for (size_t i = 0; i < loads.size() && allowed > 0; ++i) {
        if (loads[i]->isRunning() || loads[i]->isPaused) continue;
        loads[i]->start();
        --allowed;
    }
}

// Removes the download from its queue. The object is deleted at the end of the frame, so it can still be used.
std::shared_ptr<Load> Load::leaveQueue() {
    auto self = std::ranges::find(queue.loads, this, &std::shared_ptr<Load>::get);
    std::shared_ptr<Load> keptAlive = *self;
    queue.loads.erase(self);
    return keptAlive;
}

// Repeats the download after a pause. It moves to the end of the queue, so that it doesn't hold up the others.
void Load::tryLater() {
    file.reset();
    isPaused = true;
    priority = lowestPriority;
    doOnce(retryPause, [this] {
        isPaused = false;
        queue.beginNext();
    });
    queue.add(leaveQueue());
}

void Load::progressed(int64_t bytes, int64_t all) {
    loadedBytes = bytes;
    if (all <= 0) return;
    auto current = requests;  // a copy, because a callback may add a request
    for (const Request& request : current) request.progress(double(bytes) / double(all));
}

// Cancels a download that is slower than ResLoader::minBytePre5Second. It then counts as failed.
void Load::checkSpeed() {
    bool isFastEnough = loadedBytes - checkedBytes >= ResLoader::minBytePre5Second;
    checkedBytes = loadedBytes;
    if (isFastEnough) return;
    file->data.problem = "it is too slow";
    finished();
}

// The download has ended, or has failed. A failed one is repeated, unless the server doesn't have the file.
void Load::finished() {
    clearTimer(&Load::checkSpeed);
    const FileData& data = file->data;
    if (!data.ok) {
        Log::warn(url, "loadererror", data.problem);
        if (!data.missing) ++retries;
        bool mayRetry = !data.missing && retries <= mostRetries;
        if (mayRetry) return tryLater();
        reportError();
    }
    // After an error there is no content. The requests are completed all the same, with an empty value, because their
    // owners wait for that.
    const std::string& bytes = data.bytes;
    switch (type) {
        case LoaderManager::BMD: return complete(readPicture(bytes));
        case LoaderManager::AMF: return complete(readMarked(bytes));
        case LoaderManager::DB: return complete(readDB(bytes));
        case LoaderManager::TXT: return complete(bytes);
    }
}

void Load::reportError() {
    auto current = requests;  // a copy, because a callback may add a request
    for (const Request& request : current) request.error(url);
}

template <class T> void Load::complete(const T& content) {
    leaveQueue();
    for (const Request& request : requests) request.complete(content);
    queue.beginNext();
}

// Completes the request if ResLoader already has the file. Returns false when it has to be downloaded.
bool completeFromMemory(const std::string& url, LoaderManager::Type type, const Request& request) {
    if (auto* decoded = ResLoader::getResLoaded(url)) {
        std::visit([&](const auto& content) { request.complete(content); }, *decoded);
        return true;
    }
    auto* undecodedPicture = type == LoaderManager::BMD ? ResLoader::getbytesLoaded(url) : nullptr;
    if (!undecodedPicture) return false;
    request.complete(readPicture(*undecodedPicture));
    return true;
}

// The files of one call of loadAssets().
struct Batch : Owner {
    Queue& queue;
    Callback complete, progress;
    int size = 0, done = 0;  // the sum of the items' sizes, and of those that are finished
    int waiting = 0;         // the number of unfinished files

    Batch(Queue& queue, Callback complete, Callback progress)
        : queue(queue), complete(std::move(complete)), progress(std::move(progress)) {}
    void finish(int itemSize) {
        done += itemSize;
        progress(double(done) / size);
        --waiting;
        if (waiting > 0) return;
        Callback allComplete = complete;  // a copy, because the next line deletes this batch
        drop(queue.batches, [this](const auto& batch) { return batch.get() == this; });
        allComplete();
    }
};

// Creates a batch for the items, and calls `load` with each item and the callback that reports it as finished.
template <class F> void loadAll(Queue& queue, const std::vector<LoaderManager::Item>& items, Callback complete,
                                Callback progress, F load) {
    if (items.empty()) return complete();
    auto batch = make<Batch>(queue, std::move(complete), std::move(progress));
    queue.batches.push_back(batch);
    batch->waiting = static_cast<int>(items.size());
    for (const auto& item : items) batch->size += item.size;
    for (const auto& item : items) {
        auto finished = [batch = batch.get(), size = int64_t(item.size)] { batch->finish(int(size)); };
        load(item, batch->then(finished));
    }
}

}  // namespace

void LoaderManager::load(const std::string& url, Type type, Callback complete, Callback progress, Callback error) {
    Request request{std::move(complete), std::move(progress), std::move(error)};
    if (completeFromMemory(url, type, request)) return;
    single.add(make<Load>(single, url, type, 0, std::move(request)));
}

void LoaderManager::loadAssets(const std::vector<Item>& items, Callback complete, Callback progress) {
    loadAll(single, items, std::move(complete), std::move(progress),
            [](const Item& item, Callback done) { load(item.url, item.type, std::move(done)); });
}

std::string LoaderManager::writeAMF(const Value& value) { return amfMark + writeAmf(value); }

void LoaderManager::stopAndClearLoad() { single.clear(); }

void LoaderManager::tryToCloseLoad(const std::string& url) {
    auto current =
        std::ranges::find_if(single.loads, [&](const auto& load) { return load->isRunning() && load->url == url; });
    if (current == single.loads.end()) return;
    Log::warn("Try to close load:", url);
    single.loads.erase(current);
    single.beginNext();
}

void MassLoaderManager::load(const std::string& url, LoaderManager::Type type, int priority, Callback complete,
                             Callback progress, Callback error) {
    Request request{std::move(complete), std::move(progress), std::move(error)};
    if (completeFromMemory(url, type, request)) return;
    for (const auto& load : mass.loads) {
        bool isSameFile = load->url == url && load->type == type;
        if (isSameFile) return load->requests.push_back(std::move(request));
    }
    mass.add(make<Load>(mass, url, type, std::min(priority, lowestPriority), std::move(request)));
}

void MassLoaderManager::loadAssets(const std::vector<LoaderManager::Item>& items, Callback complete,
                                   Callback progress) {
    loadAll(mass, items, std::move(complete), std::move(progress), [](const LoaderManager::Item& item, Callback done) {
        load(item.url, item.type, item.priority, std::move(done));
    });
}

void MassLoaderManager::stopAndClearLoad() { mass.clear(); }
