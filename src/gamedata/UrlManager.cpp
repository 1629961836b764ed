/*
 * Builds the addresses of game resources by joining strings; nothing is loaded here. init()
 * derives the base addresses from ServerConfig, and the other functions append a folder, a name
 * and an extension to them. The bases are empty until init() has run, so it has to come first. The
 * folder for the device is chosen again on each call.
 */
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

// The names of the files for each action. The index is the number of the action: first those on foot, then those on a
// mount.
constexpr std::array<const char*, 21> actionlable = {"idle",  "walk",   "run", "die",    "hit",     "fight",  "attack",
                                                     "magic", "chong",  "chu", "attack", "vertigo", "idle_m", "walk_m",
                                                     "run_m", "idle_r", "",    "run_t",  "idle_r",  "",       "run_r"};

const OfferAs actions("AnmationdataManger.actionlable",
                      Told{[] { return std::vector<std::string>(actionlable.begin(), actionlable.end()); }});

bool isDesktop() { return MobileConfig::config["weiduan"].truthy(); }
// The folder for textures in the format of this device.
std::string packFolder() {
    if (OS::isIphone) return "etc2";
    return isDesktop() ? "pc" : "android";
}

}  // namespace

// The order matters: `imgURL` and `soundURL` are built from `resURL`, and `modalURL` from
// `iconURL`. After a change of the configuration, all of them have to be built again.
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
    if (OS::isIphone) return "map_ios_hd";
    // The flag alone isn't enough here: with it set, an Android device still gets the Android
    // maps.
    return isDesktop() && !OS::isAndroid ? "map_pc_hd" : "map_android_hd";
}

std::string UrlManager::deviceFolder() {
    if (OS::isIphone) return "ios";
    return isDesktop() ? "pc" : "android";
}

// An empty name gives "/android", for example, and getOtherDat() relies on this leading slash.
std::string UrlManager::getPackName(const std::string& name) { return name + "/" + packFolder(); }

std::string UrlManager::icon(const std::string& pack, const std::string& name) {
    return iconURL + getPackName(pack) + "/" + name + ".atf";
}

std::string UrlManager::sound(const std::string& name) { return Version::add(soundURL + name + ".mp3"); }

std::string UrlManager::getItemicon(const std::string& catename, int32_t cid) {
    // `cid` only selects the folder; the file name comes from `catename` alone.
    return icon(ItemConst::isType(cid, ItemConst::SKILL) ? "skill" : "icon", catename);
}

std::string UrlManager::getDescHeadImg(const std::string& name) {
    return imgURL + "renwu/" + AnCategory::getjid(table("robot")[name], name) + ".jpg";
}

std::string UrlManager::getBianqiangimg(int index) {
    // The 0 is part of the fixed text, not padding: 3 gives "bianqiang_03", and 12 would give
    // "bianqiang_012".
    return imgURL + "bianqiang/bianqiang_0" + std::to_string(index) + ".atf";
}

std::string UrlManager::getCompPng(const std::string& name, bool jpg) {
    return resURL + Config::pngPathName + "/comp/" + name + (jpg ? ".jpg" : ".png");
}

std::string UrlManager::getNpcBiaoti(const std::string& cid) {
    return resURL + Config::pngPathName + "/comp/biaoti/" + cid + ".jpg";
}

std::string UrlManager::getMaxmapurl(int scene) {
    int32_t sameMap = table("scene")[scene].i("loopTo");  // another scene with the same map; 0 for none
    // If scene 12 has 5 in `loopTo`, the file is "s5_s.atf", so both scenes share one picture.
    return mapURL + packFolder() + "/s" + std::to_string(sameMap ? sameMap : scene) + "_s.atf";
}

std::string UrlManager::getURL(const std::string& category, const std::string& name, int action,
                               const std::string& ext) {
    // Here the folder for the device isn't inserted, so `category` must already contain it if it
    // is needed.
    if (action < 0) return playerURL + category + "/" + name + "." + ext;
    // Action 3 of the player's model "x" gives "player/android/x/die.dat" on Android without the
    // desktop flag. A number beyond the list gives an empty file name instead of reading past the
    // end.
    const char* file = static_cast<size_t>(action) < actionlable.size() ? actionlable[action] : "";
    const std::string& root = category == "player" ? playerURL : iconURL;
    return root + category + "/" + deviceFolder() + "/" + name + "/" + file + "." + ext;
}
