#include "Step.h"

#include "base/files.h"
#include "base/text.h"

#include <atomic>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <mutex>
#include <thread>

namespace {

std::vector<Step>& steps() {
    static std::vector<Step> all;
    return all;
}

// Changes when a file does, comes or goes.
std::string fingerprint(const Step& step) {
    using namespace std::filesystem;
    std::vector<std::string> files;
    auto add = [&](const path& file) {
        auto time = last_write_time(file).time_since_epoch().count();
        files.push_back(file.string() + ' ' + std::to_string(file_size(file)) + ' ' + std::to_string(time));
    };
    for (const std::string& source : step.sources) {
        path whole = path(SOURCE_DIR) / source;
        if (is_regular_file(whole)) add(whole);
        else
            for (const auto& entry : recursive_directory_iterator(whole))
                if (entry.is_regular_file()) add(entry);
    }
    std::sort(files.begin(), files.end());
    size_t hash = 0;
    for (const std::string& file : files) hash = hash * 31 + std::hash<std::string>()(file);
    return std::to_string(hash);
}

// An old program would make old files and mark them as new.
bool isUpToDate() {
    using namespace std::filesystem;
    auto built = last_write_time("/proc/self/exe");
    for (const auto& entry : recursive_directory_iterator(SOURCE_DIR "/demo/pack"))
        if ((entry.path().extension() == ".cpp" || entry.path().extension() == ".h") && entry.last_write_time() > built)
            return false;
    return true;
}

std::vector<std::string> filesBelow(const std::string& folder) {
    std::vector<std::string> files;
    if (std::filesystem::is_directory(folder))
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file()) files.push_back(entry.path().string().substr(folder.size()));
    std::sort(files.begin(), files.end());
    return files;
}

// Takes the place of what the step made before, also of files that it doesn't make any more.
std::string moveInto(const std::string& out, const std::string& made, std::string_view oldFiles) {
    std::vector<std::string> files = filesBelow(made);
    std::string list;
    for (const std::string& file : files) {
        std::filesystem::create_directories(std::filesystem::path(out + file).parent_path());
        std::filesystem::rename(made + file, out + file);
        list += file + '\n';
    }
    for (std::string_view file : split(oldFiles, '\n'))
        if (!file.empty() && !std::binary_search(files.begin(), files.end(), file)) removeTree(out + std::string(file));
    return list;
}

// The mark of a step holds the fingerprint of its sources and the files that it made.
bool makeStep(const Step& step, const std::string& out) {
    std::string mark = out + "/.made/" + step.name, sources = fingerprint(step) + '\n';
    std::string before = readFile(mark).value_or("\n");
    if (before.starts_with(sources)) return true;
    auto start = std::chrono::steady_clock::now();
    std::string made = mark + ".new";
    removeTree(made);
    step.make(made);
    std::string files = moveInto(out, made, std::string_view(before).substr(before.find('\n') + 1));
    removeTree(made);
    std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    std::printf("%-10s %5.1f s\n", step.name.c_str(), time.count());
    return writeFile(mark, sources + files);
}

}  // namespace

Step::Step(std::string name, std::vector<std::string> sources, Make make)
    : name(std::move(name)), sources(std::move(sources)), make(make) {
    steps().push_back(*this);
}

bool Step::makeAll(const std::string& out) {
    if (!isUpToDate()) {
        std::fprintf(stderr, "demo-pack is older than its sources: build it first\n");
        return false;
    }
    std::atomic<bool> isWhole = true;
    eachTogether(steps(), [&](const Step& step) {
        try {
            if (!makeStep(step, out)) throw std::runtime_error("can't write to " + out);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "demo-pack: %s: %s\n", step.name.c_str(), error.what());
            isWhole = false;
        }
    });
    return isWhole;
}

void together(size_t count, const std::function<void(size_t)>& f) {
    std::atomic<size_t> next = 0;
    std::exception_ptr failure;
    std::mutex mutex;
    auto work = [&] {
        try {
            for (size_t i; (i = next++) < count;) f(i);
        } catch (...) {
            next = count;
            std::lock_guard lock(mutex);
            failure = std::current_exception();
        }
    };
    std::vector<std::jthread> threads;
    for (size_t i = 1; i < std::min<size_t>(count, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back(work);
    work();
    threads.clear();
    if (failure) std::rethrow_exception(failure);
}
