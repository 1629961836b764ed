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

// Reads a value from one of the system's files, which have lines such as "MemTotal:  3915776 kB" or NAME="Debian". The
// result is empty if the name isn't there.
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

// The name of the network interface that leads to the internet, such as "eth0". Empty without a network.
std::string internetInterface() {
    constexpr std::string_view anyTarget = "00000000";
    std::ifstream routes("/proc/net/route");
    for (std::string name, target, rest; routes >> name >> target && std::getline(routes, rest);)
        if (target == anyTarget) return name;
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
    if (id.empty()) {
        id = makeId();
        KeyValueStore::set("device", Value::object({{"id", id}}));
    }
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
    int64_t allPages = 0, pagesInMemory = 0;
    std::ifstream("/proc/self/statm") >> allPages >> pagesInMemory;
    return pagesInMemory * sysconf(_SC_PAGESIZE);
}

int DeviceUtils::getCores() { return static_cast<int>(std::thread::hardware_concurrency()); }

std::string DeviceUtils::getNetworkType() {
    std::string network = internetInterface();
    if (network.empty()) return "";
    if (std::filesystem::exists("/sys/class/net/" + network + "/wireless")) return "wifi";
    bool isMobile = network.starts_with("ww") || network.starts_with("ppp");
    return isMobile ? "mobile" : "cable";
}

std::vector<std::string> DeviceUtils::getDebugIPs() {
    std::vector<std::string> addresses;
    ifaddrs* first = nullptr;
    if (getifaddrs(&first)) return addresses;
    for (const ifaddrs* interface = first; interface; interface = interface->ifa_next) {
        bool hasIPv4 = interface->ifa_addr && interface->ifa_addr->sa_family == AF_INET;
        if (!hasIPv4) continue;
        char text[INET_ADDRSTRLEN];
        auto* address = reinterpret_cast<const sockaddr_in*>(interface->ifa_addr);
        addresses.emplace_back(inet_ntop(AF_INET, &address->sin_addr, text, sizeof text));
    }
    freeifaddrs(first);
    std::ranges::sort(addresses, std::greater());
    return addresses;
}

bool DeviceUtils::openURL(const std::string& url) {
    bool isWeb = url.starts_with("http://") || url.starts_with("https://");
    return isWeb && SDL_OpenURL(url.c_str()) == 0;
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
    std::string address = firstLine(("/sys/class/net/" + internetInterface() + "/address").c_str());
    return address.empty() ? "不支持" : address;
}

std::string DeviceUtils::getMetris() {
    SDL_DisplayMode mode{};
    if (SDL_GetDesktopDisplayMode(0, &mode)) return "";
    return std::to_string(mode.w) + "x" + std::to_string(mode.h) + "x" + std::to_string(getScreenDots());
}

int64_t DeviceUtils::getTime() { return std::time(nullptr); }
