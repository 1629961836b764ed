// The layout documents, which stand beside their screens, in one file.
#include "base/files.h"
#include "clone.h"
#include "engine/io/UiPack.h"
#include "Step.h"

#include <filesystem>

namespace {

void make(const std::string& out) {
    LayoutPack documents;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(inSources("src")))
        if (entry.path().extension() == ".xml")
            documents["test/" + entry.path().filename().string()] = readFile(entry.path()).value();
    writeFile(out + "/assets/ui_xml.dat", writeLayoutPack(documents));
}

const Step layouts("layouts", {"src"}, make);

}  // namespace
