#include "launcher/parameters.h"

#include "base/text.h"
#include "config/Bug.h"
#include "config/Config.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "engine/core/Engine3D.h"
#include "engine/core/OS.h"
#include "engine/core/Quat.h"
#include "engine/effects/EffectUtil.h"
#include "engine/io/FileStreamUrlLoader.h"
#include "velm/HeXie.h"
#include "velm/StageObj.h"

namespace {

// Returns the value of a parameter, or `fallback` if the parameter is missing, 0 or "".
template <class T> T given(const Value& value, const T& fallback) {
    if (!value.truthy()) return fallback;
    if constexpr (std::is_same_v<T, int32_t>) return value.i();
    else return value.s();
}

// Changes the colours of the whole interface by turning their hue.
void colourInterface(const Value& hue) {
    if (!hue.truthy()) return;
    Engine3D::COLOR_UI = true;
    Engine3D::COLOR_UI_MATRIX = Quat::getColorMatrixFilter(0, 127, hue.d(), 1);
}

// Sets the words that are replaced in all texts (see HeXie), as some operators require.
void replaceWords(const Value& parameters) {
    if (auto pairs = split(parameters["hexie"].view(), ','); pairs.size() > 1) HeXie::hexieArr(pairs);
    if (parameters["st"].truthy()) HeXie::ts(true);
}

// Sets the addresses of the servers and of the game's files. Missing parameters get the values of the configuration, or
// the default values.
void applyAddresses(const Value& parameters) {
    constexpr int32_t defaultPort = 57000, defaultChatPort = 57001, defaultServerNumber = 19992;
    ServerConfig::server = given(parameters["server"], std::string());
    ServerConfig::chatServer = given(parameters["chatserver"], ServerConfig::server);
    ServerConfig::port = given(parameters["port"], defaultPort);
    ServerConfig::chatPort = given(parameters["chatport"], defaultChatPort);
    ServerConfig::time = given(parameters["time"], MobileConfig::config.s("time"));
    ServerConfig::flag = given(parameters["flag"], MobileConfig::config.s("flag"));
    ServerConfig::isp = given(parameters["isp"], defaultServerNumber);
    ServerConfig::vd = parameters.i("vd");

    std::string res = given(parameters["res"], MobileConfig::config.s("res"));
    ServerConfig::res = res;
    ServerConfig::icon = given(parameters["icon"], res);
    ServerConfig::map = given(parameters["map"], res);
    ServerConfig::player = given(parameters["player"], res);
    ServerConfig::effect = given(parameters["effect"], ServerConfig::effect);
}

// Error reports contain the account, the server and the operator.
void setReporter() {
    Bug::userid = ServerConfig::userID;
    Bug::isp = std::to_string(ServerConfig::isp);
    Bug::pid = std::to_string(ServerConfig::pid);
}

void setPlatform(const Value& parameters) {
    ServerConfig::isWebMode |= parameters.b("isWebMode");
    OS::isIphone = parameters.b("iphone", OS::isIphone);
    OS::isAndroid = parameters.b("android", OS::isAndroid);
    ServerConfig::isJSSDK |= parameters.b("jssdk");
    FileStreamUrlLoader::IsCache = parameters.b("isCache", FileStreamUrlLoader::IsCache);
    AgentConfig::banben = parameters.i("agentbanben", AgentConfig::banben);
}

void setDevice(const Value& parameters) {
    MobileConfig::INIT(parameters);
    if (parameters["mc_weiduan"].truthy()) MobileConfig::config.set("weiduan", parameters.d("mc_weiduan"));
    const Value& desktopScale = MobileConfig::config["weiduan"];  // 0 if this isn't the desktop version
    StageObj::largestScale = desktopScale.d();
    bool isOnComputer = desktopScale.truthy() || ServerConfig::isJSSDK;
    EffectUtil::customAtfPack = isOnComputer ? "atf" : "";
}

}  // namespace

void GetParams(const Value& parameters) {
    colourInterface(parameters["color"]);
    replaceWords(parameters);
    setPlatform(parameters);
    ServerConfig::userID = given(parameters["mc_userid"], given(parameters["userid"], ServerConfig::userID));
    setDevice(parameters);
    applyAddresses(parameters);
    setReporter();
}
