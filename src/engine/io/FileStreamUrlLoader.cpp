#include "engine/io/FileStreamUrlLoader.h"

#include "base/files.h"
#include "base/tasks.h"
#include "base/text.h"
#include "config/AIRUtils.h"
#include "engine/io/Version.h"
#include "platform/Folders.h"
#include "platform/Http.h"

#include <mutex>

namespace {

bool isBelow(const std::string& file, const std::string& folder) {
    return !folder.empty() && file.starts_with(folder + "/");
}

// The path of the file for FileRequest::location. Empty if it lies outside the game's folders.
std::string fileOf(const std::string& location) {
    for (const std::string& folder : {Folders::storage, Folders::package})
        if (isBelow(location, folder)) return safeJoin(folder, location.substr(folder.size() + 1)).value_or("");
    return AIRUtils::appDirResolvePath(location);
}

// The path under which the file of an address is stored on the device. Empty for addresses that aren't assets.
std::string storedFileOf(const std::string& location) {
    std::string path = Version::pathOf(location);
    return path.empty() ? "" : AIRUtils::appStoResolvePath(path.substr(0, path.find('?')));
}

}  // namespace

// The part of the work that runs on another thread.
struct FileStreamUrlLoader::Work : Task {
    void run() override {
        bool hasBytes = isRemote || read();  // those of a remote file have been downloaded before
        if (!hasBytes) return;
        data.ok = true;
        if (obscure) data.bytes = obscure->decode(std::move(data.bytes));
        if (request.onCompFun) data.bytes = request.onCompFun(std::move(data.bytes));
        bool isStored = !storedFile.empty();
        std::string converted = isStored ? data.bytes : "";  // a copy, because the parser may remove the bytes
        if (request.parser) request.parser(data);            // sets `data.ok` to false if the file is damaged
        if (!data.ok) deleteDownload();
        else if (isStored) store(converted);
    }
    void finish() override { finished(this); }

    // Reads the file from the device. Returns false if it doesn't exist or is empty.
    bool read() {
        auto bytes = readFile(file);
        if (bytes && !bytes->empty()) {
            data.bytes = *std::move(bytes);
            return true;
        }
        data.missing = !bytes;
        data.problem = bytes ? "文件体积为0" : "there is no such file";
        if (bytes) deleteDownload();
        return false;
    }
    // Deletes a damaged file if it was downloaded earlier. Otherwise it would always be used instead of the file in the
    // package.
    void deleteDownload() const {
        if (isBelow(file, downloads)) removeTree(file);
    }
    // The lock is needed because two loaders may store the same file, and would write into the same temporary file.
    void store(const std::string& bytes) {
        static std::mutex writing;
        std::lock_guard lock(writing);
        if (!writeFile(storedFile, bytes)) data.problem = "couldn't be kept as " + storedFile;
    }

    FileRequest request;
    bool isRemote = false;
    std::string file;                // the path of a file that is read from the device
    std::string storedFile;          // where the file is stored on the device; empty if it isn't
    std::string downloads;           // the folder of all downloaded files
    std::optional<Obscure> obscure;  // decodes the files of a scrambled package
    FileData data;
    Callback finished;
};

FileStreamUrlLoader::FileStreamUrlLoader() = default;
FileStreamUrlLoader::~FileStreamUrlLoader() = default;

void FileStreamUrlLoader::load(FileRequest request, Callback complete, Callback progress) {
    complete_ = std::move(complete);
    work_ = std::make_unique<Work>();
    work_->finished = then(&FileStreamUrlLoader::finish);
    work_->downloads = AIRUtils::appStoResolvePath();
    if (AIRUtils::opath) work_->obscure = AIRUtils::opath->ob;
    work_->request = std::move(request);
    const std::string& location = work_->request.location;
    work_->isRemote = location.starts_with("http://");
    if (work_->isRemote) {
        if (IsCache) work_->storedFile = storedFileOf(location);
        constexpr int noLimit = 0;
        Http::send({.url = location, .longest = noLimit}, then(&FileStreamUrlLoader::downloaded), progress);
        return;
    }
    work_->file = fileOf(location);
    bool isStored = work_->request.saveAppDir && isBelow(work_->file, Folders::package);
    if (IsCache && isStored) work_->storedFile = storedFileOf(work_->file.substr(Folders::package.size()));
    Task::start(std::move(work_));
}

// Passes the downloaded bytes to another thread, which parses and stores them. If the download has failed, the loader
// is finished at once.
void FileStreamUrlLoader::downloaded(const HttpAnswer& answer) {
    // A web page isn't accepted as a file. It comes from public networks, which answer every request with their own
    // page until the user has logged in.
    bool isWebPage = toLower(answer.body.substr(0, 500)).find("<html") != std::string::npos;
    if (answer.ok() && !answer.body.empty() && !isWebPage) {
        work_->data.bytes = answer.body;
        return Task::start(std::move(work_));
    }
    std::string problem = isWebPage ? "a web page came" : "the answer is empty";
    if (!answer.ok()) problem = answer.error;
    work_->data.problem = problem;
    constexpr int notFound = 404, gone = 410;
    work_->data.missing = answer.status == notFound || answer.status == gone;
    finish(work_.get());
}

void FileStreamUrlLoader::finish(Work* work) {
    data = std::move(work->data);
    Callback complete = complete_;  // a copy, because it may start the next load()
    complete();
}
