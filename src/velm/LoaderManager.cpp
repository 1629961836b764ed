#include "velm/MassLoaderManager.h"

#include "base/amf.h"
#include "base/compress.h"
#include "base/lists.h"
#include "base/Log.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/FileStreamUrlLoader.h"
#include "engine/io/Version.h"

namespace {

constexpr char amfMark = 0x11;
constexpr int mostRetries = 5, pause = 1000;  // milliseconds: a link that was lost may be back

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

// A file, and all who wait for it.
struct Load : Owner {
    std::string url;
    LoaderManager::Type type;
    int priority;
    std::vector<Callback> waiting;
    std::shared_ptr<FileStreamUrlLoader> file;  // once it runs
    int retries = 0;

    Load(std::string url, LoaderManager::Type type, int priority)
        : url(std::move(url)), type(type), priority(priority) {}
    void start() override {
        if (!file) file = make<FileStreamUrlLoader>();
        file->load({.location = Version::add(url)}, then(&Load::come));
    }
    void come();
    template <class T> void give(const T& content);
};
std::vector<std::shared_ptr<Load>> running, queue;  // those that begin at once, and those that take turns

void beginNext() {
    auto free = MassLoaderManager::maxLoader -
                std::ranges::count_if(queue, [](const auto& load) { return load->file != nullptr; });
    for (size_t i = 0; i < queue.size() && free > 0; ++i)
        if (!queue[i]->file) queue[i]->start(), --free;
}

void Load::come() {
    const std::string& bytes = file->data.bytes;
    if (!file->data.ok) {
        Log::warn(url, "loadererror", file->data.problem);
        if (!file->data.missing && ++retries <= mostRetries) return doOnce(pause, &Load::start);
    }
    switch (type) {
        case LoaderManager::BMD: return give(readPicture(bytes));
        case LoaderManager::AMF: return give(readMarked(bytes));
        case LoaderManager::DB: return give(readDB(bytes));
        case LoaderManager::TXT: return give(bytes);
    }
}

template <class T> void Load::give(const T& content) {
    for (auto* loads : {&running, &queue})  // it lives until the frame ends
        drop(*loads, [this](const auto& load) { return load.get() == this; });
    for (const Callback& complete : waiting) complete(content);
    beginNext();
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
    auto load = running.emplace_back(make<Load>(url, type, 0));
    load->waiting.push_back(std::move(complete));
    load->start();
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

void LoaderManager::stopAndClearLoad() { running.clear(), Batch::batches.clear(); }

void MassLoaderManager::load(const std::string& url, LoaderManager::Type type, int priority, Callback complete) {
    auto known = std::ranges::find_if(queue, [&](const auto& load) { return load->url == url && load->type == type; });
    if (known != queue.end()) return (*known)->waiting.push_back(std::move(complete));
    auto behind = std::ranges::upper_bound(queue, priority, {}, [](const auto& load) { return load->priority; });
    (*queue.insert(behind, make<Load>(url, type, priority)))->waiting.push_back(std::move(complete));
    beginNext();
}

void MassLoaderManager::stopAndClearLoad() { queue.clear(); }
