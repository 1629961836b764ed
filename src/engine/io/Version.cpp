#include "engine/io/Version.h"

#include "config/AIRUtils.h"

#include <filesystem>

std::string Version::add(const std::string& url) {
    if (!url.starts_with("http://")) return url;
    std::string file = AIRUtils::appStoOrDirResolvePath(pathOf(url));
    std::error_code error;
    return !file.empty() && std::filesystem::file_size(file, error) > 0 && !error ? file : url;
}

std::string Version::pathOf(const std::string& url) {
    size_t at = url.find("/assets/");
    return at == url.npos ? "" : url.substr(at + 1);
}
