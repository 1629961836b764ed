#include "launcher/FileSequence.h"

#include "base/files.h"
#include "base/Log.h"
#include "base/tasks.h"
#include "config/AIRUtils.h"
#include "config/ServerConfig.h"
#include "launcher/Malert.h"
#include "velm/UI3D.h"

namespace {

constexpr int maxTries = 6;

}  // namespace

void FileSequence::start(Callback complete, Callback progress) {
    complete_ = std::move(complete);
    progress_ = std::move(progress);
    index_ = 0;
    tries_ = 0;
    load();
}

// Loads the next file. The first two attempts use the copies on the device: that which was downloaded, and that which
// was installed with the game. If both are damaged, the file is downloaded.
void FileSequence::load() {
    const std::string& path = files_[index_].path;
    bool isDamagedOnDevice = tries_ > 1;
    std::string local = isDamagedOnDevice ? "" : AIRUtils::appStoOrDirResolvePath(path);
    loader_ = make<FileStreamUrlLoader>();
    loader_->load({local.empty() ? ServerConfig::res + path : local}, then(&FileSequence::loaded),
                  then(&FileSequence::showProgress));
}

// `bytes` of the present file have arrived. `total` is its size, or 0 if that isn't known.
void FileSequence::showProgress(size_t bytes, size_t total) {
    double partOfFile = total ? static_cast<double>(bytes) / static_cast<double>(total) : 0;
    double loadedFiles = static_cast<double>(index_) + partOfFile;
    progress_(static_cast<int>(loadedFiles * 100 / static_cast<double>(files_.size())));
}

void FileSequence::loaded() {
    if (!loader_->data.ok) return failed(loader_->data.problem);
    runBeside([read = files_[index_].read, bytes = std::move(loader_->data.bytes)] { return read(bytes); },
              then(&FileSequence::install));
}

void FileSequence::install(const std::shared_ptr<void>& data) {
    const File& file = files_[index_];
    bool isIntact = data && file.install(data.get());
    if (isIntact) return next();
    // Deletes the downloaded copy. Then the next attempt finds the one that was installed with the game.
    removeTree(AIRUtils::appStoResolvePath(file.path));
    failed("it is damaged");
}

// Tries again. After several attempts the player is asked to try again, or the file is left out if it isn't needed.
void FileSequence::failed(const std::string& problem) {
    const File& file = files_[index_];
    if (!loader_->data.missing) {
        ++tries_;
        if (tries_ < maxTries) return load();
    }
    Log::warn(file.path + " can't be used:", problem);
    tries_ = 0;
    if (!file.isNeeded) return next();
    UI3D::main().add<Malert>("游戏资源加载失败，请检查网络后重试。", then(&FileSequence::load));
}

void FileSequence::next() {
    ++index_;
    tries_ = 0;
    showProgress(0, 0);
    if (index_ < files_.size()) return load();
    loader_.reset();
    Callback complete = complete_;  // a copy, because the callback may delete this object
    complete();
}
