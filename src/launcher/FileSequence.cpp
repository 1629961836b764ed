#include "launcher/FileSequence.h"

#include "base/files.h"
#include "base/Log.h"
#include "base/tasks.h"
#include "config/AIRUtils.h"
#include "config/ServerConfig.h"
#include "launcher/Malert.h"
#include "velm/UI3D.h"

namespace {

constexpr int mostTries = 6;

}  // namespace

void FileSequence::start(Callback complete, Callback progress) {
    complete_ = std::move(complete);
    progress_ = std::move(progress);
    index_ = 0;
    tries_ = 0;
    load();
}

void FileSequence::load() {
    const std::string& path = files_[index_].path;
    bool isDamagedHere = tries_ > 1;  // first what was downloaded, then what came with the game
    std::string local = isDamagedHere ? "" : AIRUtils::appStoOrDirResolvePath(path);
    loader_ = make<FileStreamUrlLoader>();
    loader_->load({local.empty() ? ServerConfig::res + path : local}, then(&FileSequence::loaded),
                  then(&FileSequence::came));
}

void FileSequence::came(size_t bytes, size_t total) {
    double part = total ? static_cast<double>(bytes) / static_cast<double>(total) : 0;
    progress_(static_cast<int>((static_cast<double>(index_) + part) * 100 / static_cast<double>(files_.size())));
}

void FileSequence::loaded() {
    if (!loader_->data.ok) return failed(loader_->data.problem);
    runBeside([read = files_[index_].read, bytes = std::move(loader_->data.bytes)] { return read(bytes); },
              then(&FileSequence::made));
}

void FileSequence::made(const std::shared_ptr<void>& made) {
    const File& file = files_[index_];
    if (made && file.install(made.get())) return next();
    removeTree(AIRUtils::appStoResolvePath(file.path));  // a damaged download hides the good one
    failed("it is damaged");
}

void FileSequence::failed(const std::string& problem) {
    const File& file = files_[index_];
    if (!loader_->data.missing && ++tries_ < mostTries) return load();
    Log::warn(file.path + " can't be used:", problem);
    tries_ = 0;
    if (!file.isNeeded) return next();
    UI3D::main().add<Malert>("游戏资源加载失败，请检查网络后重试。", then(&FileSequence::load));
}

void FileSequence::next() {
    ++index_;
    tries_ = 0;
    came(0, 0);
    if (index_ < files_.size()) return load();
    loader_.reset();
    Callback complete = complete_;
    complete();
}
