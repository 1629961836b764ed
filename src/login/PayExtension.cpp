#include "login/PayExtension.h"

#include "base/report.h"
#include "base/text.h"
#include "config/MobileConfig.h"
#include "login/PayPlugin.h"
#include "platform/Application.h"
#include "platform/ChannelSdk.h"

void PayExtension::tell(std::string_view action, const Value& params) {
    if (PayPlugin::tell(action, params)) return;
    Value message = Value::object({{"action", action}});
    if (!params.isNull()) message.set("params", params);
    guarded("channel", [&] { ChannelSdk::call("ANEUtils", toJson(message)); });
}

void PayExtension::init() {
    const Value& config = MobileConfig::config;
    tell("pay_function_init",
         Value::object({{"cpId", config.s("cpid", "null")},
                        {"gameId", config.s("gameid", "null")},
                        {"orientation", "0"},
                        {"debugMode", false},
                        {"gameName", Application::name.empty() ? Application::id : Application::name},
                        {"gameAppId", config["appid"]},
                        {"promoteId", config.s("promoteid")},
                        {"promoteAccount", config.s("promoteaccount")},
                        {"trackKey", config.s("trackkey")},
                        {"appKey", config.s("appkey")},
                        {"scheme", config.s("scheme")},
                        {"isTest", "0"}}));
}

void PayExtension::setInvokeArguments(const std::vector<std::string>& arguments) {
    Value params = Value::object();
    for (const std::string& argument : arguments)
        if (auto parts = split(argument, ':'); parts.size() > 1) params.set(parts[0], parts[1]);
    tell("pay_function_args", params);
}

// It asks the player by itself which kind of account it is.
void PayExtension::login() { tell("pay_function_login", Value::object({{"login_type", nullptr}})); }
