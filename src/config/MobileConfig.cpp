#include "config/MobileConfig.h"

#include "base/Log.h"
#include "config/AIRUtils.h"
#include "platform/Application.h"
#include "platform/Folders.h"

Value readConfigFile(const std::string& path) {
    for (const std::string& file : {AIRUtils::appStoResolvePath(path), AIRUtils::appDirResolvePath(path)}) {
        std::string text = AIRUtils::readString(file);
        if (text.empty()) continue;
        if (auto value = parseJson(text); value && value->kind() == Value::Object) return *value;
        // This warning helps somebody who has edited the file and made a mistake, because the game then ignores the
        // file.
        Log::warn(file + " is not a JSON object: correct it, or delete it to use the game's own");
    }
    return {};
}

void MobileConfig::load(const Value& launchParameters) {
    config = readConfigFile("assets/config/config.txt");
    basePid = config.i("pid");
    // The platform's login module sets these four while the game runs.
    cf = cnum = svip = 0;
    ischeck = false;
    INIT(launchParameters);
    resize = !launchParameters["phone"].truthy();
    bool knowsServers = !config.s("res").empty() && !config.s("server").empty();
    if (!knowsServers)
        throw std::runtime_error(
            "The game doesn't know its servers: assets/config/config.txt is missing or broken, in " + Folders::storage +
            " as well as in " + Folders::package +
            ". Install the game again, or start it with mc_server=ADDRESS mc_res=ADDRESS.");
}

void MobileConfig::INIT(const Value& parameters) {
    for (const char* name : {"res", "pid", "appid", "server"})
        if (const Value& value = parameters[std::string("mc_") + name]; value.truthy()) config.set(name, value);
}

std::string MobileConfig::channel() { return config.s("channel", Application::id); }
std::string MobileConfig::version() { return Application::version; }
