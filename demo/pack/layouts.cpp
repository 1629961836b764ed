// Packs all layouts of the interface (the .xml files in src) into one file. The English names of parts (attribute `as`)
// are removed, because only the generated headers need them.
#include "base/files.h"
#include "clone.h"
#include "engine/io/UiPack.h"
#include "Step.h"

#include <filesystem>
#include <regex>

namespace {

void make(const std::string& out) {
    static const std::regex englishName(" as=\"[^\"]*\"");
    LayoutPack documents;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(inSources("src")))
        if (entry.path().extension() == ".xml")
            documents["test/" + entry.path().filename().string()] =
                std::regex_replace(readFile(entry.path()).value(), englishName, "");
    writeFile(out + "/assets/ui_xml.dat", writeLayoutPack(documents));
}

const Step layouts("layouts", {"src"}, make);

}  // namespace
