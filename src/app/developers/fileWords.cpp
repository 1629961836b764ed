// What developers see and change of the game's files.
#include "base/files.h"
#include "base/Log.h"
#include "config/AIRUtils.h"
#include "config/Config.h"
#include "launcher/PatchArchive.h"
#include "platform/DeviceUtils.h"
#include "platform/Folders.h"
#include "platform/Http.h"
#include "platform/HTTPServer.h"
#include "screens/alerts/alerts.h"
#include "screens/GMControl.h"
#include "script/session.h"

namespace {

constexpr int port = 8060;

// Runs until the program ends, so that the login can be looked at as well.
struct DebugFiles : Owner {
    HTTPServer server{port, Config::isDebugNetwork ? ServerSocket::Network : ServerSocket::ThisMachine};
    DebugFiles() {
        server.webroot = Folders::storage;
        server.addFile("app", Folders::package);
        doFrameLoop(1, [this] { server.step(); });
    }
};

// Where a browser finds them: the address in the home's network, if there is one.
std::string getAddress() {
    std::vector<std::string> all = Config::isDebugNetwork ? DeviceUtils::getDebugIPs() : std::vector<std::string>();
    auto home = std::ranges::find_if(all, [](const std::string& ip) { return ip.starts_with("192.168."); });
    return home != all.end() ? *home : all.empty() ? "127.0.0.1" : all.back();
}

const GMWord debug(
    "debug",
    [](const Value&) {
        Alert(getAddress() + ":" + std::to_string(port));
        static const auto files = make<DebugFiles>();
    },
    GMOrder::Developers);

struct Upload : Owner {
    const std::string file = Folders::storage + "/upload.zip";
    void load(const std::string& url) { Http::send({.url = url, .file = file}, then(&Upload::loaded)); }
    void loaded(const HttpAnswer& answer) {
        std::string problem = answer.ok() ? PatchArchive::unpack(file, Folders::storage) : answer.error;
        removeTree(file);
        if (!problem.empty()) Log::error("the upload can't be used:", problem);
    }
};
const GMWord upload(
    "upload",
    [](const Value& rest) {
        if (rest.size()) session<Upload>().load(rest[0].s());
    },
    GMOrder::Developers);

const GMWord cache("cache", [](const Value&) { removeTree(AIRUtils::appStoResolvePath()); });

}  // namespace
