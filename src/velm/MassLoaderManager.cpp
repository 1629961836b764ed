/*
 * Downloads files through LoaderManager, several at once, and passes each result to everyone who
 * asked for it. load() queues a request by priority, beginNext() moves requests from the queues to
 * the running downloads, and came() hands out the content and fills the free place.
 */
#include "velm/MassLoaderManager.h"

#include "base/lists.h"
#include "base/owner.h"
#include "base/value.h"

#include <deque>

struct Pixels;

namespace {

struct Request : Owner {
    std::string url;
    LoaderManager::Type type;
    std::vector<Callback> waiting;

    Request(std::string url, LoaderManager::Type type) : url(std::move(url)), type(type) {}
    void begin() {
        // Content must be the type that LoaderManager passes for this kind of file; AMF and DB
        // both give a Value.
        if (type == LoaderManager::BMD) load<std::shared_ptr<Pixels>>();
        else if (type == LoaderManager::TXT) load<std::string>();
        else load<Value>();
    }
    template <class Content> void load() {
        LoaderManager::load(url, type, then([this](const Content& content) { came(content); }));
    }
    template <class Content> void came(const Content& content);
};

std::deque<std::shared_ptr<Request>> queues[MassLoaderManager::lowest + 1];
std::vector<std::shared_ptr<Request>> downloads;

void beginNext() {
    // With maxLoader 5 and three downloads running, two more start, from queue 0 first.
    for (auto& queue : queues)
        while (!queue.empty() && static_cast<int>(downloads.size()) < MassLoaderManager::maxLoader) {
            downloads.push_back(queue.front());
            queue.pop_front();
            // The copy keeps the request alive if a file in memory completes at once and came()
            // drops it.
            std::shared_ptr<Request>(downloads.back())->begin();
        }
}

template <class Content> void Request::came(const Content& content) {
    // Dropped first, so a callback asking for this address again doesn't change the list being
    // looped over.
    drop(downloads, [this](const auto& request) { return request.get() == this; });  // it lives until the frame ends
    for (const Callback& complete : waiting) complete(content);
    beginNext();
}

Request* find(const std::string& url) {
    auto isWanted = [&](const auto& request) { return request->url == url; };
    if (auto at = std::ranges::find_if(downloads, isWanted); at != downloads.end()) return at->get();
    for (auto& queue : queues)
        if (auto at = std::ranges::find_if(queue, isWanted); at != queue.end()) return at->get();
    return nullptr;
}

}  // namespace

void MassLoaderManager::load(const std::string& url, LoaderManager::Type type, int priority, Callback complete) {
    if (Request* known = find(url)) return known->waiting.push_back(std::move(complete));
    auto request = make<Request>(url, type);
    request->waiting.push_back(std::move(complete));
    // Priority -3 goes to queue 0.
    queues[std::clamp(priority, 0, lowest)].push_back(std::move(request));
    beginNext();
}

void MassLoaderManager::stopAndClearLoad() {
    for (auto& queue : queues) queue.clear();
    downloads.clear();
}
