// What goes into the package as it is.
#include "base/files.h"
#include "Step.h"

#include <filesystem>

namespace {

constexpr const char* ours = "demo/pack/files";
constexpr const char* font = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
constexpr const char* fontLicence = "/usr/share/doc/fonts-wqy-microhei/copyright";

void copyFile(const std::string& from, const std::string& to) {
    auto bytes = readFile(from);
    if (!bytes || !writeFile(to, *bytes)) throw std::runtime_error("can't copy " + from);
}

void make(const std::string& out) {
    std::string folder = SOURCE_DIR "/" + std::string(ours);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) copyFile(entry.path(), out + entry.path().string().substr(folder.size()));
    copyFile(font, out + "/assets/font/wqy-microhei.ttc");
    copyFile(fontLicence, out + "/assets/font/LICENCE");
}

const Step files("files", {ours, "demo/pack/files.cpp", font, fontLicence}, make);

}  // namespace
