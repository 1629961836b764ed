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

// The file that a location means; "" when it is none of the game's.
std::string fileOf(const std::string& location) {
    for (const std::string& folder : {Folders::storage, Folders::package})
        if (isBelow(location, folder)) return safeJoin(folder, location.substr(folder.size() + 1)).value_or("");
    return AIRUtils::appDirResolvePath(location);
}

// Where the file of this address is kept on the device; "" when it has no place there.
std::string placeOf(const std::string& location) {
    std::string path = Version::pathOf(location);
    return path.empty() ? "" : AIRUtils::appStoResolvePath(path.substr(0, path.find('?')));
}

}  // namespace

// All that happens beside the game.
struct FileStreamUrlLoader::Work : Task {
    void run() override {
        if (!isRemote && !read()) return;
        data.ok = true;
        if (ob) data.bytes = ob->decode(std::move(data.bytes));
        if (request.onCompFun) data.bytes = request.onCompFun(std::move(data.bytes));
        std::string ready = place.empty() ? "" : data.bytes;
        if (request.parser) request.parser(data);
        if (!data.ok) dropDownload();
        else if (!place.empty()) keep(ready);
    }
    void finish() override { finished(this); }

    bool read() {
        auto bytes = readFile(file);
        if (bytes && !bytes->empty()) {
            data.bytes = *std::move(bytes);
            return true;
        }
        data.missing = !bytes;
        data.problem = bytes ? "文件体积为0" : "there is no such file";
        if (bytes) dropDownload();
        return false;
    }
    // A bad one would stand before the package's for ever.
    void dropDownload() const {
        if (isBelow(file, downloads)) removeTree(file);
    }
    // Two may bring the same file at once, and both write beside it.
    void keep(const std::string& bytes) {
        static std::mutex writing;
        std::lock_guard lock(writing);
        if (!writeFile(place, bytes)) data.problem = "couldn't be kept as " + place;
    }

    FileRequest request;
    bool isRemote = false;
    std::string file, place, downloads;
    std::optional<Obscure> ob;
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
    if (AIRUtils::opath) work_->ob = AIRUtils::opath->ob;
    bool isRemote = work_->isRemote = request.location.starts_with("http://");
    if (!isRemote) work_->file = fileOf(request.location);
    bool keeps = isRemote || (request.saveAppDir && isBelow(work_->file, Folders::package));
    if (IsCache && keeps)
        work_->place = placeOf(isRemote ? request.location : work_->file.substr(Folders::package.size()));
    work_->request = std::move(request);
    if (isRemote)
        Http::send({.url = work_->request.location, .longest = 0}, then(&FileStreamUrlLoader::downloaded), progress);
    else Task::start(std::move(work_));
}

void FileStreamUrlLoader::downloaded(const HttpAnswer& answer) {
    // A network that wants a login first answers everything itself.
    bool isPage = toLower(answer.body.substr(0, 500)).find("<html") != std::string::npos;
    if (answer.ok() && !answer.body.empty() && !isPage) {
        work_->data.bytes = answer.body;
        return Task::start(std::move(work_));
    }
    work_->data.problem = !answer.ok() ? answer.error : isPage ? "a web page came" : "the answer is empty";
    work_->data.missing = answer.status == 404 || answer.status == 410;
    finish(work_.get());
}

void FileStreamUrlLoader::finish(Work* work) {
    data = std::move(work->data);
    Callback complete = complete_;
    complete();
}
