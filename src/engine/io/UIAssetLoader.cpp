/*
 * Loads a fixed list of files one after another, and installs each before the next is requested.
 * load() requests the file at `index_`, and loaded() either moves on or shows a message whose
 * callback loads the same file again. The completion callback runs only after the last file is
 * installed.
 */
#include "engine/io/UIAssetLoader.h"

#include "app/ServerConfig.h"
#include "base/files.h"
#include "base/Log.h"
#include "engine/io/AIRUtils.h"
#include "engine/io/FileStreamUrlLoader.h"
#include "engine/io/UiPack.h"
#include "engine/io/UrlManager.h"
#include "engine/launcher/Malert.h"
#include "velm/PackMgr.h"
#include "velm/UI3D.h"
#include "velm/ViewBuilder.h"

namespace {

bool addPack(const std::string& bytes) {
    auto pack = readUiPack(bytes);
    if (pack) PackMgr::addPack(*pack);
    return pack.has_value();
}

bool addLayouts(const std::string& bytes) {
    auto layouts = readLayoutPack(bytes);
    if (layouts) Layouts::xmlMap(*std::move(layouts));
    return layouts.has_value();
}

bool addUnpacked(const std::string& text) {
    auto images = readUnpackList(text);
    if (images) PackMgr::addUnPack(*images, UrlManager::deviceFolder());
    return images.has_value();
}

std::string packFile() {
    return "assets/ui_" + (ServerConfig::isWebMode ? "web" : UrlManager::deviceFolder()) + ".dat";
}

struct File {
    std::string (*path)();
    bool (*install)(const std::string& bytes);
};
constexpr File files[] = {{packFile, addPack},
                          {[] { return std::string("assets/ui_xml.dat"); }, addLayouts},
                          {[] { return std::string("assets/unpack/unpack.json"); }, addUnpacked}};

}  // namespace

void UIAssetLoader::start(Callback complete, Callback progress) {
    complete_ = std::move(complete), progress_ = std::move(progress);
    index_ = 0;
    load();
}

void UIAssetLoader::load() {
    std::string path = files[index_].path(), local = AIRUtils::appStoOrDirResolvePath(path);
    file_ = make<FileStreamUrlLoader>();
    // An empty local path means that the file is requested from the server address instead.
    file_->load({local.empty() ? ServerConfig::res + path : local}, then(&UIAssetLoader::loaded), progress_);
}

void UIAssetLoader::loaded() {
    const File& file = files[index_];
    // The bytes reach install() only after a successful load; content that can't be parsed counts
    // as a failure too.
    if (!file_->data.ok || !file.install(file_->data.bytes)) {
        std::string path = file.path();
        Log::warn(path + " can't be used:", file_->data.problem);
        removeTree(AIRUtils::appStoResolvePath(path));  // a damaged download hides the good one
        // `index_` stays as it is, so a retry repeats only this file, and the files before it
        // aren't installed twice.
        UI3D::main().add<Malert>("游戏资源加载失败，请检查网络后重试。", then(&UIAssetLoader::load));
        return;
    }
    if (++index_ < std::size(files)) return load();
    file_.reset();
    // The callback may destroy this loader or call start() again, which replaces `complete_`, so a
    // copy is called.
    Callback complete = complete_;
    complete();
}
