#include "Step.h"

#include "base/amf.h"
#include "base/files.h"
#include "base/text.h"
#include "clone.h"
#include "data/World.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <limits>
#include <mutex>
#include <set>
#include <thread>

namespace {

// How many things may be drawn at a time: large pictures fill the memory.
unsigned roomInMemory() {
    constexpr size_t each = 500'000;  // kilobytes
    std::ifstream about("/proc/meminfo");
    std::string name;
    for (size_t size = 0; about >> name >> size; about.ignore(std::numeric_limits<std::streamsize>::max(), '\n'))
        if (name == "MemAvailable:") return static_cast<unsigned>(size / each);
    return 1;
}

// All steps together draw on as many things at a time as there are processors, and as the memory has room for.
class Processors {
public:
    void take() {
        std::unique_lock lock(mutex_);
        given_.wait(lock, [this] { return free_ > 0; });
        --free_;
    }
    void give() {
        {
            std::lock_guard lock(mutex_);
            ++free_;
        }
        given_.notify_one();
    }

private:
    std::mutex mutex_;
    std::condition_variable given_;
    unsigned free_ = std::max(1u, std::min(std::thread::hardware_concurrency(), roomInMemory()));
} processors;
thread_local bool isWorking = false;

std::vector<Step>& steps() {
    static std::vector<Step> all;
    return all;
}

Value read(const Step::Rows& wanted) {
    static const World world(inSources());
    Value rows = Value::object();
    for (const Value::Field& row : world.tables[wanted.table].fields()) {
        Value seen = Value::object();
        for (const std::string& field : wanted.fields)
            if (!row.value[field].isNull()) seen.set(field, row.value[field]);
        rows.set(row.name(), seen);
    }
    return rows;
}

// Changes when a file does, comes or goes. Files of the project count by what they hold, so that a package can be
// copied from one clone to another.
std::string fingerprint(const Step& step) {
    using namespace std::filesystem;
    std::vector<std::string> files;
    for (const std::string& source : step.sources) {
        const bool isOurs = path(source).is_relative();
        auto add = [&](const path& file) {
            std::string state = isOurs ? readFile(file.string()).value_or("")
                                       : std::to_string(last_write_time(file).time_since_epoch().count());
            files.push_back((isOurs ? file.lexically_relative(inSources()) : file).string() + ' ' + state);
        };
        path whole = path(inSources()) / source;
        if (is_regular_file(whole)) add(whole);
        else
            for (const auto& entry : recursive_directory_iterator(whole))
                if (entry.is_regular_file()) add(entry);
    }
    if (!step.rows.table.empty()) files.push_back(writeAmf(read(step.rows)));
    std::sort(files.begin(), files.end());
    size_t hash = 0;
    for (const std::string& file : files) hash = hash * 31 + std::hash<std::string>()(file);
    return std::to_string(hash);
}

// An old program would make old files and mark them as new.
bool isUpToDate() {
    using namespace std::filesystem;
    auto built = last_write_time("/proc/self/exe");
    for (const auto& entry : recursive_directory_iterator(inSources("demo/pack")))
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

std::string markOf(const std::string& step, const std::string& out) { return out + "/.made/" + step; }

// What a step made, as its mark lists it below the fingerprint of its sources.
std::vector<std::string> madeFiles(std::string_view mark) {
    std::vector<std::string> files;
    for (std::string_view file : split(mark.substr(std::min(mark.find('\n'), mark.size())), '\n'))
        if (!file.empty()) files.emplace_back(file);
    return files;
}

std::string moveInto(const std::string& out, const std::string& made) {
    std::string list;
    for (const std::string& file : filesBelow(made)) {
        std::filesystem::create_directories(std::filesystem::path(out + file).parent_path());
        std::filesystem::rename(made + file, out + file);
        list += file + '\n';
    }
    return list;
}

bool isMade(const std::string& mark, const std::string& sources, const std::string& out) {
    if (!mark.starts_with(sources)) return false;
    auto files = madeFiles(mark);
    return std::all_of(files.begin(), files.end(), [&](const std::string& file) { return fileExists(out + file); });
}

void makeStep(const Step& step, const std::string& out) {
    std::string mark = markOf(step.name, out), sources = fingerprint(step) + '\n';
    if (isMade(readFile(mark).value_or(""), sources, out)) return;
    auto start = std::chrono::steady_clock::now();
    std::string made = mark + ".new";
    removeTree(made);
    step.make(made);
    std::string files = moveInto(out, made);
    removeTree(made);
    std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    std::printf("%-10s %5.1f s\n", step.name.c_str(), time.count());
    if (!writeFile(mark, sources + files)) throw std::runtime_error("can't write to " + out);
}

// All that is listed in the marks.
std::set<std::string> filesOfAll(const std::string& out) {
    std::set<std::string> all;
    for (const std::string& name : listFolder(out + "/.made"))
        for (std::string& file : madeFiles(readFile(markOf(name, out)).value_or(""))) all.insert(std::move(file));
    return all;
}

}  // namespace

Step::Step(std::string name, std::vector<std::string> sources, Make make)
    : name(std::move(name)), sources(std::move(sources)), make(std::move(make)) {
    steps().push_back(*this);
}

Step::Step(std::string name, std::vector<std::string> sources, Rows rows,
           void (*make)(const std::string& out, const Value& rows))
    : name(std::move(name)),
      sources(std::move(sources)),
      rows(std::move(rows)),
      make([make, wanted = this->rows](const std::string& out) { make(out, read(wanted)); }) {
    steps().push_back(*this);
}

bool Step::makeAll(const std::string& out) {
    if (!isUpToDate()) {
        std::fprintf(stderr, "demo-pack is older than its sources: build it first\n");
        return false;
    }
    std::set<std::string> before = filesOfAll(out);
    std::mutex telling;
    std::set<std::string> mistakes;  // several steps may find the same one
    std::vector<std::jthread> all;
    for (const Step& step : steps())
        all.emplace_back([&] {
            try {
                makeStep(step, out);
            } catch (const std::exception& error) {
                std::lock_guard lock(telling);
                if (mistakes.insert(error.what()).second)
                    std::fprintf(stderr, "demo-pack: %s: %s\n", step.name.c_str(), error.what());
            }
        });
    all.clear();
    for (const std::string& name : listFolder(out + "/.made"))
        if (std::ranges::none_of(steps(), [&](const Step& step) { return step.name == name; }))
            removeTree(markOf(name, out));
    // At the end, because a file may have gone over from one step to another.
    std::set<std::string> now = filesOfAll(out);
    for (const std::string& file : before)
        if (!now.contains(file)) removeTree(out + file);
    return mistakes.empty();
}

void together(size_t count, const std::function<void(size_t)>& f) {
    std::atomic<size_t> next = 0;
    std::exception_ptr failure;
    std::mutex mutex;
    auto work = [&] {
        const bool hasProcessor = std::exchange(isWorking, true);  // when it is a part of other work
        while (next < count) {
            if (!hasProcessor) processors.take();
            try {
                if (size_t i = next++; i < count) f(i);
            } catch (...) {
                next = count;
                std::lock_guard lock(mutex);
                failure = std::current_exception();
            }
            if (!hasProcessor) processors.give();
        }
        isWorking = hasProcessor;
    };
    std::vector<std::jthread> threads;
    for (size_t i = 1; i < std::min<size_t>(count, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back(work);
    work();
    if (isWorking) processors.give();  // those that it waits for may need it
    threads.clear();
    if (isWorking) processors.take();
    if (failure) std::rethrow_exception(failure);
}
