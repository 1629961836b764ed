/*
 * Turns the game's requests into named actions with an object of parameters. Most of them pass
 * through tell(), which offers them to the script of PayPlugin first, and sends them to ChannelSdk
 * as JSON only if no script is running. The last three requests call ChannelSdk directly, so a
 * running script doesn't get them.
 */
#include "login/PayExtension.h"

#include "base/report.h"
#include "base/text.h"
#include "config/MobileConfig.h"
#include "gamedata/ErrorUtil.h"
#include "login/PayPlugin.h"
#include "platform/Application.h"
#include "platform/ChannelSdk.h"
#include "script/Offer.h"

void PayExtension::tell(std::string_view action, const Value& params) {
    // True only means that a script is running. If that script has no method for the action, the
    // request is dropped and ChannelSdk isn't called.
    if (PayPlugin::tell(action, params)) return;
    Value message = Value::object({{"action", action}});
    // An empty object still adds the key, so only null leaves it out: SelectServer() sends just
    // {"action": "CHOSE_SERVER"}.
    if (!params.isNull()) message.set("params", params);
    guarded("channel", [&] { ChannelSdk::call("ANEUtils", toJson(message)); });
}

// Starts the module with the ids that the game has at the channel.
void PayExtension::init() {
    const Value& config = MobileConfig::config;
    // PayPlugin cuts off the prefix, so a script gets this as init() of the object from getSDK(),
    // and not as the init() of SDKMain.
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
    // For example, "server:3" becomes {"server": "3"}. If no argument has a colon, the request is
    // still sent, with an empty object.
    for (const std::string& argument : arguments)
        if (auto parts = split(argument, ':'); parts.size() > 1) params.set(parts[0], parts[1]);
    tell("pay_function_args", params);
}

// A script's login() is called without arguments, so `type` only has an effect if the request goes
// to ChannelSdk.
void PayExtension::login(const Value& type) { tell("pay_function_login", Value::object({{"login_type", type}})); }

void PayExtension::createRole(const std::string& id, const std::string& name, const std::string& zone,
                              int32_t faction) {
    // The index is kept within the table: faction 2 takes text 10073, a negative one 10110, and 5
    // takes 10074.
    constexpr int32_t classNames[] = {10110, 10072, 10073, 10074};  // texts; the first one stands for all classes
    tell("pay_function_create_role", Value::object({{"roleId", id},
                                                    {"userName", name},
                                                    {"zoneId", zone},
                                                    {"vocation", language(classNames[std::clamp(faction, 0, 3)])}}));
}

void PayExtension::onActivityResult(int32_t request, int32_t result, const Value& intent) {
    tell("onActivityResult", Value::object({{"requestCode", request}, {"resultCode", result}, {"intent", intent}}));
}

void PayExtension::onChat(const std::string& type, const std::string& text, const std::string& toId,
                          const std::string& toName, const std::string& toGuild) {
    tell("chat_report",
         Value::object({{"type", type}, {"msg", text}, {"touid", toId}, {"toname", toName}, {"toguid", toGuild}}));
}

// Here the name is that of the function in ChannelSdk itself, and not an action within a message
// to "ANEUtils".
void PayExtension::checkGameUpdate() { ChannelSdk::call("pay_function_check_game_update", ""); }
void PayExtension::willEnterForeground() { ChannelSdk::call("pay_function_willEnterForeground", ""); }
void PayExtension::openurl(const std::string& url) { ChannelSdk::call("pay_function_openurl", url); }

// tell(), init(), setInvokeArguments() and login() aren't in this list.
static const Offer<&PayExtension::onCreate, &PayExtension::onStart, &PayExtension::onStop, &PayExtension::onNewIntent,
                   &PayExtension::getLoginRecord, &PayExtension::enterUserCenter, &PayExtension::addFloatball,
                   &PayExtension::gameLogout, &PayExtension::SelectServer, &PayExtension::createRole,
                   &PayExtension::onChat, &PayExtension::checkGameUpdate, &PayExtension::willEnterForeground,
                   &PayExtension::openurl>
    actions;
// After each function follows one value for each of its parameters, in the same order.
static const OfferAs withDefaults[] = {
    {"PayExtension.handleIntent", PayExtension::handleIntent, nullptr},
    {"PayExtension.onActivityResult", PayExtension::onActivityResult, 0, 0, nullptr}};
