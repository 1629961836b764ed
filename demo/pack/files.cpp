// Copies files into the package that need no changes, and writes the credits for the art.
#include "base/files.h"
#include "art/Flare.h"
#include "base/text.h"
#include "clone.h"
#include "Step.h"

#include <filesystem>

namespace {

constexpr const char* filesOfProject = "demo/pack/files";
constexpr const char* font = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
constexpr const char* fontLicence = "/usr/share/doc/fonts-wqy-microhei/copyright";

void copyFile(const std::string& from, const std::string& to) {
    auto bytes = readFile(from);
    if (!bytes || !writeFile(to, *bytes)) throw std::runtime_error("can't copy " + from);
}

// The text of CREDITS.txt. The licence of the art allows everyone to use and change it, on the condition that its
// authors are named and that the result has the same licence.
std::string credits() {
    std::string text =
        "The pictures, music and sounds of this package come from Flare,\n"
        "copyright Clint Bellanger and contributors, http://flarerpg.org/\n"
        "They were cut, scaled, coloured and put together anew.\n\n"
        "Licence: Creative Commons Attribution-ShareAlike 3.0 or later,\n"
        "https://creativecommons.org/licenses/by-sa/3.0/\n"
        "It also holds for what was made of them, and for pictures of the game that show them.\n\n"
        "The font in assets/font has a licence of its own, which lies beside it.\n";
    constexpr std::string_view credit = "text=";
    for (const char* folder : {"fantasycore", "empyrean_campaign"}) {
        text += '\n';
        std::string scene = readFile(Flare::root + '/' + folder + "/cutscenes/credits.txt").value_or("");
        for (std::string_view line : split(scene, '\n'))
            if (line.starts_with(credit)) text += std::string(line.substr(credit.size())) + '\n';
    }
    return text;
}

void make(const std::string& out) {
    writeFile(out + "/CREDITS.txt", credits());
    std::string folder = inSources(filesOfProject);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) copyFile(entry.path(), out + entry.path().string().substr(folder.size()));
    copyFile(font, out + "/assets/font/wqy-microhei.ttc");
    copyFile(fontLicence, out + "/assets/font/LICENCE");
}

const Step files("files", {filesOfProject, "demo/pack/files.cpp", font, fontLicence, Flare::root}, make);

}  // namespace
