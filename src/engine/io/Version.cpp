/*
 * Swaps an http address for the path of a local file, but only if that file exists and isn't
 * empty.
 */
#include "engine/io/Version.h"

#include "config/AIRUtils.h"

#include <filesystem>

std::string Version::add(const std::string& url) {
    if (!url.starts_with("http://")) return url;
    std::string copy = AIRUtils::appStoOrDirResolvePath(pathOf(url));
    std::error_code error;
    // On failure file_size() returns the largest number, which is above 0, so `error` has to be
    // checked too.
    bool hasContent = !copy.empty() && std::filesystem::file_size(copy, error) > 0 && !error;
    return hasContent ? copy : url;
}

std::string Version::pathOf(const std::string& url) {
    size_t at = url.find("/assets/");
    return at == url.npos ? "" : url.substr(at + 1);
}
