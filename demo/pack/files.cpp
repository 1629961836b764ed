// What goes into the package as it is.
#include "base/files.h"
#include "art/Flare.h"
#include "base/text.h"
#include "clone.h"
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

// The art may be used and changed by everyone who names those who made it, and lets others do the same.
std::string credits() {
    std::string text =
        "The pictures, music and sounds of this package come from Flare,\n"
        "copyright Clint Bellanger and contributors, http://flarerpg.org/\n"
        "They were cut, scaled, coloured and put together anew.\n\n"
        "Licence: Creative Commons Attribution-ShareAlike 3.0 or later,\n"
        "https://creativecommons.org/licenses/by-sa/3.0/\n"
        "It also holds for what was made of them, and for pictures of the game that show them.\n\n"
        "The font in assets/font has a licence of its own, which lies beside it.\n";
    for (const char* mod : {"fantasycore", "empyrean_campaign"}) {
        text += '\n';
        std::string names = readFile(Flare::root + '/' + mod + "/cutscenes/credits.txt").value_or("");
        for (std::string_view line : split(names, '\n'))
            if (line.starts_with("text=")) text += std::string(line.substr(5)) + '\n';
    }
    return text;
}

void make(const std::string& out) {
    writeFile(out + "/CREDITS.txt", credits());
    std::string folder = inSources(ours);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) copyFile(entry.path(), out + entry.path().string().substr(folder.size()));
    copyFile(font, out + "/assets/font/wqy-microhei.ttc");
    copyFile(fontLicence, out + "/assets/font/LICENCE");
}

const Step files("files", {ours, "demo/pack/files.cpp", font, fontLicence, Flare::root}, make);

}  // namespace
