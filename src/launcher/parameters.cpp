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

// What a parameter object says, or this when it says nothing, 0 or "".
template <class T> T given(const Value& value, const T& otherwise) {
    if (!value.truthy()) return otherwise;
    if constexpr (std::is_same_v<T, int32_t>) return value.i();
    else return value.s();
}

void colourInterface(const Value& hue) {
    if (!hue.truthy()) return;
    Engine3D::COLOR_UI = true;
    Engine3D::COLOR_UI_MATRIX = Quat::getColorMatrixFilter(0, 127, hue.d(), 1);
}

void replaceWords(const Value& parameters) {
    if (auto pairs = split(parameters["hexie"].view(), ','); pairs.size() > 1) HeXie::hexieArr(pairs);
    if (parameters["st"].truthy()) HeXie::ts(true);
}

void applyAddresses(const Value& parameters) {
    ServerConfig::server = given(parameters["server"], std::string());
    ServerConfig::chatServer = given(parameters["chatserver"], ServerConfig::server);
    ServerConfig::port = given(parameters["port"], 57000);
    ServerConfig::chatPort = given(parameters["chatport"], 57001);
    ServerConfig::time = given(parameters["time"], MobileConfig::config.s("time"));
    ServerConfig::flag = given(parameters["flag"], MobileConfig::config.s("flag"));
    ServerConfig::isp = given(parameters["isp"], 19992);
    ServerConfig::vd = parameters.i("vd");
    std::string res = ServerConfig::res = given(parameters["res"], MobileConfig::config.s("res"));
    ServerConfig::icon = given(parameters["icon"], res);
    ServerConfig::map = given(parameters["map"], res);
    ServerConfig::player = given(parameters["player"], res);
    ServerConfig::effect = given(parameters["effect"], ServerConfig::effect);
}

// Who reports errors, and from where.
void nameReporter() {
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
    const Value& desktop = MobileConfig::config["weiduan"];  // how large the interface may get there
    StageObj::largestScale = desktop.d();
    EffectUtil::customAtfPack = desktop.truthy() || ServerConfig::isJSSDK ? "atf" : "";
}

}  // namespace

void GetParams(const Value& parameters) {
    colourInterface(parameters["color"]);
    replaceWords(parameters);
    setPlatform(parameters);
    ServerConfig::userID = given(parameters["mc_userid"], given(parameters["userid"], ServerConfig::userID));
    setDevice(parameters);
    applyAddresses(parameters);
    nameReporter();
}
