#include "gamedata/UrlManager.h"

#include "config/Config.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "engine/core/OS.h"
#include "engine/io/Version.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "script/Offer.h"

#include <array>

namespace {

// By action code: standing, walking, running and so on, then the same on a mount and in more frames.
constexpr std::array<const char*, 21> actionlable = {"idle",  "walk",   "run", "die",    "hit",     "fight",  "attack",
                                                     "magic", "chong",  "chu", "attack", "vertigo", "idle_m", "walk_m",
                                                     "run_m", "idle_r", "",    "run_t",  "idle_r",  "",       "run_r"};

const OfferAs actions("AnmationdataManger.actionlable",
                      Told{[] { return std::vector<std::string>(actionlable.begin(), actionlable.end()); }});

bool isDesktop() { return MobileConfig::config["weiduan"].truthy(); }
std::string packFolder() { return OS::isIphone ? "etc2" : isDesktop() ? "pc" : "android"; }

}  // namespace

void UrlManager::init() {
    resURL = ServerConfig::res + "assets/";
    iconURL = ServerConfig::icon + "assets/icon/";
    imgURL = resURL + getPackName("img") + "/";
    soundURL = resURL + "sound/";
    playerURL = ServerConfig::player + "assets/";
    mapURL = ServerConfig::map + "assets/" + mapDir() + "/";
    modalURL = iconURL + getPackName("chengjiu") + "/";
    Config::resPath = resURL;
}

std::string UrlManager::mapDir() {
    return OS::isIphone ? "map_ios_hd" : isDesktop() && !OS::isAndroid ? "map_pc_hd" : "map_android_hd";
}

std::string UrlManager::deviceFolder() { return OS::isIphone ? "ios" : isDesktop() ? "pc" : "android"; }

std::string UrlManager::getPackName(const std::string& name) { return name + "/" + packFolder(); }

std::string UrlManager::icon(const std::string& pack, const std::string& name) {
    return iconURL + getPackName(pack) + "/" + name + ".atf";
}

std::string UrlManager::sound(const std::string& name) { return Version::add(soundURL + name + ".mp3"); }

std::string UrlManager::getItemicon(const std::string& catename, int32_t cid) {
    return icon(ItemConst::isType(cid, ItemConst::SKILL) ? "skill" : "icon", catename);
}

std::string UrlManager::getDescHeadImg(const std::string& name) {
    return imgURL + "renwu/" + AnCategory::getjid(table("robot")[name], name) + ".jpg";
}

std::string UrlManager::getBianqiangimg(int index) {
    return imgURL + "bianqiang/bianqiang_0" + std::to_string(index) + ".atf";
}

std::string UrlManager::getCompPng(const std::string& name, bool jpg) {
    return resURL + Config::pngPathName + "/comp/" + name + (jpg ? ".jpg" : ".png");
}

std::string UrlManager::getNpcBiaoti(const std::string& cid) {
    return resURL + Config::pngPathName + "/comp/biaoti/" + cid + ".jpg";
}

std::string UrlManager::getMaxmapurl(int scene) {
    int32_t shown = table("scene")[scene].i("loopTo");
    return mapURL + packFolder() + "/s" + std::to_string(shown ? shown : scene) + "_s.atf";
}

std::string UrlManager::getURL(const std::string& category, const std::string& name, int action,
                               const std::string& ext) {
    if (action < 0) return playerURL + category + "/" + name + "." + ext;
    const char* label = static_cast<size_t>(action) < actionlable.size() ? actionlable[action] : "";
    return (category == "player" ? playerURL : iconURL) + category + "/" + deviceFolder() + "/" + name + "/" + label +
           "." + ext;
}
