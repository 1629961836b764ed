// Chat commands with which developers see and change the game's files.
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

// A web server that shows the game's files in a browser. It belongs to no session and runs until the program ends, so
// that it also works at the login.
struct DebugFiles : Owner {
    HTTPServer server{port, Config::isDebugNetwork ? ServerSocket::Network : ServerSocket::ThisMachine};
    DebugFiles() {
        server.webroot = Folders::storage;
        server.addFile("app", Folders::package);
        doFrameLoop(1, [this] { server.step(); });
    }
};

// The device's address for the browser, preferably the one in the home network.
std::string getAddress() {
    const std::string thisMachine = "127.0.0.1";
    if (!Config::isDebugNetwork) return thisMachine;
    std::vector<std::string> addresses = DeviceUtils::getDebugIPs();
    if (addresses.empty()) return thisMachine;
    auto isInHomeNetwork = [](const std::string& ip) { return ip.starts_with("192.168."); };
    auto inHomeNetwork = std::ranges::find_if(addresses, isInHomeNetwork);
    return inHomeNetwork == addresses.end() ? addresses.back() : *inHomeNetwork;
}

const GMWord debug(
    "debug",
    [](const Value&) {
        Alert(getAddress() + ":" + std::to_string(port));
        static const auto files = make<DebugFiles>();
    },
    GMOrder::Developers);

// Downloads an archive and unpacks it over the downloaded files of the game.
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
