#include "launcher/UIAssetLoader.h"

#include "config/ServerConfig.h"
#include "engine/io/UiPack.h"
#include "gamedata/UrlManager.h"
#include "velm/PackMgr.h"
#include "velm/ViewBuilder.h"

namespace {

bool addPack(const std::string& bytes) {
    auto pack = readUiPack(bytes);
    if (!pack) return false;
    PackMgr::addPack(*std::move(pack));
    return true;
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

}  // namespace

UIAssetLoader::UIAssetLoader()
    : FileSequence({{"assets/ui_" + (ServerConfig::isWebMode ? "web" : UrlManager::deviceFolder()) + ".dat", addPack},
                    {"assets/ui_xml.dat", addLayouts},
                    {"assets/unpack/unpack.json", addUnpacked, false}}) {}
