#include "config/AIRUtils.h"

#include "base/files.h"
#include "base/Log.h"
#include "platform/Application.h"
#include "platform/Folders.h"
#include "platform/KeyValueStore.h"

#include <filesystem>

namespace {

// Returns the name of the folder for downloads, which is in Folders::storage. If an older version of the game has
// created one with another name, that folder is still used.
std::string findFolder() {
    for (const std::string& name : listFolder(Folders::storage))
        if (!listFolder(Folders::storage + "/" + name + "/assets").empty()) return name;
    return "cache";
}

// Deletes one file or folder that del.txt lists. Returns false only when it exists and can't be deleted.
bool removeListed(const std::string& folder, std::string_view path) {
    if (path.ends_with('/')) path.remove_suffix(1);
    auto file = safeJoin(folder, path);
    if (!file) Log::warn("del.txt names what it may not delete:", path);
    else if (!std::filesystem::exists(*file)) Log::log("不存在文件:", *file);
    else if (removeTree(*file)) Log::log("版本号不同删除文件", *file);
    else {
        Log::warn("couldn't be deleted:", *file);
        return false;
    }
    return true;
}

// Deletes all downloaded files that the package's del.txt lists. Returns false when one of them couldn't be deleted.
bool removeAllListed(const std::string& folder) {
    std::string list = AIRUtils::readString(Folders::package + "/assets/config/del.txt");
    std::optional<Value> paths = parseJson(list);
    if (!paths && !list.empty()) Log::warn("解析del.txt错误");
    if (!paths) return true;
    bool isComplete = true;
    for (const Value& path : paths->items()) isComplete &= removeListed(folder, path.view());
    for (const auto& field : paths->fields()) isComplete &= removeListed(folder, field.value.view());
    return isComplete;
}

// Deletes outdated downloads once after each update of the game. Otherwise they would be used in place of the newer
// files in the package.
void removeOutdated(const std::string& folder) {
    if (KeyValueStore::get("__cachepath_ver").s("delver") == Application::version) return;
    Log::log("执行删除操作");
    if (!removeAllListed(folder)) return;  // tried again at the next start
    KeyValueStore::set("__cachepath_ver", Value::object({{"delver", Application::version}}));
}

// Returns the path of the folder for downloads. It is stored in a static variable, and only determined again when tests
// change Folders::storage.
std::string cacheFolder() {
    static std::string knownStorage, folder;
    if (knownStorage == Folders::storage) return folder;
    std::string name = KeyValueStore::get("__cachepath").s("cachepath");
    if (!isPlainName(name)) {
        name = findFolder();
        KeyValueStore::set("__cachepath", Value::object({{"cachepath", name}}));
    }
    knownStorage = Folders::storage;
    folder = knownStorage + "/" + name;
    Log::log("cache路径是:", folder);
    removeOutdated(folder);
    return folder;
}

}  // namespace

std::string AIRUtils::appDirResolvePath(const std::string& path) {
    if (isTest) return "";
    return safeJoin(Folders::package, opath ? opath->getPath(path) : path).value_or("");
}

std::string AIRUtils::appStoResolvePath(const std::string& path) {
    if (isTest) return "";
    std::string root = cacheFolder();
    if (isPlainName(domain)) root += "/" + domain;
    if (isPlainName(swf)) root += swf;
    return path.empty() ? root : safeJoin(root, path).value_or("");
}

std::string AIRUtils::appStoOrDirResolvePath(const std::string& path) {
    for (const std::string& file : {appStoResolvePath(path), appDirResolvePath(path)})
        if (fileExists(file)) return file;
    return "";
}

std::string AIRUtils::readString(const std::string& file) {
    std::string bytes = readFile(file).value_or("");
    if (opath) bytes = opath->ob.decode(std::move(bytes));
    return bytes;
}

void AIRUtils::initOpath() {
    ObscurePath scrambled(Application::id);
    bool isScrambled = fileExists(Folders::package + "/" + scrambled.getKeyPath());
    if (!opath && isScrambled) opath = scrambled;
}
