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

// The number of pictures that may be drawn at the same time without filling the free memory.
unsigned picturesThatFitIntoMemory() {
    constexpr size_t kilobytesPerPicture = 500'000;
    std::ifstream memory("/proc/meminfo");  // lines such as "MemAvailable:   16282880 kB"
    std::string name;
    size_t kilobytes = 0;
    while (memory >> name >> kilobytes) {
        if (name == "MemAvailable:") return static_cast<unsigned>(kilobytes / kilobytesPerPicture);
        memory.ignore(std::numeric_limits<std::streamsize>::max(), '\n');
    }
    return 1;
}

// Limits how many threads work at the same time, over all steps: to the number of processors, and to what fits into the
// memory. A thread takes a processor before it works, and gives it back afterwards.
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
    unsigned free_ = std::max(1u, std::min(std::thread::hardware_concurrency(), picturesThatFitIntoMemory()));
} processors;
thread_local bool holdsProcessor = false;

// All steps of the program. Each one is added by its constructor, before main() begins.
std::vector<Step>& steps() {
    static std::vector<Step> registered;
    return registered;
}

// The rows of a table of the demo world, reduced to the fields that a step asks for.
Value readRows(const Step::Rows& wanted) {
    static const World world(inSources());
    Value rows = Value::object();
    for (const Value::Field& row : world.tables[wanted.table].fields()) {
        Value reduced = Value::object();
        for (const std::string& field : wanted.fields)
            if (!row.value[field].isNull()) reduced.set(field, row.value[field]);
        rows.set(row.name(), reduced);
    }
    return rows;
}

// A line for the fingerprint that changes when the file does. Files of the project count by their content, so that a
// built package can be copied to another clone. Other files, such as the installed art, count by their time.
std::string stateOf(const std::filesystem::path& file, bool isInProject) {
    if (isInProject) return file.lexically_relative(inSources()).string() + ' ' + readFile(file.string()).value_or("");
    auto changed = last_write_time(file).time_since_epoch().count();
    return file.string() + ' ' + std::to_string(changed);
}

// A hash of all that a step reads. It changes when a source is changed, added or removed.
std::string fingerprint(const Step& step) {
    using namespace std::filesystem;
    std::vector<std::string> states;
    for (const std::string& source : step.sources) {
        const bool isInProject = path(source).is_relative();
        path fullPath = path(inSources()) / source;
        if (is_regular_file(fullPath)) {
            states.push_back(stateOf(fullPath, isInProject));
            continue;
        }
        for (const auto& entry : recursive_directory_iterator(fullPath))
            if (entry.is_regular_file()) states.push_back(stateOf(entry, isInProject));
    }
    if (!step.rows.table.empty()) states.push_back(writeAmf(readRows(step.rows)));
    std::sort(states.begin(), states.end());
    size_t hash = 0;
    for (const std::string& state : states) hash = hash * 31 + std::hash<std::string>()(state);
    return std::to_string(hash);
}

// Whether this program was built after the last change of its sources. An outdated program would write outdated files,
// and record them as made from the new sources.
bool isUpToDate() {
    using namespace std::filesystem;
    auto built = last_write_time("/proc/self/exe");
    for (const auto& entry : recursive_directory_iterator(inSources("demo/pack"))) {
        bool isCode = entry.path().extension() == ".cpp" || entry.path().extension() == ".h";
        if (isCode && entry.last_write_time() > built) return false;
    }
    return true;
}

// The paths of all files in the folder and its subfolders, relative to the folder. Each begins with a slash.
std::vector<std::string> filesBelow(const std::string& folder) {
    std::vector<std::string> files;
    if (std::filesystem::is_directory(folder))
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file()) files.push_back(entry.path().string().substr(folder.size()));
    std::sort(files.begin(), files.end());
    return files;
}

// The record of a finished step. Its first line is the fingerprint of the sources, the others are the files that the
// step made.
std::string recordPath(const std::string& step, const std::string& out) { return out + "/.made/" + step; }

std::vector<std::string> filesInRecord(std::string_view record) {
    std::vector<std::string> files;
    std::string_view afterFirstLine = record.substr(std::min(record.find('\n'), record.size()));
    for (std::string_view file : split(afterFirstLine, '\n'))
        if (!file.empty()) files.emplace_back(file);
    return files;
}

// Moves all files of the folder `made` into `out`. Returns their names, one in each line.
std::string moveInto(const std::string& out, const std::string& made) {
    std::string names;
    for (const std::string& file : filesBelow(made)) {
        std::filesystem::create_directories(std::filesystem::path(out + file).parent_path());
        std::filesystem::rename(made + file, out + file);
        names += file + '\n';
    }
    return names;
}

// Whether the step was made from the same sources, and all files that it made still exist.
bool isFinished(const std::string& record, const std::string& sources, const std::string& out) {
    if (!record.starts_with(sources)) return false;
    auto files = filesInRecord(record);
    return std::all_of(files.begin(), files.end(), [&](const std::string& file) { return fileExists(out + file); });
}

// Makes one part of the package, unless it is up to date. The step writes into a temporary folder, so that a failed
// step leaves the old files as they are.
void makeStep(const Step& step, const std::string& out) {
    std::string record = recordPath(step.name, out), sources = fingerprint(step) + '\n';
    if (isFinished(readFile(record).value_or(""), sources, out)) return;
    auto start = std::chrono::steady_clock::now();
    std::string temporary = record + ".new";
    removeTree(temporary);
    step.make(temporary);
    std::string files = moveInto(out, temporary);
    removeTree(temporary);
    std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    std::printf("%-10s %5.1f s\n", step.name.c_str(), time.count());
    if (!writeFile(record, sources + files)) throw std::runtime_error("can't write to " + out);
}

// The files of all steps, as their records list them.
std::set<std::string> filesOfAllSteps(const std::string& out) {
    std::set<std::string> files;
    for (const std::string& step : listFolder(out + "/.made")) {
        std::string record = readFile(recordPath(step, out)).value_or("");
        for (std::string& file : filesInRecord(record)) files.insert(std::move(file));
    }
    return files;
}

// Makes all steps at the same time. Returns false when a step failed. Several steps may fail with the same error, which
// is printed only once.
bool makeSteps(const std::string& out) {
    std::mutex mutex;
    std::set<std::string> errors;
    std::vector<std::jthread> threads;
    for (const Step& step : steps())
        threads.emplace_back([&] {
            try {
                makeStep(step, out);
            } catch (const std::exception& error) {
                std::lock_guard lock(mutex);
                bool isNew = errors.insert(error.what()).second;
                if (isNew) std::fprintf(stderr, "demo-pack: %s: %s\n", step.name.c_str(), error.what());
            }
        });
    threads.clear();  // waits for all of them
    return errors.empty();
}

// Removes the records of steps that the program no longer has.
void removeOldRecords(const std::string& out) {
    for (const std::string& name : listFolder(out + "/.made"))
        if (std::ranges::none_of(steps(), [&](const Step& step) { return step.name == name; }))
            removeTree(recordPath(name, out));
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
      make([make, wanted = this->rows](const std::string& out) { make(out, readRows(wanted)); }) {
    steps().push_back(*this);
}

// Refuses to work when the program is older than its sources, because it would make outdated files.
bool Step::makeAll(const std::string& out) {
    if (!isUpToDate()) {
        std::fprintf(stderr, "demo-pack is older than its sources: build it first\n");
        return false;
    }
    std::set<std::string> filesBefore = filesOfAllSteps(out);
    bool isSuccess = makeSteps(out);
    removeOldRecords(out);
    // Removes files that no step makes any more. This has to wait until all steps are finished, because a file may now
    // be made by another step than before.
    std::set<std::string> filesNow = filesOfAllSteps(out);
    for (const std::string& file : filesBefore)
        if (!filesNow.contains(file)) removeTree(out + file);
    return isSuccess;
}

// Each thread takes the next index until none is left. An exception in f() ends the work, and is thrown again at the
// end.
void runInParallel(size_t count, const std::function<void(size_t)>& f) {
    std::atomic<size_t> next = 0;
    std::exception_ptr failure;
    std::mutex mutex;
    auto work = [&] {
        const bool isNested = holdsProcessor;  // f() itself may call runInParallel(): the thread keeps its processor
        holdsProcessor = true;
        while (next < count) {
            if (!isNested) processors.take();
            try {
                size_t i = next++;
                if (i < count) f(i);
            } catch (...) {
                next = count;
                std::lock_guard lock(mutex);
                failure = std::current_exception();
            }
            if (!isNested) processors.give();
        }
        holdsProcessor = isNested;
    };
    std::vector<std::jthread> threads;
    for (size_t i = 1; i < std::min<size_t>(count, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back(work);
    work();
    // While a nested call waits for its threads, they may need the processor that this thread holds.
    if (holdsProcessor) processors.give();
    threads.clear();
    if (holdsProcessor) processors.take();
    if (failure) std::rethrow_exception(failure);
}
