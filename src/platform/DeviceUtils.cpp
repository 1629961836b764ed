#include "platform/DeviceUtils.h"

#include "base/files.h"
#include "base/Log.h"
#include "base/number.h"
#include "base/text.h"
#include "platform/Folders.h"
#include "platform/KeyValueStore.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <SDL.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

namespace {

// The system describes itself in lines like "MemTotal:  3915776 kB" and NAME="Debian".
std::string lookUp(const char* file, std::string_view name, char separator) {
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);) {
        size_t at = line.find(separator);
        if (at == line.npos || trim(std::string_view(line).substr(0, at)) != name) continue;
        return replaceAll(std::string(trim(std::string_view(line).substr(at + 1))), "\"", "");
    }
    return "";
}

std::string firstLine(const char* file) {
    std::string line;
    std::getline(std::ifstream(file), line, '\0');
    return std::string(trim(line));
}

// The network that leads out of the house.
std::string outwardNetwork() {
    std::ifstream routes("/proc/net/route");
    for (std::string name, target, rest; routes >> name >> target && std::getline(routes, rest);)
        if (target == "00000000") return name;
    return "";
}

std::string makeId() {
    std::random_device chance;
    std::string id;
    for (int i = 0; i < 32; ++i) id += "0123456789abcdef"[chance() % 16];
    return id;
}

}  // namespace

std::string DeviceUtils::getUDID() {
    std::string id = KeyValueStore::get("device").s("id");
    if (id.empty()) KeyValueStore::set("device", Value::object({{"id", id = makeId()}}));
    Log::log("设备id是", id);
    return id;
}

std::string DeviceUtils::getModel() {
    std::string model = firstLine("/sys/devices/virtual/dmi/id/product_name");
    return model.empty() ? firstLine("/proc/device-tree/model") : model;
}

std::string DeviceUtils::getOsType() { return lookUp("/etc/os-release", "NAME", '='); }

std::string DeviceUtils::getOsVersion() { return lookUp("/etc/os-release", "VERSION_ID", '='); }

std::string DeviceUtils::getHardware() {
    std::string hardware = lookUp("/proc/cpuinfo", "Hardware", ':');
    return hardware.empty() ? lookUp("/proc/cpuinfo", "model name", ':') : hardware;
}

int64_t DeviceUtils::getMemTotal() {
    std::string total = lookUp("/proc/meminfo", "MemTotal", ':');
    return static_cast<int64_t>(toNumber(total.substr(0, total.find(' '))));
}

int64_t DeviceUtils::getMemUsed() {
    int64_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages >> pages;  // the second number: what is in memory
    return pages * sysconf(_SC_PAGESIZE);
}

int DeviceUtils::getCores() { return static_cast<int>(std::thread::hardware_concurrency()); }

std::string DeviceUtils::getNetworkType() {
    std::string network = outwardNetwork();
    if (network.empty()) return "";
    if (std::filesystem::exists("/sys/class/net/" + network + "/wireless")) return "wifi";
    return network.starts_with("ww") || network.starts_with("ppp") ? "mobile" : "cable";
}

std::vector<std::string> DeviceUtils::getDebugIPs() {
    std::vector<std::string> all;
    ifaddrs* first = nullptr;
    if (getifaddrs(&first)) return all;
    for (const ifaddrs* at = first; at; at = at->ifa_next) {
        char text[INET_ADDRSTRLEN];
        if (!at->ifa_addr || at->ifa_addr->sa_family != AF_INET) continue;
        auto* address = reinterpret_cast<const sockaddr_in*>(at->ifa_addr);
        all.emplace_back(inet_ntop(AF_INET, &address->sin_addr, text, sizeof text));
    }
    freeifaddrs(first);
    std::ranges::sort(all, std::greater());
    return all;
}

bool DeviceUtils::openURL(const std::string& url) {
    bool isWeb = url.starts_with("http://") || url.starts_with("https://");
    return isWeb && !SDL_OpenURL(url.c_str());  // it starts the browser without a shell
}

std::string DeviceUtils::saveFile(const std::string& name, std::string_view bytes) {
    std::string path = Folders::storage + "/saved/" + name;
    return isPlainName(name) && writeFile(path, bytes) ? path : "";
}

int DeviceUtils::getScreenDots() {
    float dots = 0;
    bool isKnown = SDL_GetDisplayDPI(0, nullptr, &dots, nullptr) == 0;
    return isKnown ? static_cast<int>(dots) : 0;
}

std::string DeviceUtils::getMac() {
    std::string address = firstLine(("/sys/class/net/" + outwardNetwork() + "/address").c_str());
    return address.empty() ? "不支持" : address;
}

std::string DeviceUtils::getMetris() {
    SDL_DisplayMode mode{};
    if (SDL_GetDesktopDisplayMode(0, &mode)) return "";
    return std::to_string(mode.w) + "x" + std::to_string(mode.h) + "x" + std::to_string(getScreenDots());
}

int64_t DeviceUtils::getTime() { return std::time(nullptr); }
