#include "login/PayPlugin.h"

#include "base/files.h"
#include "base/report.h"
#include "config/AIRUtils.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "platform/Application.h"
#include "platform/DeviceUtils.h"
#include "platform/Folders.h"
#include "script/Script.h"
#include "velm/App.h"
#include "velm/UIBase3D.h"

namespace {

constexpr std::string_view ending = ".as", prefix = "pay_function_";

std::shared_ptr<DY> plugin;
std::shared_ptr<Owner> view;

// Only what came with the game is run.
void readScripts(const std::string& folder) {
    for (const std::string& name : listFolder(folder)) {
        if (name.ends_with(ending))
            Script::scripts[name.substr(0, name.size() - ending.size())] = AIRUtils::readString(folder + "/" + name);
        else readScripts(folder + "/" + name);
    }
}

void dispose() {
    if (!plugin) return;
    guarded("channel", [] { plugin->call("dispose"); });
    if (auto node = std::dynamic_pointer_cast<Node3D>(view)) node->removeSelf();
    plugin.reset();
    view.reset();
}

}  // namespace

bool PayPlugin::init(const std::string& folder, const Value& settings, const Callback& status) {
    dispose();
    std::string path = Folders::package + "/" + folder, theme = path + "/" + settings.s("theme", "flat");
    readScripts(path + "/script");
    if (!Script::hasScript("SDKMain")) return false;
    ScriptValue known =
        fromValue(Value::object({{"theme", listFolder(theme).empty() ? "" : theme},
                                 {"folder", folder},
                                 {"appid", MobileConfig::config["appid"]},
                                 {"name", Application::name.empty() ? Application::id : Application::name},
                                 {"system", DeviceUtils::getOsType() + " " + DeviceUtils::getOsVersion()},
                                 {"pid", ServerConfig::pid},
                                 {"url", settings.s("url")}}));
    known.object()->set("status", scriptFunction([status](const ScriptValue&, ScriptArgs& args) {
                            if (args.size() > 1) status(args[0].text(), toJson(toValue(args[1])));
                            return ScriptValue();
                        }));
    plugin = Script::New("SDKMain", {known});
    view = plugin->handOver();
    if (auto node = std::dynamic_pointer_cast<Node3D>(view)) App::addChild(node);
    plugin->call("init");
    return true;
}

bool PayPlugin::tell(std::string_view action, const Value& params) {
    if (!plugin) return false;
    std::string name(action.substr(action.starts_with(prefix) ? prefix.size() : 0));
    guarded("channel", [&] {
        if (name == "login") return void(plugin->call(name));
        ScriptValue sdk = plugin->call("getSDK"), method = sdk.get(name);
        ScriptArgs args{fromValue(params)};
        if (method.object()) method.object()->call(sdk, args);
    });
    return true;
}
