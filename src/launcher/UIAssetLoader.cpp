/*
 * Lists the interface's files for the base class, each with its reader and the function that
 * receives the result. In web mode the picture pack is "assets/ui_web.dat", otherwise its name
 * contains the device folder.
 */
#include "launcher/UIAssetLoader.h"

#include "config/ServerConfig.h"
#include "engine/io/UiPack.h"
#include "gamedata/UrlManager.h"
#include "velm/PackMgr.h"
#include "velm/ViewBuilder.h"

namespace {

void addPack(UiPack pack) { PackMgr::addPack(std::move(pack)); }

// Uses the device folder in web mode too, unlike the pack's name.
void addUnpacked(const UnpackList& images) { PackMgr::addUnPack(images, UrlManager::deviceFolder()); }

}  // namespace

UIAssetLoader::UIAssetLoader()
    : FileSequence({file<readUiPack, addPack>("assets/ui_" +
                                              (ServerConfig::isWebMode ? "web" : UrlManager::deviceFolder()) + ".dat"),
                    file<readLayoutPack, Layouts::xmlMap>("assets/ui_xml.dat"),
                    file<readUnpackList, addUnpacked>("assets/unpack/unpack.json", false)}) {}
