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

std::shared_ptr<DY> plugin;   // the instance of SDKMain; null if no script is running
std::shared_ptr<Owner> view;  // the component that the script shows on the screen, if it has one

// Loads all scripts in a folder and its subfolders. The folder belongs to the installed package. Downloaded scripts
// aren't used, for safety.
void readScripts(const std::string& folder) {
    for (const std::string& name : listFolder(folder)) {
        if (name.ends_with(ending))
            Script::scripts[name.substr(0, name.size() - ending.size())] = AIRUtils::readString(folder + "/" + name);
        else readScripts(folder + "/" + name);
    }
}

// The information about the game that the script gets at its start.
Value describeGame(const std::string& folder, const Value& settings) {
    std::string theme = Folders::package + "/" + folder + "/" + settings.s("theme", "flat");  // a folder with pictures
    return Value::object({{"theme", listFolder(theme).empty() ? "" : theme},
                          {"folder", folder},
                          {"appid", MobileConfig::config["appid"]},
                          {"name", Application::name.empty() ? Application::id : Application::name},
                          {"system", DeviceUtils::getOsType() + " " + DeviceUtils::getOsVersion()},
                          {"pid", ServerConfig::pid},
                          {"url", settings.s("url")}});
}

void dispose() {
    if (!plugin) return;
    guarded("channel", [] { plugin->call("dispose"); });
    if (auto node = std::dynamic_pointer_cast<Node3D>(view)) node->removeSelf();
    plugin.reset();
    view.reset();
}

}  // namespace

// Creates an instance of the script's class SDKMain, and shows it if it is a visible component. Returns false if there
// is no such class.
bool PayPlugin::init(const std::string& folder, const Value& settings, const Callback& status) {
    dispose();
    readScripts(Folders::package + "/" + folder + "/script");
    if (!Script::hasScript("SDKMain")) return false;
    ScriptValue info = fromValue(describeGame(folder, settings));
    info.object()->set("status", scriptFunction([status](const ScriptValue&, ScriptArgs& args) {
                           if (args.size() > 1) status(args[0].text(), toJson(toValue(args[1])));
                           return ScriptValue();
                       }));
    plugin = Script::New("SDKMain", {info});
    view = plugin->handOver();
    if (auto node = std::dynamic_pointer_cast<Node3D>(view)) App::addChild(node);
    plugin->call("init");
    return true;
}

// Calls the method of the script that has the name of the action. login() belongs to SDKMain itself, and all others to
// the object that its getSDK() returns. Returns false if no script is running.
bool PayPlugin::tell(std::string_view action, const Value& params) {
    if (!plugin) return false;
    if (action.starts_with(prefix)) action.remove_prefix(prefix.size());
    std::string name(action);
    guarded("channel", [&] {
        if (name == "login") {
            plugin->call(name);
            return;
        }
        ScriptValue sdk = plugin->call("getSDK");
        ScriptValue method = sdk.get(name);
        ScriptArgs args{fromValue(params)};
        if (method.object()) method.object()->call(sdk, args);
    });
    return true;
}
