#pragma once
#include "base/value.h"

#include <string_view>
#include <vector>

// Sends requests to the channel's module. PayAne handles its answers.
struct PayExtension {
    // Sends a request with the name `action`. If `params` is null, the request has no parameters at all, which some
    // actions need.
    static void tell(std::string_view action, const Value& params = Value::object());

    static void init();
    // Tells the module the arguments with which the program was started. Only those in the form "name:value" are sent.
    static void setInvokeArguments(const std::vector<std::string>& arguments);
    // Lets the player log in. `type` is the kind of account. With null the module asks the player for it.
    static void login(const Value& type = nullptr);

    // The game itself doesn't use the following requests, but packages' scripts can.
    static void onCreate() { tell("onCreate"); }
    static void onStart() { tell("onStart"); }
    static void onStop() { tell("onStop"); }
    static void onNewIntent() { tell("onNewIntent"); }
    static void getLoginRecord() { tell("getLoginRecord"); }
    static void enterUserCenter() { tell("pay_function_usercenter"); }
    static void addFloatball() { tell("pay_function_add_floatball"); }
    static void gameLogout() { tell("pay_function_game_logout"); }
    static void SelectServer() { tell("CHOSE_SERVER", nullptr); }
    static void createRole(const std::string& id, const std::string& name, const std::string& zone, int32_t faction);
    static void handleIntent(const Value& intent) { tell("handleIntent", Value::object({{"intent", intent}})); }
    static void onActivityResult(int32_t request, int32_t result, const Value& intent);
    static void onChat(const std::string& type, const std::string& text, const std::string& toId,
                       const std::string& toName, const std::string& toGuild);
    // checkGameUpdate(), willEnterForeground() and openurl() don't use tell(), because the channel's module has a
    // separate function for each of these requests.
    static void checkGameUpdate();
    static void willEnterForeground();
    static void openurl(const std::string& url);
};
